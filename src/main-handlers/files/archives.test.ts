/*
 * Tests how KMZ archives are packed and how the KML in them is found. archiveFile writes what
 * createArchive packs to a temporary file, which kmzToKml then reads back. Other tests compare
 * archives in memory, or put broken or altered bytes on the disk to see them refused.
 */
import { unzipSync } from 'fflate'
import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import type { KmzEntry } from '@/api/platformAPI'
import { createArchive, kmzToKml } from './archives'

const folder = mkdtempSync(join(tmpdir(), 'kmz-'))

function archiveFile(entries: KmzEntry[]): string {
  const path = join(folder, 'a.kmz')
  writeFileSync(path, createArchive(entries))
  return path
}

test('entries keep their order, names that look like numbers too', () => {
  const names: string[] = []
  const archive = createArchive([
    { name: 'images/b.png', data: new Uint8Array([0, 7, 8, 0]).subarray(1, 3) },
    { name: '2', data: 'zwei' },
    { name: '1', data: 'é' },
    { name: 'none', data: 5 } as unknown as KmzEntry,
    { data: 'nameless' } as KmzEntry,
  ])
  // The filter notes the names in the archive's order, which the result can't show: an object
  // lists keys such as "1" and "2" first and ascending. push returns the new length, so every
  // entry passes.
  const contents = unzipSync(archive, { filter: ({ name }) => names.push(name) > 0 })
  // The entry with a number as data and the one without a name are left out.
  expect(names).toEqual(['images/b.png', '2', '1'])
  expect(contents['images/b.png']).toStrictEqual(new Uint8Array([7, 8]))
  expect(new TextDecoder().decode(contents['1'])).toBe('é')
})

test('the same entries are the same archive another day', () => {
  // ZIP entries carry a time, which must not come from the clock: a day later the bytes have to be
  // equal.
  vi.useFakeTimers()
  const entries = [{ name: 'doc.kml', data: '<kml/>' }]
  const archive = createArchive(entries)
  vi.advanceTimersByTime(86_400_000)
  expect(createArchive(entries)).toEqual(archive)
  vi.useRealTimers()
})

// A doc.kml at the top wins over an earlier a.kml, whatever its case; one within a folder has no
// such rank, and then the first KML is taken.
test.each([
  ['the top document in capitals', ['a.kml', 'x/doc.kml', 'DOC.KML'], 'DOC.KML'],
  ['else the first one', ['pic.png', 'x/doc.kml', 'a.kml'], 'x/doc.kml'],
])('the KML of a KMZ is %s', async (_, names, chosen) => {
  // Each entry contains its own name, so the text that comes back tells which one was chosen.
  const path = archiveFile(names.map((name) => ({ name, data: name })))
  expect(await kmzToKml(path)).toBe(chosen)
})

test('the KML of a KMZ is read in its own encoding', async () => {
  // In latin1 é is the single byte E9, which is no valid UTF-8 here, so it survives only if the
  // XML declaration is heeded.
  const data = Buffer.from('<?xml version="1.0" encoding="ISO-8859-1"?><kml>é</kml>', 'latin1')
  expect(await kmzToKml(archiveFile([{ name: 'doc.kml', data }]))).toContain('<kml>é</kml>')
})

// The rejection is the text itself and no Error, hence toBe.
test('an archive without a usable KML fails with a plain text', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => undefined)
  const broken = join(folder, 'broken.kmz')
  writeFileSync(broken, 'no archive')
  for (const path of [
    archiveFile([]),
    archiveFile([{ name: 'doc.kml', data: '' }]),
    broken,
    join(folder, 'none'),
  ])
    await expect(kmzToKml(path)).rejects.toBe('Unsupported KMZ file. No KML found.')
})

test('an archive that claims more than any map needs is not unpacked', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => undefined)
  const archive = createArchive([{ name: 'doc.kml', data: 'x'.repeat(1000) }])
  // These four characters open an entry of ZIP's central directory, and 24 bytes further on stands
  // the unpacked size. The entry then claims 2 GiB instead of 1000 bytes. Both views begin at the
  // start of the buffer, so the offset fits both.
  const directory = Buffer.from(archive.buffer).indexOf('PK\u0001\u0002')
  new DataView(archive.buffer).setUint32(directory + 24, 2 ** 31, true)
  const path = join(folder, 'bomb.kmz')
  writeFileSync(path, archive)
  await expect(kmzToKml(path)).rejects.toBe('Unsupported KMZ file. No KML found.')
})
