/*
 * Checks that roadbooks imported from two foreign formats survive the native one: each fixture is
 * read, serialized, read back and compared with the first result.
 */
import { readFileSync } from 'node:fs'
import { expect, it, vi } from 'vitest'
import { xmlParser } from '../../../test/fixtures/rivernotes'
import { catalogue } from '@/model/icons/catalogue'
import { deserialize as readNative } from '@/serializers/json/deserialize'
import { serialize } from '@/serializers/json/serialize'
import { deserializeWithSummary as readTulipApp } from '@/serializers/tulipApp/deserialize'
import { deserializeWithSummary } from './deserialize'

vi.spyOn(console, 'warn').mockReturnValue()

it.each([
  ['ridge.tvrx', (text: string) => deserializeWithSummary(text, xmlParser).route],
  ['desert.tlp', (text: string) => readTulipApp(text).route],
])('a roadbook made of %s is the same when it was saved and opened', (name, read) => {
  const route = read(readFileSync(`test/fixtures/foreign/${name}`, 'utf8'))
  const saved = readNative(serialize(route), catalogue)
  expect(saved.skipped).toBe(0)
  // Comparing JSON text treats a field that is undefined like one that is absent, since saving
  // cannot keep the difference; the order of keys still counts.
  const drawings = ({ waypoints }: typeof route) =>
    waypoints.map(({ tulip, notes, waypointIcon }) => JSON.stringify({ tulip, notes, waypointIcon }))
  expect(drawings(saved.route)).toEqual(drawings(route))
  expect(saved.route.iconAssets).toEqual(route.iconAssets)
})
