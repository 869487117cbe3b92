/*
 * Pins how a section's From control follows from the To control before it, by number and by name.
 */
import { expect, it } from 'vitest'
import { chainSectionTcStart, getEmptySectionHeader, nextTcNumber } from './sections'

// Letters advance only up to Y, so 1Y would give 1Z but 1Z itself gives an empty text.
it.each([
  ['2', '3'],
  [' 9 ', '10'],
  [7, '8'],
  ['1C', '1D'],
  ['4y', '4z'],
  ['1Z', ''],
  ['1A-1B', ''],
  ['1, 2', ''],
  ['', ''],
  [undefined, ''],
  ['start', ''],
])('follows time control %j with %j', (previous, next) => {
  expect(nextTcNumber(previous)).toBe(next)
})

it('chains the From control until the author has touched it', () => {
  const previous = { ...getEmptySectionHeader(true), tcEndNumber: '3', tcEnd: 'Service' }
  const fresh = getEmptySectionHeader(true)
  expect(chainSectionTcStart(previous, fresh, false)).toEqual({ tcStartNumber: '3', tcStart: 'Service' })
  expect(chainSectionTcStart(previous, fresh, true)).toEqual({ tcStartNumber: '4', tcStart: 'Service' })
  // The empty number stays and is not chained to 4, because `??` replaces only null or undefined.
  expect(chainSectionTcStart(previous, { ...fresh, tcStartNumber: '', tcStart: 'Bivouac' }, true)).toEqual({
    tcStartNumber: '',
    tcStart: 'Bivouac',
  })
  expect(chainSectionTcStart(undefined, fresh, true)).toEqual({ tcStartNumber: '', tcStart: '' })
})
