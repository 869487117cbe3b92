/*
 * Holds the ids made here against those that `uuid` gives.
 */
import { v5 } from 'uuid'
import { expect, it } from 'vitest'
import { nameBasedIds } from './nameBasedId'

const NAMESPACE = '2d4d6ab6-1474-42a0-9480-ae24bcf95e34'

it('gives the ids that everybody else gives', () => {
  const idOf = nameBasedIds(NAMESPACE)
  const lengths = Array.from({ length: 130 }, (_, length) => 'x'.repeat(length))
  // The last name is short again, so bytes left over from the 10,000 before it would show.
  for (const name of [...lengths, 'Été 2026 – 砂漠 🏁', 'é'.repeat(5000), 'a'])
    expect(idOf(name)).toBe(v5(name, NAMESPACE))
})
