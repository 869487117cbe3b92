import { describe, expect, it } from 'vitest'
import type { Format } from '../../../model/types'
import { arrange, type PlacedIcon, type PlacedText } from './arrange'
import { estimateWrappedLines, pickNoteTextFontSize } from './noteTextSize'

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

  it('cuts a word that is longer than a line', () => {
    expect(estimateWrappedLines('x'.repeat(40), 24, 180)).toBe(3)
    expect(estimateWrappedLines('a\n\nb', 24, 180)).toBe(3)
  })
})

describe('arranging the notes', () => {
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
    arrange(own, [], 'cross_country')
    expect(own).toMatchObject([
      { w: 70, h: 70 },
      { w: 70, h: 35 },
    ])
  })

  it('hangs a long note under its icons at the size that fits', () => {
    const placed = icons(2)
    const note: PlacedText = { text: 'Turn with the fence across stones toward the three palm trees' }
    arrange(placed, [note], 'cross_country', false, true)
    expect(placed.map((icon) => icon.x)).toEqual([62, 137])
    expect(note).toMatchObject({ fontSize: 18, width: 180, x: 99.5, lineHeight: 0.8 })
    expect(note.y).toBeGreaterThan(77 + 18 * 0.9)
  })

  it('takes a heading into the row and leaves several notes where they are', () => {
    const placed = icons(1)
    const cap: PlacedText = { cap: true, text: '120' }
    const notes: PlacedText[] = [
      { text: 'a', x: 1 },
      { text: 'b', x: 2 },
    ]
    arrange(placed, [cap, ...notes], 'cross_country')
    expect(cap).toMatchObject({ fontSize: 40, x: 137 })
    expect(notes.map((note) => note.x)).toEqual([1, 2])
  })

  it('keeps the text of a road-rally control where its icon put it', () => {
    const text: PlacedText = { text: 'TC 1', smartTag: 'tc', x: 122 }
    arrange(icons(1), [text], 'road_rally')
    expect(text.x).toBe(122)
  })
})
