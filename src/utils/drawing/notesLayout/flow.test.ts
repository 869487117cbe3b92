import { expect, test } from 'vitest'
import { inTurn } from './flow'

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
  expect(inTurn(own, lengths, [0, 100], 2)).toEqual(middles)
})
