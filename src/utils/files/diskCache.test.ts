/*
 * Runs the cache on real files in a fresh temporary folder for each test. Caches made within one
 * test share that folder but no memory, so a second one stands for a restart or for other rules on
 * the same files.
 */
import { existsSync, mkdtempSync, readdirSync, rmSync, utimesSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { cacheFiles } from '@/main-handlers/files/cacheFiles'
import { DiskCache, type CacheRules } from './diskCache'

const DAY_MS = 86_400_000
const bytes = (text: string) => new TextEncoder().encode(text)
let folder: string

beforeEach(() => {
  // The inner folder isn't made here: the first write has to create it, and one test puts a file
  // in its place.
  folder = join(mkdtempSync(join(tmpdir(), 'velmora-cache-')), 'tiles')
})
afterEach(() => rmSync(join(folder, '..'), { recursive: true }))

const makeCache = (rules: Partial<CacheRules<{ at: number }>> = {}) =>
  new DiskCache<{ at: number }>({
    place: () => ({ files: cacheFiles, folder }),
    prefix: 'tile_',
    ending: '.json',
    decode: (data) => JSON.parse(new TextDecoder().decode(data)),
    ...rules,
  })

it('fetches once for all who ask, and not again after a restart', async () => {
  const fetch = vi.fn(async () => bytes('{"at":1}'))
  const cache = makeCache()
  const answers = await Promise.all([cache.load('16/5/7', fetch), cache.load('16/5/7', fetch)])
  expect(answers).toEqual([{ at: 1 }, { at: 1 }])
  expect(readdirSync(folder)).toEqual(['tile_16_5_7.json'])
  expect(await makeCache().load('16/5/7', fetch)).toEqual({ at: 1 })
  expect(fetch).toHaveBeenCalledOnce()
})

it('never stores what cannot be decoded, and fetches a damaged file again', async () => {
  const cache = makeCache()
  // Decoding comes before storing, so its error reaches the caller with nothing written.
  await expect(cache.load('a', async () => bytes('<html>'))).rejects.toThrow()
  expect(existsSync(cache.pathOf('a'))).toBe(false)

  await cache.load('a', async () => bytes('{"at":1}'))
  writeFileSync(cache.pathOf('a'), '{"at')
  expect(await cache.load('a', async () => bytes('{"at":2}'))).toEqual({ at: 2 })
})

it('counts the age from the file or from the entry, as the cache says', async () => {
  const byFile = makeCache({ maxAgeMs: 30 * DAY_MS })
  await byFile.load('a', async () => bytes('{"at":1}'))
  const age = (days: number) =>
    utimesSync(byFile.pathOf('a'), new Date(), new Date(Date.now() - days * DAY_MS))
  age(29.9)
  expect(await byFile.read('a')).toEqual({ at: 1 })
  age(30.1)
  const byEntry = makeCache({ timeOf: ({ at }) => ({ fetchedAt: at, maxAgeMs: 7 * DAY_MS }) })
  await byEntry.load('b', async () => bytes(`{"at":${Date.now() - 6 * DAY_MS}}`))
  // A fetched entry is stored without a look at its age, so this one of 8 days stays until the
  // sweep applies the limit of 7.
  await byEntry.load('c', async () => bytes(`{"at":${Date.now() - 8 * DAY_MS}}`))
  await byEntry.sweep()
  expect(await byEntry.read('b')).toBeDefined()
  expect(existsSync(byEntry.pathOf('c'))).toBe(false)
  expect(await byFile.read('a')).toBeUndefined()
})

it('deletes the oldest beyond its caps, and nothing of others', async () => {
  const timeOf = ({ at }: { at: number }) => ({ fetchedAt: at })
  const cache = makeCache({ maxBytes: 30, timeOf })
  for (const [index, name] of ['a', 'b', 'c'].entries()) {
    // The two spaces make each entry 10 bytes: three fill the cap of 30 exactly, and a fourth
    // forces out the oldest.
    await cache.load(name, async () => bytes(`{"at":${index}}  `))
    // Eviction after a write goes by the file's time, not by `timeOf`; January to March 2020 make
    // "a" the oldest.
    utimesSync(cache.pathOf(name), new Date(), new Date(2020, index))
  }
  writeFileSync(join(folder, 'mine.txt'), 'x'.repeat(100))
  await cache.load('d', async () => bytes('{"at":3}  '))
  expect(readdirSync(folder)).toEqual(['mine.txt', 'tile_b.json', 'tile_c.json', 'tile_d.json'])

  // A sweep goes by `timeOf` instead, and 3 is the newest.
  await makeCache({ maxFiles: 1, timeOf }).sweep()
  expect(readdirSync(folder)).toEqual(['mine.txt', 'tile_d.json'])
  await cache.clear()
  expect(readdirSync(folder)).toEqual(['mine.txt'])
})

it('answers also where nothing can be written', async () => {
  // Neither folder nor entry can be made now, so storing fails; that is only logged, and the
  // decoded value is still returned.
  writeFileSync(folder, 'a file where the folder should be')
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  expect(await makeCache().load('a', async () => bytes('{"at":1}'))).toEqual({ at: 1 })
  expect(warn).toHaveBeenCalledOnce()
})
