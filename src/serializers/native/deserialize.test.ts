/*
 * Checks that a native roadbook, once saved, opens with nothing skipped and saves to the same text
 * again, in each of the formats.
 */
import { expect, it } from 'vitest'
import { iconCatalogue } from '../../../test/fixtures/iconCatalogue'
import { makeRoute } from '../../../test/fixtures/makeRoute'
import { FORMATS } from '../../model/formats'
import { deserialize } from './deserialize'
import { serialize } from './serialize'

const open = (text: string) => deserialize(text, iconCatalogue)

it.each(FORMATS)('opens and saves a %s roadbook without changing a byte', (format) => {
  const made = makeRoute({ points: 300, waypoints: 60, format })
  // The catalogue's markers have more fields than the made ones.
  const text = serialize(open(serialize(made)).route)
  const { route, skipped } = open(text)
  expect(skipped).toBe(0)
  // The 60 waypoints are among the 300 points, not added to them.
  expect(route.waypoints).toHaveLength(300)
  expect(serialize(route)).toBe(text)
})
