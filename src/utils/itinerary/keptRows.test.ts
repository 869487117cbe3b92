/*
 * Checks that recalculated rows keep their keys, and their records where nothing but the id
 * differs.
 */
import { expect, test } from 'vitest'
import { desertDay } from '../../../test/fixtures/itinerary'
import { keepRows } from './keptRows'

test('a new calculation replaces only the rows that say something else', () => {
  const before = keepRows([], desertDay)
  const again = desertDay.map((row, index) => ({
    ...row,
    id: `new ${index}`,
    ...(index === 1 && { firstBikeDue: '09:00' }),
  }))
  const after = keepRows(before, again)
  expect(after.map(({ key }) => key)).toEqual(before.map(({ key }) => key))
  // Compared by identity, so an equal but rebuilt record would be listed too.
  expect(after.flatMap((kept, index) => (kept === before[index] ? [] : [index]))).toEqual([1])
})
