/*
 * Writes notes into a row as an author would and checks the layout that results. The author helper
 * holds the current waypoint; add, drop and write replace it and lay it out again, while seen,
 * icons and room read it as it stands. Rows are built in each format, both with arrangeNotes and
 * with makeWay. A last test limits the time for a crowded cell.
 */
import { expect, it } from 'vitest'
import { notesWidthFor } from '@/formatGeometry'
import type { LayeredElement, TextElement } from '@/model/elements'
import { getEmptyRoute } from '@/model/emptyRoute'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import { FORMATS } from '@/model/formats'
import type { Format, Waypoint } from '@/model/types'
import { round2 } from '@/utils/data/round2'
import { boxAround, covers } from '../measure/boxes'
import { heightOf, measure, wrap } from '../measure/textMeasure'
import { notesRoom } from '../notesLayout/rowOverNotes'
import { textBox } from '../textBox'
import { arrangeNotes, makeWay } from './arrangeNotes'
import { addElements } from './elements'
import { writeText } from './writeText'

/**
 * Each text is also the eId of its note, so the texts have to differ.
 */
const NOTES = [
  'Keep left of dune',
  'Leave piste',
  'Go',
  'Cross the oued',
  'Many parallel tracks',
  'then right',
]
const LONG_NOTE =
  'Follow the main track through the village and leave it behind the last house of the second road'

/** An author who writes one note below the other, with icons before, between or after them. */
function author(format: Format, isByHand: boolean) {
  const { settings } = getEmptyRoute('metric', 1, format)
  const around = {
    format,
    settings: { ...settings, showHeadings: true, notesTextAutoSize: true },
    next: undefined,
  }
  const width = notesWidthFor(format)
  let waypoint: Waypoint = { ...getEmptyWaypoint(), t_cap: 120, showCoordinates: true }
  // Only makeWay is told which element has just changed.
  const arranged = (changed: Waypoint, eId: string) =>
    isByHand ? makeWay(changed, eId, around) : arrangeNotes(changed, around)
  const seen = () =>
    waypoint.notes.elements
      .filter((element) => element.type === 'Text')
      .map((note) => {
        const context = { ...around, kind: 'notes' as const, waypoint, elements: waypoint.notes.elements }
        const { text, x, y, width, fontSize, lineHeight } = textBox(note, context)
        // Wrapping counts in units of the font size: the width is divided by it, and the results
        // are multiplied by it again.
        const { lines, longest } = wrap(measure(text), width / fontSize)
        const height = heightOf(measure(text), lines, lineHeight) * fontSize
        return {
          text,
          fontSize,
          box: boxAround({ x, y: round2(y) }, longest * fontSize, height),
          pitch: lines > 1 ? 1.13 * lineHeight * fontSize : 0,
        }
      })
  const write = (eId: string, text: string) => {
    // Text without a place keeps the note where it is.
    waypoint = arranged(writeText(waypoint, 'notes', eId, { text }), eId)
  }
  return {
    seen,
    write,
    add(text: string) {
      // An empty cell counts as filled down to 20, so the first note goes in at 29; later ones go
      // 9 below the lowest, but no further than 126.
      const lowest = Math.max(20, ...seen().map(({ box }) => box.bottom))
      const at = { x: width / 2, y: Math.min(lowest + 9, 126), width: width - 56 }
      const note: TextElement = { type: 'Text', eId: text, text: 'Text', new: true, ...at }
      waypoint = arranged(addElements(waypoint, 'notes', note), text)
      write(text, text)
    },
    drop(x: number) {
      const eId = `icon at ${x}`
      waypoint = arranged(addElements(waypoint, 'notes', { type: 'Icon', eId, x, y: 25, w: 50 }), eId)
    },
    get icons() {
      return waypoint.notes.elements.filter((element: LayeredElement) => element.type === 'Icon')
    },
    get room() {
      const room = notesRoom(waypoint, around.settings, format)
      return (room.whole ?? room).taken
    },
  }
}

/** Notes in turn, and an icon now and then: each row begins elsewhere in the list. */
const ROWS = NOTES.flatMap((_, first) =>
  ['', 'i', ' i', '  i', 'i i'].map((icons) => ({
    icons,
    notes: [...NOTES.slice(first), ...NOTES].slice(0, 3),
  })),
)

it.each(FORMATS.flatMap((format) => [[format, false] as const, [format, true] as const]))(
  'a row in %s says its notes as they were written (by hand: %s)',
  (format, isByHand) => {
    // Six starting notes with five icon patterns make 30 rows, each with a fresh author so that
    // nothing carries over.
    for (const { notes, icons } of ROWS) {
      const row = author(format, isByHand)
      notes.forEach((note, index) => {
        // The position of an i tells before which note an icon is dropped: ' i' puts one before
        // the second note, 30 from the right edge.
        if (icons[index] === 'i') row.drop([30, notesWidthFor(format) - 30][index % 2]!)
        row.add(note)
      })
      const seen = row.seen()
      const told = `${notes.join(', ')}; icons: "${icons}"`
      // Sorting by the upper edge must change nothing: the notes stand from top to bottom in the
      // order they were written.
      expect(seen.toSorted((one, other) => one.box.top - other.box.top)).toEqual(seen)
      seen.slice(1).forEach(({ box, pitch, fontSize }, index) => {
        // The slice starts at the second note, so the same index in the full list gives the note
        // above.
        const above = seen[index]!
        const between = box.top + fontSize / 2 - (above.box.bottom - above.fontSize / 2)
        // Measured from half a letter inside each box, the step between two notes must exceed the
        // step between lines within either, or they would read as one text. Two single lines have
        // a pitch of 0 and need only a positive step.
        expect(between, told).toBeGreaterThan(1.1 * Math.max(pitch, above.pitch))
        expect(fontSize, told).toBe(above.fontSize)
      })
      expect(seen[0]!.fontSize, told).toBeGreaterThan(10)
      const others = [...row.room, ...row.icons.map(({ x, y, w }) => boxAround({ x: x!, y: y! }, w!))]
      // A filter rather than a yes or no, so that a failure shows the boxes that were covered.
      for (const { box } of seen)
        expect(
          others.filter((one) => covers(one, box)),
          told,
        ).toEqual([])

      // Kept before the rewriting, since row.icons is read anew at each use.
      const placed = row.icons
      row.write(notes[1]!, LONG_NOTE)
      row.write(notes[1]!, notes[1]!)
      // Once the long note is short again, the notes and icons must be back exactly as before, so
      // a crowded moment leaves no smaller letters or shifted icons behind.
      expect([row.seen(), row.icons], told).toEqual([seen, placed])
    }
  },
)

it('lays out a hundred and sixty notes and icons of one cell at once', () => {
  const { settings } = getEmptyRoute()
  // Fourteen to a line, 12 apart across and 9 down: number 159 lies at 80, 109. The note and the
  // icon of each number share their spot, so the layout starts from overlaps throughout.
  const at = (i: number) => ({ x: 20 + 12 * (i % 14), y: 10 + 9 * Math.floor(i / 14) })
  const elements = Array.from({ length: 160 }, (_, i): LayeredElement[] => [
    { type: 'Text', eId: `note ${i}`, text: 'Go', ...at(i) },
    { type: 'Icon', eId: `icon ${i}`, w: 20 + (i % 7), ...at(i) },
  ]).flat()
  const waypoint = { ...getEmptyWaypoint(), t_cap: 90, showCoordinates: true, notes: { elements } }
  const start = performance.now()
  arrangeNotes(waypoint, { format: 'cross_country', settings, next: undefined })
  makeWay(waypoint, 'note 80', { format: 'cross_country', settings, next: undefined })
  // One limit for both calls together; each starts from the same crowded waypoint, and where
  // things end up is not compared.
  expect(performance.now() - start).toBeLessThan(10_000)
})
