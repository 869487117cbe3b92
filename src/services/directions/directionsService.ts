import { platform } from '@/api/platformAPI'
import { settings } from '@/configs/settings'
import { DiskCache } from '@/utils/files/diskCache'
import { requestJson } from '@/utils/network/request'
import { coordinateNumber } from '@/utils/route/coordinates/coordinateNumber'
import { buildCacheKey, hasBearing, keyToFilename } from './cacheKey'
import { readRoute, type DirectionsRoute } from '@/utils/directions/directionsRoute'

const DAY_MS = 24 * 60 * 60 * 1000
const DIRECTIONS_TTL_MS = 90 * DAY_MS
/** Roads get mapped: where there were none is asked again sooner. */
const DIRECTIONS_NEGATIVE_TTL_MS = 7 * DAY_MS
const DIRECTIONS_CACHE_CAP = 5000

interface DirectionsCacheEntry {
  /** Null where the service has found no road. */
  route: DirectionsRoute | null
  fetchedAt: number
}

function readEntry(text: string): DirectionsCacheEntry {
  const { route, fetchedAt } = (JSON.parse(text) ?? {}) as Partial<Record<string, unknown>>
  const known = route === null ? null : readRoute(route)
  if (known === undefined || typeof fetchedAt !== 'number') throw new Error('These are no directions')
  return { route: known, fetchedAt }
}

const disk = new DiskCache<DirectionsCacheEntry>({
  place: () => ({
    files: platform.fileSystem,
    folder: `${platform.app.getPathSync('userData')}/directions-cache`,
  }),
  prefix: 'dir_',
  ending: '.json',
  fileName: keyToFilename,
  decode: (bytes) => readEntry(new TextDecoder().decode(bytes)),
  timeOf: ({ route, fetchedAt }) => ({
    fetchedAt,
    maxAgeMs: route ? DIRECTIONS_TTL_MS : DIRECTIONS_NEGATIVE_TTL_MS,
  }),
  maxFiles: DIRECTIONS_CACHE_CAP,
})

/** The answers of this page. */
const routeCache = new Map<string, DirectionsRoute | null>()

/** From where to where, and in which direction the way should start. */
export interface Leg {
  from: { lng: number; lat: number }
  to: { lng: number; lat: number }
  bearing?: number | null
}

export const keyOfLeg = ({ from, to, bearing }: Leg): string =>
  buildCacheKey(from.lng, from.lat, to.lng, to.lat, bearing)

/** Whether this installation has a directions service. */
export const hasDirections = (): boolean => settings.VL_MAPBOX_SERVER !== ''

function addressOf(profile: 'driving' | 'walking', { from, to, bearing }: Leg, options: string[]): string {
  const server = settings.VL_MAPBOX_SERVER.replace(/\/$/, '')
  const query = [
    // The way starts anywhere, and ends on a road within 50 m.
    'radiuses=;50',
    ...options,
    'geometries=geojson',
    `access_token=${encodeURIComponent(settings.VL_MAPBOX_ACCESS_TOKEN)}`,
    ...(hasBearing(bearing) ? [`bearings=${bearing},45;`] : []),
  ]
  const places = [from, to]
    .map(({ lng, lat }) => `${coordinateNumber(lng)},${coordinateNumber(lat)}`)
    .join(';')
  return `${server}/directions/v5/mapbox/${profile}/${places}?${query.join('&')}`
}

export const buildDrivingUrl = (leg: Leg, language: string): string =>
  addressOf('driving', leg, [
    'overview=full',
    'annotations=maxspeed',
    'steps=true',
    `language=${encodeURIComponent(language)}`,
  ])

export const buildWalkingUrl = (leg: Leg): string => addressOf('walking', leg, ['steps=true'])

/** The first route of an answer as it came; null for none. Throws for what is no answer, like a login page. */
async function askForRoute(address: string): Promise<unknown> {
  const answer = (await requestJson(address)) as { routes?: unknown } | null
  if (!Array.isArray(answer?.routes)) throw new Error('The directions service gave an unusable answer')
  const [route] = answer.routes as unknown[]
  if (route !== undefined && !readRoute(route))
    throw new Error('The directions service gave an unusable route')
  return route ?? null
}

/** Footpaths serve where no road leads. */
const fetchRoute = async (leg: Leg, language: string): Promise<unknown> =>
  (await askForRoute(buildDrivingUrl(leg, language))) ?? askForRoute(buildWalkingUrl(leg))

/** Whoever draws does not wait until a busy disk has taken the answer. */
function load(key: string, leg: Leg, language: string): Promise<DirectionsRoute | null> {
  return new Promise((resolve, reject) => {
    const fetch = async () => {
      const route = await fetchRoute(leg, language)
      resolve(readRoute(route) ?? null)
      return new TextEncoder().encode(JSON.stringify({ route, fetchedAt: Date.now() }))
    }
    disk.load(key, fetch).then(({ route }) => resolve(route), reject)
  })
}

/** The way along roads, or null where there is none. Fails when the service can't tell; that is kept nowhere. */
export async function getDirections(leg: Leg, language = 'en'): Promise<DirectionsRoute | null> {
  const key = keyOfLeg(leg)
  const known = routeCache.get(key)
  if (known !== undefined) return known
  const route = await load(key, leg, language)
  routeCache.set(key, route)
  return route
}

/** Deletes what is too old, and the oldest of too many. */
export const pruneDiskCache = (): Promise<void> => disk.sweep()

export async function clearCache(): Promise<void> {
  routeCache.clear()
  await disk.clear()
}
