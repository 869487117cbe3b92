/*
 * Lays out made-up rows of notes and measures the boxes that come out, to show that things do not
 * cover each other and stay readable. `rowWith` builds the context of one row, `arranged` runs the
 * layout assistant over it and `added` puts in one more element; as these return a new context, a
 * test can chain them like successive edits. `makeWay` stands for work without the assistant, and
 * `notesPlaces` tells where things are drawn without storing it. Elements are picked by index, so
 * the order in which a test lists them matters.
 */
import { expect, it } from 'vitest'
import { icons } from '../../../../test/fixtures/icons'
import type { IconElement, LayeredElement, TextElement } from '@/model/elements'
import { getEmptyRoute } from '@/model/emptyRoute'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import { FORMATS } from '@/model/formats'
import type { Format, Waypoint } from '@/model/types'
import { notesPlaces, type NotesContext } from '../notesLayout/notesPlaces'
import { textBox } from '../textBox'
import { boxAround, covers, type Box } from '../measure/boxes'
import type { TextPlace } from '../notesLayout/flow'
import { boxOfText } from '../notesLayout/storedTexts'
import { boxOf, drawnIcon } from '../measure/iconBox'
import { notesRoom } from '../notesLayout/rowOverNotes'
import { arrangeNotes, makeWay } from './arrangeNotes'
import { addElements } from './elements'
import { writeText } from './writeText'

/**
 * The space at the end keeps the words apart when the sentence is repeated. It has 85 characters
 * with that space, so four of them make 340.
 */
const SENTENCE = 'Keep left of the wall, then ford the river and follow the sandy ruts up to the gate. '
/**
 * The lengths run from two letters to 340 characters. The sixty signs in a row have no space to
 * break at, and the last text breaks after each word, which makes it high instead of wide.
 */
const TEXTS = [
  'Go',
  SENTENCE.slice(0, 45),
  SENTENCE.repeat(2).slice(0, 140),
  SENTENCE.repeat(4),
  '石'.repeat(60),
  SENTENCE.repeat(2).replaceAll(' ', '\n').slice(0, 90),
]

/**
 * Unless a test moves them, icons begin on the same spot, 50 wide around (50, 50), so several of
 * them cover each other fully until they are laid out.
 */
const icon = (eId: string): IconElement => ({
  ...icons.danger2,
  type: 'Icon',
  eId,
  x: 50,
  y: 50,
  w: 50,
  z: 1,
})
const iconsOf = (count: number) => Array.from({ length: count }, (_, i) => icon(`icon ${i}`))
const note = (eId: string, text: string, look: Partial<TextElement> = {}): TextElement => ({
  type: 'Text',
  eId,
  text,
  x: 99,
  y: 60,
  ...look,
})

/**
 * These two stand apart from the waypoint's own fields because `rowWith` puts them elsewhere:
 * `format` into the context, `sign` into the notes.
 */
interface Start extends Partial<Waypoint> {
  format?: Format
  sign?: Waypoint['notes']['sign']
}

/** A row that has only these notes, with all that their places depend on. */
function rowWith(
  elements: LayeredElement[],
  { format = 'cross_country', sign, ...fields }: Start = {},
): NotesContext {
  const { settings } = getEmptyRoute('metric', 1, format)
  // `notes` comes after the spread fields, so a test cannot replace the elements by accident, and
  // the waypoint holds the same array as the context.
  const waypoint = { ...getEmptyWaypoint(), ...fields, notes: { elements, sign } }
  return { kind: 'notes', format, settings, next: undefined, waypoint, elements }
}

/**
 * The waypoint and `elements` must change together: `printedOver` reads the one, while the tests
 * measure the other.
 */
const changed = (row: NotesContext, waypoint: Waypoint): NotesContext => ({
  ...row,
  waypoint,
  elements: waypoint.notes.elements,
})
/**
 * No eId goes along as `typed`, so no note counts as the one that is being written.
 */
const arranged = (row: NotesContext) => changed(row, arrangeNotes(row.waypoint, row))
const added = (row: NotesContext, element: LayeredElement) =>
  changed(row, addElements(row.waypoint, 'notes', element))

const iconBox = (element: LayeredElement) => boxOf(drawnIcon(element as IconElement))
/**
 * The casts check nothing: the note must already carry a complete place, so it is measured after a
 * layout has stored one.
 */
const noteBox = (element: LayeredElement) => boxOfText(element as TextPlace, (element as TextElement).text)
/** What the row prints over its notes. */
const printedOver = ({ waypoint, settings, format }: NotesContext) => {
  const room = notesRoom(waypoint, settings, format)
  return room.whole ?? room
}
/** Where these boxes lie over each other, or over what is `printed`. */
const pairsCovered = (boxes: readonly Box[], printed: readonly Box[] = []) =>
  boxes.flatMap((one, i) => [...printed, ...boxes.slice(0, i)].filter((other) => covers(one, other)))

// Crosses each format with four counts of icons; with the six texts inside, that makes 24 layouts
// for a format.
it.each(FORMATS.flatMap((format) => [0, 1, 3, 12].map((count) => [format, count] as const)))(
  '%s, %i icons: a note is whole and clear of everything, however long it is',
  (format, count) => {
    for (const text of TEXTS) {
      // The note goes last: below, `at(-1)` finds it and `slice(0, count)` takes just the icons.
      const elements = [...iconsOf(count), note('note', text, { x: 90, y: 90 })]
      const start = { format, showCoordinates: true, t_controlOrdinal: 12, t_dz: true }
      const row = arranged(rowWith(elements, start))
      const box = noteBox(row.elements.at(-1)!)
      const { area, taken } = printedOver(row)
      const others = row.elements.slice(0, count).map(({ x, y, w }) => boxAround({ x: x!, y: y! }, w!))
      // Comparing a list with an empty one, instead of counting, makes a failure print the boxes
      // that are covered.
      expect([...taken, ...others].filter((one) => covers(one, box))).toEqual([])
      expect(box.top).toBeGreaterThanOrEqual(0)
      // The note may reach up to 3 units below the area, but not above the top of the cell.
      expect(box.bottom).toBeLessThanOrEqual(area.bottom + 3)
    }
  },
)

// Each case lists the heights where notes are put and those expected after the layout: one note at
// 20 moves to 54.5, while two at 30 and 80 stay.
it.each([
  ['centres a note that is alone', [20], [54.5]],
  ['leaves two notes where they were put', [30, 80], [30, 80]],
])('%s', (_, put, expected) => {
  const notes = put.map((y) => note(`at ${y}`, 'Gate', { x: 99.5, y }))
  expect(arranged(rowWith(notes)).elements.map(({ y }) => y)).toEqual(expected)
})

it.each(FORMATS)('%s: an icon stays with the instruction that it was dropped beside', (format) => {
  const gate = (eId: string, y: number) => note(eId, 'Gate', { x: 90, y })
  const written = arranged(rowWith([gate('a', 25), gate('b', 60), gate('c', 95)], { format }))
  // The icon lands at the height that the third note has after the first layout, not at the 95
  // where that note was put.
  const dropped = arranged(added(written, { ...icon('gate'), x: 25, y: written.elements[2]!.y }))
  // One more comes between: it still belongs to the last one.
  const after = arranged(added(dropped, gate('d', dropped.elements[1]!.y! + 8)))
  for (const { elements } of [dropped, after]) {
    // The second note is skipped. In `after` the added note is the fifth element, so the icon is
    // still the fourth.
    const [first, , last, beside] = elements.map(({ y }) => y!)
    // The icon must be less than half as far from the last note as from the first. With these at
    // 90 and 30, an icon at 75 passes (15 against 22.5) and one at 65 fails (25 against 17.5).
    expect(Math.abs(beside! - last!)).toBeLessThan(Math.abs(beside! - first!) / 2)
  }
})

it('leaves an icon above its instruction where that needs the whole width', () => {
  // The lower note has 340 characters and shares its height of 100 with the icon, which starts at
  // the far left.
  const notes = [note('a', SENTENCE, { y: 30 }), note('b', SENTENCE.repeat(4), { y: 100 })]
  const elements = [...notes, { ...icon('c'), x: 5, y: 100 }]
  const [upper, lower, beside] = arranged(rowWith(elements, { format: 'road_rally' })).elements
  expect(pairsCovered([noteBox(upper!), noteBox(lower!), iconBox(beside!)])).toEqual([])
})

it("keeps a note apart from the control's number beside it", () => {
  const notes = [note('a', 'Stay on ridge', { y: 80 }), note('b', 'then right', { y: 110 })]
  const start = { format: 'cross_country_dakar', t_controlOrdinal: 2, t_dz: true } as const
  const row = arranged(rowWith([icon('hole'), ...notes], start))
  // Relies on the number being the last thing in `taken`.
  const number = printedOver(row).taken.at(-1)!
  expect(number.left - noteBox(row.elements[2]!).right).toBeGreaterThan(5)
})

it('stacks the texts of two controls, each in its whole', () => {
  // The stored text is empty because the program writes it from the `smartTag`; `arrangeNotes`
  // stores the result, which is why the words can be compared below.
  const text = (smartTag: string, y: number) => note(smartTag, '', { smartTag, x: 122, y })
  const elements = [...iconsOf(2), text('tc', 5), text('stop', 20)]
  const row = arranged(rowWith(elements, { format: 'road_rally', showCoordinates: true }))
  const [control, stop] = row.elements.slice(2) as TextElement[]
  expect([control!.text, stop!.text]).toEqual(['TC ?\n', 'STOP'])
  expect(stop!.y! - control!.y!).toBeGreaterThan(15)
  expect(stop!.y).toBeLessThan(80)
})

it('lets the text of a control make way for a long note', () => {
  const start = note('start', '', { smartTag: 'dss', x: 122, y: 40 })
  const elements = [...iconsOf(2), start, note('note', SENTENCE.repeat(2))]
  const row = arranged(rowWith(elements, { format: 'road_rally', showCoordinates: true }))
  const [control, written] = row.elements.slice(2) as TextElement[]
  // Neither text may win the room by shrinking the other below a size of 9.
  expect(written!.fontSize).toBeGreaterThanOrEqual(9)
  expect(control!.fontSize).toBeGreaterThanOrEqual(9)
  expect(covers(noteBox(control!), noteBox(written!))).toBe(false)
})

it('writes large below the sign of a control, and stays there', () => {
  const start = { format: 'road_rally', showCoordinates: true } as const
  const texts = [note('control', '', { smartTag: 'dss', x: 122, y: 40 }), note('a', 'Keep left', { y: 80 })]
  const row = arranged(rowWith([icon('sign'), ...texts], start))
  const begun = arranged(added(row, note('b', 'Text', { y: 120, new: true })))
  // Plays the typing of 18 characters, one layout for each. Every step starts from `begun`, not
  // from the step before, so the places differ by the length of the text alone.
  const typed = Array.from('Then right at wall', (_, i) => {
    const text = 'Then right at wall'.slice(0, i + 1)
    // The last argument names the note being typed, which the layout gets as `made`.
    const written = arrangeNotes(writeText(begun.waypoint, 'notes', 'b', { text }), begun, 'b')
    return written.notes.elements.at(-1) as TextElement
  })
  // `slice(1)` shifts the list by one, so `typed[i]` is the state one letter earlier: 17 moves
  // between 18 states, the longest of which must stay below 22 units.
  const ways = typed.slice(1).map(({ x, y }, i) => Math.hypot(x! - typed[i]!.x!, y! - typed[i]!.y!))
  expect(Math.max(...ways)).toBeLessThan(22)
  expect(typed.at(-1)!.fontSize).toBeGreaterThan(15)
})

it('brings a heading out from under the box of the row, also without the assistant', () => {
  const row = rowWith([note('cap', '120', { capStatic: true, x: 20, y: 125 })], { t_cap: 90 })
  // `texts` has to hold an entry for the heading, as one is read without a fallback: a heading
  // that was left where it is would fail here.
  const box = boxOfText(notesPlaces(row).texts.get('cap')!, '120')
  expect(printedOver(row).taken.some((one) => covers(one, box))).toBe(false)
})

it.each(FORMATS)('%s: keeps twelve icons apart, and large enough to be told', (format) => {
  const { elements } = arranged(rowWith(iconsOf(12), { format }))
  expect(elements[0]!.w).toBeGreaterThan(20)
  expect(pairsCovered(elements.map(({ x, y, w }) => boxAround({ x: x!, y: y! }, w!)))).toEqual([])
})

it('lets a note make way for an icon that is put over it without the assistant', () => {
  const row = rowWith([note('note', 'Keep left', { x: 60, y: 50, fontSize: 18 }), icon('new')])
  // `makeWay` first brings a new icon inside the cell. This one is whole at (50, 50) already, so
  // it must come back unmoved.
  const [moved, put] = makeWay(row.waypoint, 'new', row).notes.elements
  expect(put).toMatchObject({ x: 50, y: 50 })
  expect(moved).toMatchObject({ text: 'Keep left', fontSize: 18 })
  // Measured from the middle of the icon, not from the note's old place, which was only 10 units
  // away from it.
  expect(Math.hypot(moved!.x! - 50, moved!.y! - 50)).toBeGreaterThan(30)
})

it.each(FORMATS)(
  '%s: a code, a road sign, a danger frame and numbers that come later cover nothing',
  (format) => {
    const code: IconElement = { ...icon('code'), name: 'Lat Lon QRCode', w: 80 }
    const danger: IconElement = { ...icon('danger'), gpx_tags: '<danger>3</danger>' }
    const before = arranged(rowWith([icon('a'), danger, code], { format, sign: { text: 'Al' } }))
    // The number is set after the layout has been stored, so `notesPlaces` has to find the room
    // for it among places chosen without it.
    const row = changed(before, { ...before.waypoint, t_controlOrdinal: 3 })
    const { icons: moved, sign } = notesPlaces(row)
    // An icon without an entry in `moved` is measured where it is stored.
    const boxes = row.elements.map((element) => iconBox(moved.get(element.eId) ?? element))
    boxes.push(boxAround(sign!, 100 * sign!.scale, 50 * sign!.scale))
    // Takes 2 units off each side, so that boxes which overlap slightly still count as apart: one
    // that ends at 53 and one that begins at 50 shrink to 51 and 52.
    const inset = ({ left, top, right, bottom }: Box) => ({
      left: left + 2,
      top: top + 2,
      right: right - 2,
      bottom: bottom - 2,
    })
    const printed = notesRoom(row.waypoint, row.settings, format).taken
    expect(pairsCovered(boxes.map(inset), printed.map(inset))).toEqual([])
  },
)

it('gives icons that made way by hand their size back when there is room again', () => {
  // The icons span -10 to 60, 65 to 135 and 135 to 205, so the first reaches past the left edge
  // before anything is laid out.
  const icons = [25, 100, 170].map((x) => ({ ...icon(`at ${x}`), x, y: 60, w: 70 }))
  const row = rowWith([...icons, note('note', 'Gate', { y: 110 })])
  const before = makeWay(row.waypoint, 'note', row)
  // `row` lends only its format, settings and next waypoint here; the elements come from the
  // waypoint that is passed in.
  const write = (waypoint: Waypoint, text: string) =>
    makeWay(writeText(waypoint, 'notes', 'note', { text }), 'note', row)
  const long = write(before, SENTENCE.repeat(3))
  expect(drawnIcon(long.notes.elements[0] as IconElement).w).toBeLessThan(70)
  // Going back to the short text must restore the earlier elements, though fields beyond those may
  // be present.
  expect(write(long, 'Gate').notes.elements).toMatchObject(before.notes.elements)
})

it('finds room for a long note among icons that were placed and resized by hand', () => {
  // Drawn 72 units wide: the scale applies to the picture's own 144.
  const resized = { ...icon('resized'), x: 150, y: 45, scaleX: 0.5, scaleY: 0.5 }
  const long = note('note', SENTENCE, { width: 180, fontSize: 18 })
  const row = rowWith([{ ...icon('a'), x: 40, y: 30 }, resized, long])
  const [first, second, written] = makeWay(row.waypoint, 'note', row).notes.elements
  expect((written as TextElement).fontSize).toBeGreaterThanOrEqual(10)
  for (const one of [first!, second!]) expect(covers(iconBox(one), noteBox(written!))).toBe(false)
})

it('leaves the lines of distance markers free, also of one that comes later', () => {
  const look = { etGroup: true, etDistanceIndex: 1, etType: 'distance', x: 6, y: 20 } as const
  const marker: LayeredElement = { ...icon('marker'), ...look }
  const marked = added(arranged(rowWith([icon('a'), note('note', SENTENCE)])), marker)
  const { waypoint } = marked
  const signed = { ...waypoint, notes: { ...waypoint.notes, sign: { text: 'D 940' } } }
  // The context lists the marker alone, while the waypoint still holds the icon and the note.
  const { sign, icons } = notesPlaces({ ...marked, waypoint: signed, elements: [marker] })
  const { y = 0, scaleX = 1 } = icons.get('marker') ?? marker
  // 28 is half the sign's height of 56. For a marker at 20 with scale 1, the sign's top must lie
  // below 37.
  expect(sign!.y - 28 * sign!.scale).toBeGreaterThan(y + 17 * scaleX)
  for (const row of [marked, arranged(marked)]) {
    const { texts, icons: moved } = notesPlaces(row)
    const [first, written] = row.elements
    // `asPlaced` passes over distance markers, so the stored one stays as it was, also after a new
    // layout.
    expect(row.elements.at(-1)).toEqual(marker)
    expect(iconBox(moved.get('a') ?? first!).top).toBeGreaterThan(30)
    expect(boxOfText(texts.get('note') ?? (written as TextPlace), SENTENCE).top).toBeGreaterThan(33)
  }
})

it.each([undefined, 180])(
  'shows a heading where there is room for it, also in a box of width %s',
  (width) => {
    const heading = note('cap', '', { src: '${cap}\nA', fontSize: 32, x: 190, y: 130, width })
    const elements = [...iconsOf(3), note('note', SENTENCE), heading]
    const row = rowWith(elements, { t_cap: 208, showCoordinates: true })
    for (const shown of [row, arranged(row)]) {
      // This `width` is that of the drawn box and hides the parameter of the test.
      const { x, width, fontSize } = textBox(shown.elements.at(-1) as TextElement, shown)
      // Its letters stand at the right of the box.
      const right = x + Math.max(width, 3 * 0.56 * fontSize) / 2
      // At size 32 three letters take about 54 units, so around x 190 they would end near 217; the
      // heading has to move or shrink.
      expect(right).toBeLessThanOrEqual(199)
      expect(right - 3 * 0.56 * fontSize).toBeGreaterThanOrEqual(0)
    }
  },
)

it('lets notes that keep their places make way for what the row prints', () => {
  const look = { fontSize: 18, width: 90, fontSizeLocked: true }
  const elements = [
    note('free', 'CAP 245', { ...look, x: 50, y: 20 }),
    note('covered', 'CAP 245', { ...look, x: 115, y: 118 }),
  ]
  const row = rowWith(elements, { format: 'cross_country_dakar', t_controlOrdinal: 4 })
  const { texts } = notesPlaces(row)
  // `texts` lists the notes that must move, so a missing entry means that the note keeps its
  // place.
  expect([...texts.keys()]).toEqual(['covered'])
  const [number] = printedOver(row).taken
  expect(covers(boxOfText(texts.get('covered')!, 'CAP 245'), number!)).toBe(false)
})

it.each(FORMATS)('%s: a road sign stands beside a code and above what the row prints', (format) => {
  const code = { ...icon('code'), name: 'QR GPS', w: 80 }
  const start = { format, showCoordinates: true, t_dz: true, sign: { text: 'NICE 25' } }
  const row = arranged(rowWith([code], start))
  const { sign } = notesPlaces(row)
  const box = boxAround(sign!, 104 * sign!.scale, 56 * sign!.scale)
  const others = [...printedOver(row).taken, iconBox(row.elements[0]!)]
  expect(others.filter((one) => covers(one, box))).toEqual([])
})

it.each(FORMATS)('%s: finds room for two notes and five icons beside a code', (format) => {
  const notes = [note('a', SENTENCE, { x: 60 }), note('b', 'Keep left', { x: 60 })]
  const elements = [...iconsOf(5), { ...icon('code'), name: 'QR GPS' }, ...notes]
  const row = arranged(rowWith(elements, { format, t_cap: 90, showCoordinates: true }))
  // Icons may stand on the white around a code.
  const boxes = row.elements.map((one) =>
    one.type === 'Text'
      ? noteBox(one)
      : boxAround({ x: one.x!, y: one.y! }, one.eId === 'code' ? 76 : one.w!),
  )
  // Compares the elements with each other, not with what the row prints.
  expect(pairsCovered(boxes)).toEqual([])
})

it.each<[string, Partial<TextElement>]>([
  ['enlarged', { scaleX: 1.5, scaleY: 1.5 }],
  ['turned', { angle: 30 }],
  ['stretched', { scaleX: 2, scaleY: 1 }],
])('a note that was %s by hand comes out from under a road sign, and stays so', (_, look) => {
  const turned = note('note', 'Keep left', { x: 120, y: 30, width: 100, ...look })
  // Nothing is stored here: the same note is measured in two rows that differ just in the sign.
  const alone = textBox(turned, rowWith([turned]))
  const besideSign = textBox(turned, rowWith([turned], { sign: { text: 'D 940' } }))
  expect(besideSign.y).toBeGreaterThan(alone.y + 20)
  expect(besideSign.angle).toBe(alone.angle)
  expect(besideSign.scaleX / besideSign.scaleY).toBe(alone.scaleX / alone.scaleY)
  // The height of the letters is size times scale, so either may shrink: 18 at 1.5 gives 27, and
  // more than 16.2 must remain.
  expect(besideSign.fontSize * besideSign.scaleY).toBeGreaterThan(0.6 * alone.fontSize * alone.scaleY)
})
