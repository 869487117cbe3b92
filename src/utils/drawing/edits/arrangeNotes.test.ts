import { expect, it } from 'vitest'
import { icons } from '../../../../test/fixtures/icons'
import type { IconElement, LayeredElement, TextElement } from '@/model/elements'
import { getEmptyRoute } from '@/model/emptyRoute'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import { FORMATS } from '@/model/formats'
import type { Waypoint } from '@/model/types'
import { notesPlaces } from '../notesLayout/notesPlaces'
import { textBox } from '../textBox'
import { boxAround, covers, type Box } from '../measure/boxes'
import type { TextPlace } from '../notesLayout/flow'
import { boxOfText } from '../notesLayout/storedTexts'
import { boxOf, drawnIcon } from '../measure/iconBox'
import { notesRoom } from '../notesLayout/rowOverNotes'
import { arrangeNotes, makeWay } from './arrangeNotes'
import { addElements } from './elements'
import { writeText } from './writeText'

const SENTENCE = 'Keep left of the wall, then ford the river and follow the sandy ruts up to the gate. '
const TEXTS = [
  'Go',
  SENTENCE.slice(0, 45),
  SENTENCE.repeat(2).slice(0, 140),
  SENTENCE.repeat(4),
  '石'.repeat(60),
  SENTENCE.repeat(2).replaceAll(' ', '\n').slice(0, 90),
]

const icon = (eId: string): IconElement => ({
  ...icons.danger2,
  type: 'Icon',
  eId,
  x: 50,
  y: 50,
  w: 50,
  z: 1,
})

it.each(FORMATS.flatMap((format) => [0, 1, 3, 12].map((count) => [format, count] as const)))(
  '%s, %i icons: a note is whole and clear of everything, however long it is',
  (format, count) => {
    for (const text of TEXTS) {
      const elements: LayeredElement[] = Array.from({ length: count }, (_, i) => icon(`icon ${i}`))
      elements.push({ type: 'Text', eId: 'note', text, x: 90, y: 90 })
      const waypoint = {
        ...getEmptyWaypoint(),
        notes: { elements },
        showCoordinates: true,
        t_controlOrdinal: 12,
        t_dz: true,
      }
      const { settings } = getEmptyRoute('metric', 1, format)
      settings.showControlPointOrdinals = true
      const arranged = arrangeNotes(waypoint, { format, settings, next: undefined }).notes.elements

      const note = arranged.find((element) => element.type === 'Text')!
      const box = boxOfText(note as TextPlace, text)
      const room = notesRoom(waypoint, settings, format)
      const { area, taken } = room.whole ?? room
      const others = arranged
        .filter((element) => element.type === 'Icon')
        .map((one) => boxAround({ x: one.x!, y: one.y! }, one.w!))
      expect([...taken, ...others].filter((one) => covers(one, box))).toEqual([])
      expect(box.top).toBeGreaterThanOrEqual(0)
      expect(box.bottom).toBeLessThanOrEqual(area.bottom + 3)
    }
  },
)

it('centres a note that is alone, and leaves two where they were put', () => {
  const note = (eId: string, y: number): LayeredElement => ({ type: 'Text', eId, text: 'Gate', x: 99.5, y })
  const { settings } = getEmptyRoute()
  const yOf = (elements: LayeredElement[]) => {
    const waypoint = { ...getEmptyWaypoint(), notes: { elements } }
    const arranged = arrangeNotes(waypoint, { format: 'cross_country', settings, next: undefined })
    return arranged.notes.elements.map(({ y }) => y)
  }
  expect(yOf([note('a', 20)])).toEqual([54.5])
  expect(yOf([note('a', 30), note('b', 80)])).toEqual([30, 80])
})

it.each(FORMATS)('%s: an icon stays with the instruction that it was dropped beside', (format) => {
  const { settings } = getEmptyRoute('metric', 1, format)
  const context = { format, settings, next: undefined }
  const note = (eId: string, y: number): LayeredElement => ({ type: 'Text', eId, text: 'Gate', x: 90, y })
  const notes = { elements: [note('a', 25), note('b', 60), note('c', 95)] }
  const written = arrangeNotes({ ...getEmptyWaypoint(), notes }, context)
  const placesOf = ({ notes: { elements } }: Waypoint) => elements.map(({ y }) => y!)
  const [, , lowest] = placesOf(written)
  const dropped = addElements(written, 'notes', { ...icon('gate'), x: 25, y: lowest })
  const arranged = arrangeNotes(dropped, context)
  // One more comes between: it still belongs to the last one.
  const after = arrangeNotes(addElements(arranged, 'notes', note('d', placesOf(arranged)[1]! + 8)), context)
  for (const waypoint of [arranged, after]) {
    const [first, , last, gate] = placesOf(waypoint)
    expect(Math.abs(gate! - last!)).toBeLessThan(Math.abs(gate! - first!) / 2)
  }
})

it('stacks the texts of two controls, each in its whole', () => {
  const text = (smartTag: string, y: number): LayeredElement => ({
    type: 'Text',
    eId: smartTag,
    smartTag,
    text: '',
    x: 122,
    y,
  })
  const waypoint = {
    ...getEmptyWaypoint(),
    showCoordinates: true,
    notes: { elements: [icon('a'), icon('b'), text('tc', 5), text('stop', 20)] },
  }
  const { settings } = getEmptyRoute('metric', 1, 'road_rally')
  const { elements } = arrangeNotes(waypoint, { format: 'road_rally', settings, next: undefined }).notes
  const [control, stop] = elements.filter((element) => element.type === 'Text')
  expect([control!.text, stop!.text]).toEqual(['TC ?\n', 'STOP'])
  expect(stop!.y! - control!.y!).toBeGreaterThan(15)
  expect(stop!.y).toBeLessThan(80)
})

it('lets the text of a control make way for a long note', () => {
  const start: LayeredElement = { type: 'Text', eId: 'start', smartTag: 'dss', text: '', x: 122, y: 40 }
  const note: LayeredElement = { type: 'Text', eId: 'note', text: SENTENCE.repeat(2), x: 99, y: 60 }
  const waypoint = {
    ...getEmptyWaypoint(),
    showCoordinates: true,
    notes: { elements: [icon('a'), icon('b'), start, note] },
  }
  const { settings } = getEmptyRoute('metric', 1, 'road_rally')
  const { elements } = arrangeNotes(waypoint, { format: 'road_rally', settings, next: undefined }).notes
  const [control, written] = elements.slice(2) as Required<TextElement & { width: number }>[]
  expect(written!.fontSize).toBeGreaterThanOrEqual(9)
  expect(control!.fontSize).toBeGreaterThanOrEqual(9)
  expect(covers(boxOfText(control!, control!.text), boxOfText(written!, written!.text))).toBe(false)
})

it('brings a heading out from under the box of the row, also without the assistant', () => {
  const cap: LayeredElement = { type: 'Text', eId: 'cap', text: '120', capStatic: true, x: 20, y: 125 }
  const waypoint = { ...getEmptyWaypoint(), t_cap: 90, notes: { elements: [cap] } }
  const { settings } = getEmptyRoute('metric', 1, 'cross_country')
  settings.showHeadings = true
  const context = { format: 'cross_country', settings, kind: 'notes', waypoint, elements: [cap] } as const
  const place = notesPlaces(context).texts.get('cap')!
  const box = boxOfText(place, '120')
  expect(notesRoom(waypoint, settings, 'cross_country').whole!.taken.some((one) => covers(one, box))).toBe(
    false,
  )
})

it('keeps twelve icons apart, and large enough to be told', () => {
  for (const format of FORMATS) {
    const waypoint = {
      ...getEmptyWaypoint(),
      notes: { elements: Array.from({ length: 12 }, (_, i) => icon(`icon ${i}`)) },
    }
    const { settings } = getEmptyRoute('metric', 1, format)
    const { elements } = arrangeNotes(waypoint, { format, settings, next: undefined }).notes
    const boxes = elements.map(({ x, y, w }) => boxAround({ x: x!, y: y! }, w!))
    expect(elements[0]!.w).toBeGreaterThan(20)
    expect(boxes.some((one, i) => boxes.slice(0, i).some((other) => covers(one, other)))).toBe(false)
  }
})

it('lets a note make way for an icon that is put over it without the assistant', () => {
  const note: LayeredElement = { type: 'Text', eId: 'note', text: 'Keep left', x: 60, y: 50, fontSize: 18 }
  const waypoint = { ...getEmptyWaypoint(), notes: { elements: [note, icon('new')] } }
  const { settings } = getEmptyRoute()
  const [moved, put] = makeWay(waypoint, 'new', { format: 'cross_country', settings, next: undefined }).notes
    .elements
  expect(put).toMatchObject({ x: 50, y: 50 })
  expect(moved).toMatchObject({ text: 'Keep left', fontSize: 18 })
  expect(Math.hypot(moved!.x! - 50, moved!.y! - 50)).toBeGreaterThan(30)
})

it.each(FORMATS)(
  '%s: a code, a road sign, a danger frame and numbers that come later cover nothing',
  (format) => {
    const { settings } = getEmptyRoute('metric', 1, format)
    const code: IconElement = { ...icon('code'), name: 'Lat Lon QRCode', w: 80 }
    const danger: IconElement = { ...icon('danger'), gpx_tags: '<danger>3</danger>' }
    const notes = { elements: [icon('a'), danger, code], sign: { text: 'Al' } }
    const context = { format, settings, next: undefined }
    const waypoint = { ...arrangeNotes({ ...getEmptyWaypoint(), notes }, context), t_controlOrdinal: 3 }
    settings.showControlPointOrdinals = true

    const { elements } = waypoint.notes
    const { icons: moved, sign } = notesPlaces({
      ...context,
      waypoint,
      elements,
      kind: 'notes',
    })
    const boxes = elements
      .map((element) => moved.get(element.eId) ?? element)
      .filter((element) => element.type === 'Icon')
      .map((one) => boxOf(drawnIcon(one)))
    boxes.push(boxAround(sign!, 100 * sign!.scale, 50 * sign!.scale))
    const inset = ({ left, top, right, bottom }: Box) => ({
      left: left + 2,
      top: top + 2,
      right: right - 2,
      bottom: bottom - 2,
    })
    const row = notesRoom(waypoint, settings, format).taken
    const covered = boxes.filter((box, i) =>
      [...row, ...boxes.slice(0, i)].some((one) => covers(inset(one), inset(box))),
    )
    expect(covered).toEqual([])
  },
)

it('gives icons that made way by hand their size back when there is room again', () => {
  const { settings } = getEmptyRoute()
  const context = { format: 'cross_country', settings, next: undefined } as const
  const note: LayeredElement = { type: 'Text', eId: 'note', text: 'Gate', x: 99, y: 110 }
  const icons = [25, 100, 170].map((x) => ({ ...icon(`at ${x}`), x, y: 60, w: 70 }))
  const before = makeWay({ ...getEmptyWaypoint(), notes: { elements: [...icons, note] } }, 'note', context)
  const write = (waypoint: Waypoint, text: string) =>
    makeWay(writeText(waypoint, 'notes', 'note', { text }), 'note', context)
  const long = write(before, SENTENCE.repeat(3))
  expect(drawnIcon(long.notes.elements[0] as IconElement).w).toBeLessThan(70)
  expect(write(long, 'Gate').notes.elements).toMatchObject(before.notes.elements)
})

it('finds room for a long note among icons that were placed and resized by hand', () => {
  // Drawn 72 units wide: the scale applies to the picture's own 144.
  const resized = { ...icon('resized'), x: 150, y: 45, scaleX: 0.5, scaleY: 0.5 }
  const note: LayeredElement = {
    type: 'Text',
    eId: 'note',
    text: SENTENCE,
    x: 99,
    y: 60,
    width: 180,
    fontSize: 18,
  }
  const waypoint = {
    ...getEmptyWaypoint(),
    notes: { elements: [{ ...icon('a'), x: 40, y: 30 }, resized, note] },
  }
  const { settings } = getEmptyRoute()
  const { elements } = makeWay(waypoint, 'note', { format: 'cross_country', settings, next: undefined }).notes
  const text = elements[2] as TextElement
  expect(text.fontSize).toBeGreaterThanOrEqual(10)
  const place = text as Required<Pick<TextElement, 'x' | 'y' | 'fontSize' | 'lineHeight'>> & { width: number }
  const box = boxOfText(place, SENTENCE)
  for (const one of elements.slice(0, 2))
    expect(covers(boxOf(drawnIcon(one as IconElement)), box)).toBe(false)
})

it('leaves the lines of distance markers free, also of one that comes later', () => {
  const marker: LayeredElement = {
    ...icon('marker'),
    etGroup: true,
    etDistanceIndex: 1,
    etType: 'distance',
    x: 6,
    y: 20,
  }
  const note: LayeredElement = { type: 'Text', eId: 'note', text: SENTENCE, x: 99, y: 60 }
  const { settings } = getEmptyRoute()
  const context = { format: 'cross_country', settings, next: undefined } as const
  const notes = { elements: [icon('a'), note] }
  const arranged = arrangeNotes({ ...getEmptyWaypoint(), notes }, context)
  const marked = { ...arranged, notes: { elements: [...arranged.notes.elements, marker] } }
  const signed = { ...marked, notes: { ...marked.notes, sign: { text: 'D 940' } } }
  const { sign, icons } = notesPlaces({ ...context, kind: 'notes', waypoint: signed, elements: [marker] })
  const { y = 0, scaleX = 1 } = icons.get('marker') ?? marker
  expect(sign!.y - 28 * sign!.scale).toBeGreaterThan(y + 17 * scaleX)
  for (const waypoint of [marked, arrangeNotes(marked, context)]) {
    const { elements } = waypoint.notes
    const { texts, icons: moved } = notesPlaces({ ...context, kind: 'notes', waypoint, elements })
    const shown = (moved.get('a') ?? elements[0]) as IconElement
    expect(elements.at(-1)).toEqual(marker)
    expect(boxOf(drawnIcon(shown)).top).toBeGreaterThan(30)
    expect(boxOfText(texts.get('note') ?? (elements[1] as TextPlace), SENTENCE).top).toBeGreaterThan(33)
  }
})

it.each([undefined, 180])(
  'shows a heading where there is room for it, also in a box of width %s',
  (width) => {
    const heading: LayeredElement = { type: 'Text', eId: 'cap', src: '${cap}\nA', text: '', fontSize: 32 }
    const note: LayeredElement = { type: 'Text', eId: 'note', text: SENTENCE, x: 99, y: 60 }
    const notes = { elements: [icon('a'), icon('b'), icon('c'), note, { ...heading, x: 190, y: 130, width }] }
    const waypoint = { ...getEmptyWaypoint(), t_cap: 208, showCoordinates: true, notes }
    const { settings } = getEmptyRoute()
    const context = { kind: 'notes', format: 'cross_country', settings, next: undefined } as const
    for (const shown of [waypoint, arrangeNotes(waypoint, context)]) {
      const { elements } = shown.notes
      const { x, width, fontSize } = textBox(elements.at(-1) as TextElement, {
        ...context,
        waypoint: shown,
        elements,
      })
      // Its letters stand at the right of the box.
      const right = x + Math.max(width, 3 * 0.56 * fontSize) / 2
      expect(right).toBeLessThanOrEqual(199)
      expect(right - 3 * 0.56 * fontSize).toBeGreaterThanOrEqual(0)
    }
  },
)

it('lets notes that keep their places make way for what the row prints', () => {
  const text = (eId: string, x: number, y: number): TextElement => {
    const look = { fontSize: 18, width: 90, fontSizeLocked: true }
    return { type: 'Text', eId, text: 'CAP 245', x, y, ...look }
  }
  const elements = [text('free', 50, 20), text('covered', 115, 118)]
  const waypoint = { ...getEmptyWaypoint(), t_controlOrdinal: 4, notes: { elements } }
  const { settings } = getEmptyRoute('metric', 1, 'cross_country_dakar')
  settings.showControlPointOrdinals = true
  const context = { kind: 'notes', format: 'cross_country_dakar', settings, waypoint, elements } as const
  const { texts } = notesPlaces(context)
  expect([...texts.keys()]).toEqual(['covered'])
  const [number] = notesRoom(waypoint, settings, 'cross_country_dakar').taken
  expect(covers(boxOfText(texts.get('covered')!, 'CAP 245'), number!)).toBe(false)
})

it.each(FORMATS)('%s: a road sign stands beside a code and above what the row prints', (format) => {
  const { settings } = getEmptyRoute('metric', 1, format)
  const notes = { elements: [{ ...icon('code'), name: 'QR GPS', w: 80 }], sign: { text: 'NICE 25' } }
  const waypoint = { ...getEmptyWaypoint(), showCoordinates: true, t_dz: true, notes }
  const arranged = arrangeNotes(waypoint, { format, settings, next: undefined })
  const { elements } = arranged.notes
  const { sign } = notesPlaces({ kind: 'notes', format, settings, waypoint: arranged, elements })
  const box = boxAround(sign!, 104 * sign!.scale, 56 * sign!.scale)
  const room = notesRoom(arranged, settings, format)
  const others = [...(room.whole ?? room).taken, boxOf(drawnIcon(elements[0] as IconElement))]
  expect(others.filter((one) => covers(one, box))).toEqual([])
})

it('finds room for two notes and five icons beside a code', () => {
  const note = (eId: string, text: string): LayeredElement => ({ type: 'Text', eId, text, x: 60, y: 60 })
  const icons = Array.from({ length: 5 }, (_, i) => icon(`icon ${i}`))
  const elements = [
    ...icons,
    { ...icon('code'), name: 'QR GPS' },
    note('a', SENTENCE),
    note('b', 'Keep left'),
  ]
  for (const format of FORMATS) {
    const waypoint = { ...getEmptyWaypoint(), t_cap: 90, showCoordinates: true, notes: { elements } }
    const { settings } = getEmptyRoute('metric', 1, format)
    const arranged = arrangeNotes(waypoint, { format, settings, next: undefined }).notes.elements
    // Icons may stand on the white around a code.
    const boxes = arranged.map((one) =>
      one.type === 'Text'
        ? boxOfText(one as TextPlace, one.text)
        : boxAround({ x: one.x!, y: one.y! }, one.eId === 'code' ? 76 : one.w!),
    )
    const pairs = boxes.flatMap((one, i) => boxes.slice(0, i).filter((other) => covers(one, other)))
    expect(pairs).toEqual([])
  }
})

it.each<[string, Partial<TextElement>]>([
  ['enlarged', { scaleX: 1.5, scaleY: 1.5 }],
  ['turned', { angle: 30 }],
  ['stretched', { scaleX: 2, scaleY: 1 }],
])('a note that was %s by hand comes out from under a road sign, and stays so', (_, look) => {
  const { settings } = getEmptyRoute()
  const note: TextElement = {
    type: 'Text',
    eId: 'note',
    text: 'Keep left',
    x: 120,
    y: 30,
    width: 100,
    ...look,
  }
  const placed = (waypoint: Waypoint) => {
    const { elements } = waypoint.notes
    return textBox(note, { kind: 'notes', format: 'cross_country', settings, waypoint, elements })
  }
  const notes = { elements: [note] }
  const alone = placed({ ...getEmptyWaypoint(), notes })
  const besideSign = placed({ ...getEmptyWaypoint(), notes: { ...notes, sign: { text: 'D 940' } } })
  expect(besideSign.y).toBeGreaterThan(alone.y + 20)
  expect(besideSign.angle).toBe(alone.angle)
  expect(besideSign.scaleX / besideSign.scaleY).toBe(alone.scaleX / alone.scaleY)
  expect(besideSign.fontSize * besideSign.scaleY).toBeGreaterThan(0.6 * alone.fontSize * alone.scaleY)
})
