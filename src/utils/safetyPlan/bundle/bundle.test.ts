/*
 * Tests the sealing, the colour stretches and the archive through their public functions. Sealed
 * bytes are opened with Node's own crypto and fixed offsets, so a change of the layout or of the
 * key derivation shows up here even if the sealing code agrees with itself. The archive test uses
 * a fixture route with one broken position, one picture of an unsupported kind and one unreadable
 * icon, to show that each is left out without failing the whole.
 */
import { createDecipheriv, pbkdf2Sync } from 'node:crypto'
import { expect, test } from 'vitest'
import { makeSafetyRoute } from '@/../test/fixtures/safetyRoute'
import type { Waypoint } from '@/model/types'
import type { SafetyPlanDocument, SafetyPlanPage } from '../document/types'
import { buildSafetyPlanBundle } from './buildSafetyPlanBundle'
import { encryptBundle } from './encryptBundle'
import { trackStyleOf } from './trackStyle'

/** As another program opens it, from the description of the format alone. */
function open(sealed: Uint8Array, password: string): Buffer {
  // Bytes 0 to 4 are the mark, 5 to 20 the salt, 21 to 32 the vector; the ciphertext starts at 33
  // and the last 16 bytes are the tag.
  const key = pbkdf2Sync(password, sealed.subarray(5, 21), 200_000, 32, 'sha256')
  const decipher = createDecipheriv('aes-256-gcm', key, sealed.subarray(21, 33))
  // Web Crypto appends the tag to the ciphertext, while Node wants it apart and before `final`,
  // which throws when it doesn't match.
  decipher.setAuthTag(sealed.subarray(-16))
  return Buffer.concat([decipher.update(sealed.subarray(33, -16)), decipher.final()])
}

test('a sealed plan opens with its password alone, and only unchanged', async () => {
  const archive = new TextEncoder().encode('the whole plan')
  const sealed = await encryptBundle(archive, 'rally-abcdefgh')
  // 5 for the mark, 16 for the salt, 12 for the vector and 16 for the tag make 49.
  expect(sealed).toHaveLength(archive.length + 49)
  expect(Buffer.from(sealed.subarray(0, 5)).toString('latin1')).toBe('VLSP\x01')
  expect(open(sealed, 'rally-abcdefgh').toString()).toBe('the whole plan')
  expect(() => open(sealed, 'rally-abcdefgx')).toThrow()
  // One byte each of the salt, the vector, the ciphertext and the tag.
  for (const at of [5, 21, 33, sealed.length - 1]) {
    const changed = sealed.slice()
    changed[at]! ^= 1
    expect(() => open(changed, 'rally-abcdefgh')).toThrow()
  }
  // Salt and vector are drawn anew on each call, so equal input gives different bytes.
  expect(await encryptBundle(archive, 'rally-abcdefgh')).not.toEqual(sealed)
  await expect(encryptBundle(archive, '')).rejects.toThrow('An event password is required')
})

test('colours of the track end where the next one begins', () => {
  const flags = (text: string) =>
    Array.from(text, (flag) => ({ t_baseColor: flag === 'R' ? 'red' : 'blue' }) as Waypoint)
  // The first run starts at 0 and closes at 3, the first point that isn't red. The second starts
  // on the last point, so it begins and ends at 4.
  expect(trackStyleOf(flags('RRR.R'))?.stage).toEqual([
    [0, 3],
    [4, 4],
  ])
  expect(trackStyleOf(flags('...'))).toBeUndefined()
})

test('the archive holds the plan, its pictures and the icons in use', async () => {
  const route = makeSafetyRoute({ points: 50, waypoints: 12 })
  const indices = route.waypoints.flatMap(({ show }, index) => (show ? index : []))
  // This point drops out of the track, which leaves 49 of 50.
  route.waypoints[1]!.lat = NaN
  const page = (entry: number, ordinal: number, mapImage: string | null) =>
    ({ index: indices[entry], ordinal, mapImage, context: {} }) as SafetyPlanPage
  const plan = {
    title: 'Stage',
    posts: [page(0, 1, 'data:image/JPEG;base64,AAEC'), page(2, 2, 'data:image/gif;base64,AAEC')],
  } as SafetyPlanDocument
  const pdf = { bytes: Uint8Array.of(1), postPages: [1, 3] }
  const iconSvg = (src: string) =>
    src.includes('steward') ? Promise.reject(new Error('unreadable')) : Promise.resolve('<svg/>')

  const entries = await buildSafetyPlanBundle(route, plan, { pdf, iconSvg, includeTrack: true })
  const names = entries.map(({ name }) => name)
  expect(names.slice(0, 4)).toEqual([
    'plan.json',
    'posts/1.jpg',
    'icons/marshal-position.svg',
    'icons/post-chief.svg',
  ])
  expect(names.at(-1)).toBe('plan.pdf')
  expect(names).not.toContain('icons/steward.svg')
  const { days, icons } = JSON.parse(entries[0]!.data as string)
  const [day] = days
  expect(day.track).toHaveLength(49)
  expect(day.posts.map(({ mapImage }: { mapImage: unknown }) => mapImage)).toEqual(['posts/1.jpg', null])
  // Page numbers go by place in the list, so the post without a picture keeps its own.
  expect(day.posts.map(({ pdfPage }: { pdfPage: unknown }) => pdfPage)).toEqual([1, 3])
  // The third post has the items of the seven entries that it takes in.
  expect(day.posts[1].itemIds).toHaveLength(8 * 6)
  expect(icons['post-chief']).toEqual({ name: 'Post Chief', src: 'icons/post-chief.svg' })

  const bare = await buildSafetyPlanBundle(route, plan, { pdf, iconSvg, includeTrack: false })
  expect(JSON.parse(bare[0]!.data as string).days[0]).toMatchObject({ track: [], routeIncluded: false })
})
