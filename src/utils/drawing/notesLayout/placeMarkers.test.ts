/*
 * Runs the notes layout on rows with distance markers and checks that what comes out can be read:
 * markers one under the other, other notes clear of them. `notesWith` builds a context from a
 * short list of markers, `notesPlaces` lays it out, and `linesOf` reads each marker's height and
 * letter size back. Tests that add notes spread that context into a new object, with the longer
 * list in both `elements` and `waypoint.notes.elements`: markers are read from the waypoint, the
 * other notes from the context.
 */
import { expect, test } from 'vitest'
import { getEmptyRoute } from '@/model/emptyRoute'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { EtMarker, EtMarkerType, IconElement, LayeredElement } from '@/model/elements'
import type { Format } from '@/model/types'
import { notesPlaces, type NotesContext } from './notesPlaces'
import { arrangeNotes } from '../edits/arrangeNotes'
import { boxAround, contains, covers } from '../measure/boxes'
import { boxOfText } from './storedTexts'
import { boxOf, drawnIcon } from '../measure/iconBox'
import { notesRoom } from './rowOverNotes'
import { buildEtCapElements, buildEtGroupElement } from '../etMarkers/etElements'
import { etCapSuffixOf, isEtCapType } from '../etMarkers/etMarkers'

const LONG_NOTE = 'Keep left of the wall, then follow the main track'
const NOTE: LayeredElement = { type: 'Text', eId: 'note', text: 'Keep left', x: 100, y: 67, width: 140 }

/** Notes with these markers, each in the row that it was made for. */
function notesWith(format: Format, markers: [EtMarkerType, row: number, distance?: string][]): NotesContext {
  // The index is the row plus one, and the builders below get the same number. Rows 1 and 2 give
  // indexes 2 and 3, as if a marker before them had been taken away.
  const etDistanceMarkers = markers.map(([type, row, distance = '400m']): EtMarker => ({
    index: row + 1,
    type,
    distance,
    heading: 245,
  }))
  const elements = markers.flatMap(([type, row]) =>
    isEtCapType(type)
      ? buildEtCapElements(row + 1, etCapSuffixOf(type), row)
      : [buildEtGroupElement(row + 1, type, row)],
  )
  const { settings } = getEmptyRoute('metric', 1, format)
  const waypoint = { ...getEmptyWaypoint(), t_cap: 90, etDistanceMarkers, notes: { elements } }
  const shown = { showCoordinates: true, showHeading: true }
  return { kind: 'notes', format, settings, waypoint: { ...waypoint, ...shown }, elements }
}

/** Place and size of every marker, by its distance. */
function linesOf(context: NotesContext): { y: number; size: number }[] {
  const { texts, icons } = notesPlaces(context)
  // One element stands for each marker: the group that draws it whole, or the text of its
  // distance. The sign and the heading of a cap are passed over, so the lines can be counted
  // against the markers.
  return context.elements
    .filter((element) =>
      'etGroup' in element ? element.etGroup : 'src' in element && element.src === '${et_distance}',
    )
    .map((element) => {
      // `notesPlaces` names only marker parts that were moved; one that stays is read from its
      // stored element.
      const { y = 0, ...place } =
        texts.get(element.eId) ?? icons.get(element.eId) ?? (element as { y: number })
      // A group has a scale instead of a font size. Without one its size counts as 0, which fails
      // the check for legible letters.
      return {
        y,
        size: 'fontSize' in place ? Number(place.fontSize) : 32 * Number('scaleX' in place && place.scaleX),
      }
    })
}

test.each<[string, Format, Parameters<typeof notesWith>[1], foot: number]>([
  [
    'whose first one was removed',
    'cross_country',
    [
      ['cap', 1],
      ['distance', 2],
    ],
    110,
  ],
  [
    'of which one came later',
    'cross_country',
    [
      ['cap', 0],
      ['cap', 2],
      ['capA', 3],
    ],
    110,
  ],
  [
    'that are many',
    'cross_country',
    [
      ['cap', 0],
      ['capA', 1],
      ['distance', 2],
      ['cap', 3],
      ['icon', 4],
    ],
    110,
  ],
  [
    'above the coordinates',
    'road_rally',
    [
      ['cap', 0],
      ['cap', 1],
      ['cap', 2],
    ],
    87,
  ],
])('distance markers %s are whole, one under the other', (_, format, markers, foot) => {
  const lines = linesOf(notesWith(format, markers))
  expect(lines).toHaveLength(markers.length)
  // With size 30 at y 20 a marker reaches from 5 to 35, so the next one's upper edge may not lie
  // above 35. The first is held against 0.
  lines.forEach(({ y, size }, index) => {
    expect(size).toBeGreaterThan(16)
    expect(y - size / 2).toBeGreaterThanOrEqual(
      (lines[index - 1]?.y ?? 0) + (lines[index - 1]?.size ?? 0) / 2,
    )
    expect(y + size / 3).toBeLessThan(foot)
  })
})

test('a long distance makes its own marker smaller, and a note has room beside three', () => {
  const long = notesWith('cross_country', [
    ['capA', 0, '12500m'],
    ['cap', 1],
  ])
  // The lines keep 31 between them, less than the 33 of a stack at full size, and a smaller stack
  // would shrink the second marker too. So the first has shrunk alone, in its own line.
  expect(linesOf(long).map(({ y, size }) => [y, size < 32])).toEqual([
    [20, true],
    [51, false],
  ])
  const three = notesWith('cross_country', [
    ['cap', 0],
    ['cap', 1],
    ['cap', 2],
  ])
  const elements = [...three.elements, NOTE]
  const shared = { ...three, elements, waypoint: { ...three.waypoint, notes: { elements } } }
  expect(notesPlaces(shared).texts.get('note')!.fontSize).toBeGreaterThanOrEqual(14)
})

test.each<Format>(['cross_country', 'cross_country_dakar', 'road_rally'])(
  'in a %s row, notes that stood there before two markers came can be read beside them',
  (format) => {
    const before = notesWith(format, [])
    const notes: LayeredElement[] = [
      { type: 'Icon', eId: 'fuel', x: 50, y: 30, w: 70 },
      { type: 'Icon', eId: 'tree', x: 130, y: 30, w: 70 },
      { ...NOTE, text: LONG_NOTE },
    ]
    // The notes are arranged while the row has no markers yet, so they start out with places that
    // leave none any room.
    const laidOut = arrangeNotes({ ...before.waypoint, notes: { elements: notes } }, before)
    const marked = notesWith(format, [
      ['cap', 0],
      ['capA', 1],
    ])
    const elements = [...laidOut.notes.elements, ...marked.elements]
    const context = { ...marked, elements, waypoint: { ...marked.waypoint, notes: { elements } } }
    const places = notesPlaces(context)
    const note = places.texts.get('note')!
    expect(note.fontSize).toBeGreaterThanOrEqual(10)
    const text = boxOfText(note, LONG_NOTE)
    // Both icons have to be moved here: one left as stored would be absent from `places.icons`.
    for (const eId of ['fuel', 'tree']) {
      const icon = boxOf(drawnIcon(places.icons.get(eId)!))
      expect(covers(icon, text)).toBe(false)
      for (const { y, size } of linesOf(context)) expect(icon.top).toBeGreaterThan(y + size / 3)
    }
  },
)

test.each<Format>(['cross_country', 'cross_country_dakar'])(
  'in a %s row, four markers, a code and the number of a control are whole',
  (format) => {
    const marked = notesWith(format, [
      ['cap', 0],
      ['distance', 1],
      ['capA', 2],
      ['cap', 3],
    ])
    const code: IconElement = { type: 'Icon', eId: 'code', name: 'QR GPS', x: 80, y: 60, w: 80 }
    const elements = [...marked.elements, code]
    const settings = { ...marked.settings, showControlPointOrdinals: true }
    const waypoint = { ...marked.waypoint, t_controlOrdinal: 9, notes: { elements } }
    const context = { ...marked, settings, waypoint, elements }
    const { icons, texts } = notesPlaces(context)
    const { x, y } = icons.get('code') ?? code
    const { area } = notesRoom(waypoint, settings, format)
    // A code's caption hangs below its square, so the square's centre lies above the icon's. A
    // side of 70 leaves the white edge of the 80 wide icon out of the check.
    const square = boxAround({ x: x!, y: y! - 7 }, 70)
    expect(contains(area, square)).toBe(true)
    // Parts drawn as icons have no entry in `texts` and drop out here.
    const markers = marked.elements.flatMap(({ eId }) => texts.get(eId) ?? [])
    for (const place of markers) {
      // Takes off the 1 that `placeMarkers` adds to a text's width, and stays below the 0.75 of
      // the font size that it counts for digits.
      const box = boxAround(place, place.width - 1, 0.7 * place.fontSize)
      expect(contains(area, box) && !covers(square, box)).toBe(true)
    }
  },
)
