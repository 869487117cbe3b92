/*
 * Checks the tidying of a notes cell through the records themselves: `arrange` returns nothing, so
 * each layout test keeps the icons or texts it passes in and reads their new sizes and places
 * afterwards. Unless a test says otherwise, the room is the empty one of the format and texts
 * don't size themselves. The choice of a letter size is checked apart, as it needs no cell.
 */
import { describe, expect, it } from 'vitest'
import type { Format } from '@/model/types'
import { arrange } from './arrange'
import { boxAround, covers } from '../measure/boxes'
import { pickNoteTextFontSize } from './noteTextSize'
import type { PlacedIcon, PlacedText } from '../measure/iconBox'

/**
 * A width and a scale that no test expects, so that a record left untouched fails.
 */
const icons = (count: number): PlacedIcon[] => Array.from({ length: count }, () => ({ w: 20, scaleX: 2 }))

describe('size of a note text', () => {
  it.each([
    ['', false, 34],
    ['Caution', false, 34],
    ['Caution\nx', false, 24],
    ['x'.repeat(45), false, 24],
    ['x'.repeat(46), false, 18],
    ['one two three', true, 24],
  ])('%j with icons %s is %i', (text, hasIcons, size) => {
    expect(pickNoteTextFontSize(text, hasIcons)).toBe(size)
  })
})

describe('arranging the notes', () => {
  it('comes to an end where nothing is free', () => {
    const placed = icons(2)
    const area = { left: 0, top: 0, right: 100, bottom: 100 }
    // Without texts only one way is tried, so the row itself has to stop shrinking its icons.
    arrange(placed, [], 'cross_country', { room: { area, taken: [area] } })
    expect(placed[0]!.w).toBeLessThan(1)
  })

  // Cross-country icons share a width of 199 with 5 for gaps, up to 70 each: 199 / 3 - 5 = 61.33,
  // while two would get 94.5 and stay at 70.
  it.each<[Format, number, number, number, number]>([
    // format, icons, width of each, x of the first, y
    ['cross_country', 1, 70, 99.5, 54.5],
    ['cross_country', 3, 61.33, 33.17, 54.5],
    ['cross_country', 6, 28.17, 16.58, 54.5],
    ['cross_country_dakar', 2, 70, 42, 67.5],
    ['road_rally', 3, 41, 25.5, 23.5],
    ['road_rally', 5, 23.4, 16.7, 14.7],
  ])('%s: %i icons', (format, count, w, x, y) => {
    const placed = icons(count)
    arrange(placed, [], format)
    expect(placed[0]!.scaleX).toBeUndefined()
    for (const [value, expected] of [
      [placed[0]!.w, w],
      [placed[0]!.x, x],
      [placed[0]!.y, y],
    ])
      expect(value).toBeCloseTo(expected!, 1)
  })

  it('keeps the proportions of icons that have a height', () => {
    const own = [
      { w: 50, h: 50 },
      { w: 80, h: 40 },
    ]
    // Heights follow the change of width: 40 * 70 / 80 = 35.
    arrange(own, [], 'cross_country')
    expect(own).toMatchObject([
      { w: 70, h: 70 },
      { w: 70, h: 35 },
    ])
  })

  it('hangs a short note under its icons', () => {
    const placed = icons(2)
    const note: PlacedText = { text: 'Caution' }
    arrange(placed, [note], 'cross_country', { autoSizeText: true })
    expect(placed.map((icon) => icon.x)).toEqual([62, 137])
    expect(note).toMatchObject({ fontSize: 24, width: 180, x: 99.5, lineHeight: 0.8 })
    // The icons end at 73 and the gap is 4, so the line starts at 77; y is its middle.
    expect(note.y).toBeCloseTo(77 + (24 * 1.13) / 2)
  })

  it.each<Format>(['cross_country', 'cross_country_dakar', 'road_rally'])(
    'keeps codes large enough to be scanned, and clear of the other icons: %s',
    (format) => {
      const placed: PlacedIcon[] = [...icons(2), { name: 'QR GPS', w: 50 }]
      arrange(placed, [{ text: 'Follow the main track' }], format)
      const [one, other, code] = placed.map(({ x, y, w }) => boxAround({ x: x!, y: y! }, w!))
      expect(code!.right - code!.left).toBe(80)
      expect([covers(one!, code!), covers(other!, code!), covers(one!, other!)]).toEqual([
        false,
        false,
        false,
      ])
    },
  )

  it('takes a heading into the row and leaves several notes where they are', () => {
    const placed = icons(1)
    const cap: PlacedText = { cap: true, text: '120' }
    const notes: PlacedText[] = [
      { text: 'a', x: 1 },
      { text: 'b', x: 2 },
    ]
    // The heading counts as a second object: 50 - 5 * 2 = 40, below the limit of 70 * 0.6 = 42.
    // With two notes neither is the only one, so no place is written to them.
    arrange(placed, [cap, ...notes], 'cross_country')
    expect(cap).toMatchObject({ fontSize: 40, x: 137 })
    expect(notes.map((note) => note.x)).toEqual([1, 2])
  })

  it('keeps the text of a road-rally control where its icon put it', () => {
    const text: PlacedText = { text: 'TC 1', smartTag: 'tc', x: 122 }
    // A text with a smartTag is measured for the corner, but its record isn't changed.
    arrange(icons(1), [text], 'road_rally')
    expect(text.x).toBe(122)
  })
})
