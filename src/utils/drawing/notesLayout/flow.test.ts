/*
 * Checks the spacing arithmetic on plain numbers, then a whole placement of two notes last seen
 * side by side.
 */
import { expect, test } from 'vitest'
import { inTurn, placeNotes } from './flow'

test.each([
  ['stay at their own places', [20, 60], [10, 10], [20, 60]],
  ['make way for each other alike', [50, 50], [10, 10], [44, 56]],
  ['stay within the limits', [95, 98], [10, 10], [83, 95]],
  [
    'keep clear of each other where only the last ones are too far down',
    [20, 95, 95],
    [40, 28, 28],
    [20, 56, 86],
  ],
  ['close their gaps where they are too long', [20, 50, 80], [40, 30, 30], [20, 55, 85]],
])('lengths in turn %s', (_, own, lengths, middles) => {
  // Within 0 to 100 and a gap of 2, two middles at 50 first become 50 and 62, then both shift back
  // by 6.
  expect(inTurn(own, lengths, [0, 100], 2)).toEqual(middles)
})

test('a short and a long note that have no room beside each other stand below each other', () => {
  const home = { x: 50, y: 50, width: 100, fontSize: 18, lineHeight: 0.8 }
  const area = { left: 0, top: 0, right: 100, bottom: 60 }
  const notes = [
    { eId: 'short', content: 'Left', home, seen: { ...area, right: 20 } },
    { eId: 'long', content: 'Keep left of the wall '.repeat(8), home, seen: { ...area, left: 20 } },
  ]
  // Side by side, both widths shrink by one share, which always breaks the single word "Left";
  // with `least` at 0, separate lines are tried next.
  const places = placeNotes(notes, area, [])
  expect(places?.get('short')!.y).toBeLessThan(places!.get('long')!.y)
})
