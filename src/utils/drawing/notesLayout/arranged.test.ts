/*
 * Checks the layout that returns new records instead of changing the given ones. A local `arrange`
 * turns texts into stored ones, runs `layOutArranged` and lays the resulting places over the
 * texts, so that the tests can read icons and texts as they would be afterwards. Nothing is passed
 * as just made, so the layout never starts from icons where they stand. Letter sizes have a table
 * of their own, without a cell.
 */
import { describe, expect, it } from 'vitest'
import type { IconElement, TextElement } from '@/model/elements'
import type { Format } from '@/model/types'
import { boxAround, covers } from '../measure/boxes'
import { layOutArranged } from './arranged'
import { pickNoteTextFontSize } from './noteTextSize'
import { emptyRoom, type NotesRoom } from './rowOverNotes'
import { storedText } from './storedTexts'

/**
 * Each icon gets its own eId within one call; a second call starts again at `icon 0`.
 */
const icons = (count: number): IconElement[] =>
  Array.from({ length: count }, (_, i) => ({ type: 'Icon', eId: `icon ${i}`, w: 20, scaleX: 2 }))

const text = (eId: string, says: string, look: Partial<TextElement> = {}): TextElement => ({
  type: 'Text',
  eId,
  text: says,
  ...look,
})

/** The records as they are after that. */
function arrange(
  given: IconElement[],
  texts: TextElement[],
  format: Format,
  { isAutomatic = false, room = emptyRoom(format) }: { isAutomatic?: boolean; room?: NotesRoom } = {},
) {
  // Places come back by eId, so texts of one cell need different ones. A text without a place
  // keeps its own values, and the order stays that of the input.
  const stored = texts.map((one) => storedText(one, one.text))
  const layout = layOutArranged({ icons: given, texts: stored, format, isAutomatic, room })
  return { icons: layout.icons, texts: texts.map((one) => ({ ...one, ...layout.texts.get(one.eId) })) }
}

describe('size of a note text', () => {
  // The length limit lies between 45 and 46 characters, and a second line brings even a short text
  // down to 24.
  it.each([
    ['', false, 34],
    ['Caution', false, 34],
    ['Caution\nx', false, 24],
    ['x'.repeat(45), false, 24],
    ['x'.repeat(46), false, 18],
    ['one two three', true, 24],
  ])('%j with icons %s is %i', (says, hasIcons, size) => {
    expect(pickNoteTextFontSize(says, hasIcons)).toBe(size)
  })
})

describe('arranging the notes', () => {
  it('comes to an end where nothing is free', () => {
    const area = { left: 0, top: 0, right: 100, bottom: 100 }
    // Without texts the icons go to the middle in whatever way is tried, so only their width can
    // give in.
    const placed = arrange(icons(2), [], 'cross_country', { room: { area, taken: [area] } }).icons
    expect(placed[0]!.w).toBeLessThan(1)
  })

  it.each<[Format, number, number, number, number]>([
    // format, icons, width of each, x of the first, y
    ['cross_country', 1, 70, 99.5, 54.5],
    ['cross_country', 3, 61.33, 33.17, 54.5],
    ['cross_country', 6, 28.17, 16.58, 54.5],
    ['cross_country_dakar', 2, 70, 42, 67.5],
    ['road_rally', 3, 41, 25.5, 23.5],
    ['road_rally', 5, 23.4, 16.7, 14.7],
  ])('%s: %i icons', (format, count, w, x, y) => {
    const [first] = arrange(icons(count), [], format).icons
    expect(first!.scaleX).toBeUndefined()
    for (const [value, expected] of [
      [first!.w, w],
      [first!.x, x],
      [first!.y, y],
    ])
      expect(value).toBeCloseTo(expected!, 1)
  })

  it('keeps the proportions of icons that have a height', () => {
    const [square, wide] = icons(2)
    const own = [
      { ...square!, w: 50, h: 50 },
      { ...wide!, w: 80, h: 40 },
    ]
    // The height is scaled by new width over old: 50 * 70 / 50 = 70 and 40 * 70 / 80 = 35.
    expect(arrange(own, [], 'cross_country').icons).toMatchObject([
      { w: 70, h: 70 },
      { w: 70, h: 35 },
    ])
  })

  it('hangs a short note under its icons', () => {
    // Only with `isAutomatic` does the note get a top edge under the icons; otherwise it gets a
    // fixed y from the centre line.
    const placed = arrange(icons(2), [text('note', 'Caution')], 'cross_country', { isAutomatic: true })
    expect(placed.icons.map((icon) => icon.x)).toEqual([62, 137])
    // The width is the cell's 199 less an inset of 19, and x is half of 199.
    expect(placed.texts[0]).toMatchObject({ fontSize: 24, width: 180, x: 99.5, lineHeight: 0.8 })
    expect(placed.texts[0]!.y).toBeCloseTo(77 + (24 * 1.13) / 2)
  })

  it.each<Format>(['cross_country', 'cross_country_dakar', 'road_rally'])(
    'keeps codes large enough to be scanned, and clear of the other icons: %s',
    (format) => {
      // The third of three icons is taken for its eId, which differs from those of the first two.
      // Its width of 50 must not survive: a code comes out at 80.
      const given = [...icons(2), { ...icons(3)[2]!, name: 'QR GPS', w: 50 }]
      const placed = arrange(given, [text('note', 'Follow the main track')], format).icons
      const [one, other, code] = placed.map(({ x, y, w }) => boxAround({ x: x!, y: y! }, w!))
      expect(code!.right - code!.left).toBe(80)
      expect([covers(one!, code!), covers(other!, code!), covers(one!, other!)]).toEqual([
        false,
        false,
        false,
      ])
    },
  )

  it('takes a heading into the row', () => {
    const heading = text('heading', '120', { cap: true, capStatic: true })
    const { texts } = arrange(icons(1), [heading, text('note', 'Gate')], 'cross_country')
    // Two objects in the row give 50 - 5 * 2 = 40, and 137 is the centre of the second place. The
    // note isn't counted, as it has no `cap`.
    expect(texts[0]).toMatchObject({ fontSize: 40, x: 137 })
  })
})
