import { platform } from '@/api/platformAPI'
import { buildDemTileUrl } from '@/configs/terrainServer'
import { sleep } from '@/utils/data/sleep'
import type { DemTileImage, TilePixel } from '@/utils/elevation/terrainTile'
import { DiskCache } from '@/utils/files/diskCache'
import { plainAddress, requestBytes, RequestFailure } from '@/utils/network/request'
import { decodePng } from './decodePng'

/** A decoded tile takes a megabyte. */
const MAX_DECODED = 64
/** Milliseconds before the second and the third try. */
const PAUSES = [50, 100]
const SILENCE_MS = 10_000

const stored = new DiskCache<DemTileImage>({
  place: () => ({
    files: platform.fileSystem,
    folder: `${platform.app.getPathSync('userData')}/elevation-dem-tiles`,
  }),
  prefix: '',
  ending: '@2x.png',
  fileName: (key) => key,
  decode: decodePng,
})
const decoded = new Map<string, DemTileImage>()
/** Tiles that the server does not have, as on the open sea. */
const absent = new Set<string>()

/** The ground of a tile, from memory, disk or network; null where it cannot be had. */
export async function loadTile({ z, x, y }: Pick<TilePixel, 'x' | 'y' | 'z'>): Promise<DemTileImage | null> {
  const key = `${z}/${x}/${y}`
  const known = decoded.get(key)
  if (known) return known
  const address = buildDemTileUrl(z, x, y)
  if (!address || absent.has(key)) return null
  try {
    const tile = await stored.load(key, () => askPatiently(address))
    decoded.set(key, tile)
    if (decoded.size > MAX_DECODED) decoded.delete(decoded.keys().next().value!)
    return tile
  } catch (error) {
    if (statusOf(error) === 404) absent.add(key)
    // An address may hold a key of its own anywhere.
    const reason = error instanceof RequestFailure ? (error.status ?? 'no answer') : error
    console.warn('[dem] tile load failed', key, reason)
    return null
  }
}

const statusOf = (error: unknown) => (error instanceof RequestFailure ? error.status : undefined)

/** Asks up to three times, unless the server has refused or says nothing at all. */
async function askPatiently(address: string): Promise<Uint8Array> {
  const start = performance.now()
  for (const pause of PAUSES) {
    try {
      return await askOnce(address)
    } catch (error) {
      const status = statusOf(error) ?? 500
      if (status >= 400 && status < 500 && status !== 429) throw error
      const now = performance.now()
      if (now - start > SILENCE_MS && answeredAt < start) silentUntil = now + SILENCE_MS
    }
    await sleep(pause)
  }
  return askOnce(address)
}

/** When a tile came last, and until when a silent server is left alone: a long route asks for hundreds. */
let answeredAt = 0
let silentUntil = 0

async function askOnce(address: string): Promise<Uint8Array> {
  if (performance.now() < silentUntil) throw new RequestFailure(plainAddress(address), 'no answer')
  const tile = await requestBytes(address)
  answeredAt = performance.now()
  return tile
}
