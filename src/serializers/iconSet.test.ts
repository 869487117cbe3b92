/*
 * Sends five icons and a null through JSON text into `readIconSet`, then checks their numbers,
 * their identities and the count of what was left out.
 */
import { expect, it } from 'vitest'
import { readIconSet } from './iconSet'

it('takes over the numbers of icons, whether they are numbers or texts, and gives every icon a new identity', () => {
  const numbers = [941524921, '941524921', '', null, {}]
  const set = { icons: [...numbers.map((index_number) => ({ id: 'old', legacy_id: 7, index_number })), null] }
  const { icons, skipped } = readIconSet(JSON.stringify(set))
  expect(icons.map(({ legacy_id }) => legacy_id)).toEqual([
    941524921,
    941524921,
    undefined,
    undefined,
    undefined,
  ])
  // Five distinct ids show that the shared 'old' was replaced.
  expect(new Set(icons.map(({ id }) => id)).size).toBe(5)
  expect(skipped).toBe(1)
})
