import { platform } from '@/api/platformAPI'
import { settings } from '@/configs/settings'
import { reasonOf } from '@/utils/data/reasonOf'
import { sleep } from '@/utils/data/sleep'
import { fieldsOf, recordsOf, type Fields } from '@/utils/data/unknownFields'
import { DiskCache } from '@/utils/files/diskCache'
import { requestJson } from '@/utils/network/request'
import { coordinateNumber } from '@/utils/route/coordinates/coordinateNumber'
import { ROADS_METERS, roadSources } from '@/utils/autoTulip/roadSources'
import { TAGS, type OSMRoad } from '@/utils/autoTulip/roads/osmRoad'
import type { Position } from '@/utils/route/track/greatCircle'

const SERVER_LIMIT_S = 10
const MAX_ATTEMPTS = 3
const RETRY_DELAY_MS = 500
/** The public server asks its users to be gentle. */
const MIN_REQUEST_INTERVAL_MS = 500
const CACHE_EXPIRY_MS = 15 * 60 * 1000

interface StoredRoads {
  roads: OSMRoad[]
  timestamp: number
}

/** Takes a way's known fields; undefined without a place. */
function readRoad(way: Fields): OSMRoad | undefined {
  const geometry = recordsOf(way.geometry).flatMap(({ lat, lon }) =>
    typeof lat === 'number' && typeof lon === 'number' ? [{ lat, lon }] : [],
  )
  if (!geometry.length) return undefined
  const given = fieldsOf(way.tags)
  const tags: OSMRoad['tags'] = {}
  for (const name of TAGS) {
    const value = given[name]
    if (typeof value === 'string' && value) tags[name] = value
  }
  return { id: Number(way.id), tags, geometry }
}

const readRoads = (list: unknown): OSMRoad[] =>
  recordsOf(list)
    .map(readRoad)
    .filter((road) => road !== undefined)

/** The ways of an answer. Throws for one that the server gave up: it lacks roads. */
export function parseOverpassResponse(answer: unknown): OSMRoad[] {
  const { elements, remark } = fieldsOf(answer)
  if (!Array.isArray(elements)) throw new Error('Overpass API answered no road data')
  if (remark) throw new Error(`Overpass API gave up: ${String(remark).slice(0, 200)}`)
  return readRoads(recordsOf(elements).filter(({ type }) => type === 'way'))
}

const disk = new DiskCache<StoredRoads>({
  place: () => ({
    files: platform.fileSystem,
    folder: `${platform.app.getPathSync('userData')}/overpass-cache`,
  }),
  prefix: 'overpass_',
  ending: '.json',
  decode(bytes) {
    const stored = JSON.parse(new TextDecoder().decode(bytes)) as Partial<StoredRoads> | null
    if (!Array.isArray(stored?.roads) || typeof stored.timestamp !== 'number') throw new Error('No road data')
    return { roads: readRoads(stored.roads), timestamp: stored.timestamp }
  },
  timeOf: ({ timestamp }) => ({ fetchedAt: timestamp }),
  maxAgeMs: 30 * 24 * 60 * 60 * 1000,
  maxBytes: 32 * 2 ** 20,
})

/** What was asked for lately, so that a route drafted again reads no files. */
const remembered = new Map<string, StoredRoads>()

let nextTurn = 0

/** Each request books its turn, so that several which ask at once are still spaced. */
async function waitForTurn(): Promise<void> {
  const turn = Math.max(Date.now(), nextTurn)
  nextTurn = turn + MIN_REQUEST_INTERVAL_MS
  await sleep(turn - Date.now())
}

export function buildOverpassQuery({ lat, lon }: Position, radiusMeters: number): string {
  const around = [radiusMeters, lat, lon].map(coordinateNumber).join(',')
  return `[out:json][timeout:${SERVER_LIMIT_S}];\nway["highway"](around:${around});\nout body geom;`
}

/** A server named without a path answers at its usual place. */
function interpreterAddress(): string {
  const server = settings.VL_OVERPASS_SERVER.replace(/\/$/, '')
  return /^\w+:\/\/[^/]+$/.test(server) ? `${server}/api/interpreter` : server
}

async function fetchRoads(junction: Position, radiusMeters: number): Promise<Uint8Array> {
  const body = `data=${encodeURIComponent(buildOverpassQuery(junction, radiusMeters))}`
  for (let attempt = 1; ; attempt++) {
    await waitForTurn()
    try {
      const answer = await requestJson(interpreterAddress(), {
        method: 'POST',
        headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
        body,
        timeLimitMs: SERVER_LIMIT_S * 1000,
      })
      const stored: StoredRoads = {
        roads: parseOverpassResponse(answer),
        timestamp: Date.now(),
      }
      return new TextEncoder().encode(JSON.stringify(stored))
    } catch (error) {
      if (attempt === MAX_ATTEMPTS) {
        console.warn(`Overpass query failed after ${attempt} attempts:`, reasonOf(error))
        throw error
      }
      await sleep(RETRY_DELAY_MS * attempt)
    }
  }
}

/** The OpenStreetMap ways around a position. Fails where they can't be had: that is not "no roads". */
export async function queryRoadsWithGeometry(
  junction: Position,
  radiusMeters = ROADS_METERS,
): Promise<OSMRoad[]> {
  if (!roadSources.overpass()) return []
  // Positions a metre apart share their roads.
  const [lat, lon] = [junction.lat, junction.lon].map((value) =>
    coordinateNumber(Math.round(value * 1e5) / 1e5),
  )
  const key = `${lat},${lon},${radiusMeters}`
  const known = remembered.get(key)
  if (known && Date.now() - known.timestamp < CACHE_EXPIRY_MS) return known.roads
  const { roads } = await disk.load(key, () => fetchRoads(junction, radiusMeters))
  remembered.set(key, { roads, timestamp: Date.now() })
  return roads
}
