/*
 * Checks the way from a leg to its route, and from a route to waypoints. A stub in place of
 * `fetch` takes its answers from the queue `answers`, and `files` holds what the client has
 * written to disk. Tests push the answers they need in the order of the requests, then look at the
 * results, the addresses asked and the stored files. Most use the same leg, so the client's caches
 * have to be emptied after each test, or a route kept from one would answer the next without a
 * request.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { settings } from '@/configs/settings'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { Waypoint } from '@/model/types'
import { sitDown } from '../../../test/fixtures/disk'
import { buildCacheKey, keyToFilename } from './cacheKey'
import { extractMaxSpeed, readRoute, type DirectionsRoute } from '@/utils/directions/directionsRoute'
import { clearCache, getDirections, pruneDiskCache } from './directionsService'
import { bearing, metresBetween } from '@/utils/gps/geometry'
import { pointsOfWay, trackPointsOfWay } from '@/utils/directions/wayPoints'

const DAY_MS = 86_400_000
const answers: unknown[] = []
/**
 * A number becomes an empty response with that status, a string goes out as it stands, and
 * anything else as JSON.
 */
const asked = vi.fn(async (_: string) => {
  const answer = answers.shift()
  return typeof answer === 'number'
    ? new Response('', { status: answer })
    : new Response(typeof answer === 'string' ? answer : JSON.stringify(answer))
})
vi.stubGlobal('fetch', asked)
const { files } = sitDown()
/** The names and contents of the stored answers. */
const stored = () => [...files].map(([path, text]) => [path.split('/').at(-1), JSON.parse(text)])

beforeEach(() =>
  Object.assign(settings, { VL_MAPBOX_SERVER: 'https://roads.test/', VL_MAPBOX_ACCESS_TOKEN: 'k' }),
)
afterEach(async () => {
  await clearCache()
  vi.useRealTimers()
  asked.mockClear()
  answers.length = 0
  Object.assign(settings, { VL_MAPBOX_SERVER: '', VL_MAPBOX_ACCESS_TOKEN: '' })
})

const leg = { from: { lng: 6.5, lat: 45.25 }, to: { lng: 6.75, lat: 45.125 }, bearing: 90 }
const way = {
  legs: [{ steps: [], annotation: { maxspeed: [{ speed: 50 }, { unknown: true }, { speed: 80 }] } }],
}

// The second row leaves out the hash at the end, which is why the file name is compared with
// `toContain`.
it.each([
  [90, '6.50000,45.25000-6.75000,45.12500-90', '6_50000_45_25000_6_75000_45_12500_90_17hvyx6'],
  [-1, '6.50000,45.25000-6.75000,45.12500-none', '6_50000_45_25000_6_75000_45_12500_none_'],
])('names a leg that starts towards %d', (bearing, key, file) => {
  expect(buildCacheKey(6.5, 45.25, 6.75, 45.125, bearing)).toBe(key)
  expect(keyToFilename(key)).toContain(file)
})

it('asks for roads, once for all who want the same leg, and keeps the whole answer on disk', async () => {
  answers.push({ routes: [{ ...way, distance: 1234 }] })
  // Both calls start before a route is known, so the page's own Map can't help the second one:
  // they have to meet in the disk cache.
  const found = await Promise.all([getDirections(leg, 'fr'), getDirections(leg, 'fr')])
  expect(found.map(extractMaxSpeed)).toEqual([80, 80])
  await getDirections(leg)
  expect(asked).toHaveBeenCalledOnce()
  // Radii and bearings are lists with one item per place, parted by a semicolon. The start has an
  // empty radius and the end an empty bearing.
  expect(asked.mock.calls[0]![0]).toBe(
    'https://roads.test/directions/v5/mapbox/driving/6.5,45.25;6.75,45.125?radiuses=;50&overview=full' +
      '&annotations=maxspeed&steps=true&language=fr&geometries=geojson&access_token=k&bearings=90,45;',
  )
  expect(stored()).toEqual([
    [
      'dir_6_50000_45_25000_6_75000_45_12500_90_17hvyx6.json',
      { route: { ...way, distance: 1234 }, fetchedAt: expect.any(Number) },
    ],
  ])
})

it('reads limits that the signs give in miles', () => {
  const maxspeed = [
    { speed: 30, unit: 'mph' },
    { speed: 45, unit: 'km/h' },
  ]
  const route = readRoute({ legs: [{ steps: [], annotation: { maxspeed } }] })
  // 30 mph are 48.3 km/h and so beat the 45. Without regard to units the answer would be 45.
  expect(Math.round(extractMaxSpeed(route))).toBe(48)
})

// The last column counts requests. Only an empty list of routes leads on to the question for
// footpaths; any other bad answer ends the search at the first request.
it.each([
  ['a server that fails', [500], 1],
  ['a login page', ['<html>', { routes: [] }], 1],
  ['a service without paths', [{ routes: [] }, 503], 2],
  ['something else than a route', [{ routes: [{ legs: 'none' }] }], 1],
])('takes %s for no answer, and keeps nothing of it', async (_, given, requests) => {
  answers.push(...given)
  await expect(getDirections(leg)).rejects.toThrow()
  expect(asked).toHaveBeenCalledTimes(requests)
  // Replaces leftovers, such as the empty list that the login page never got to, by one good
  // route. A failure kept as "no road" would now give null.
  answers.splice(0, Infinity, { routes: [way] })
  expect(await getDirections(leg)).toBeTruthy()
})

it('takes a footpath where no road leads, and remembers for a week that there is neither', async () => {
  // Only the date stands still; timers stay real for whatever the disk work needs.
  vi.useFakeTimers({ toFake: ['Date'] })
  answers.push({ routes: [] }, { routes: [] })
  expect(await getDirections(leg)).toBeNull()
  expect(asked.mock.calls[1]![0]).toContain('/mapbox/walking/')
  await pruneDiskCache()
  expect(stored()).toHaveLength(1)
  // One millisecond beyond the seven days for "no road". A route that was found would stay for 90
  // days.
  vi.setSystemTime(Date.now() + 7 * DAY_MS + 1)
  await pruneDiskCache()
  expect(stored()).toEqual([])
})

/** Metres east of the start, on the equator. */
const east = (metres: number): [number, number] => [metres / 111_195, 0]
const step = (instruction: string, type: string, ...metres: number[]) => ({
  geometry: { coordinates: metres.map(east) },
  maneuver: { instruction, type },
})
/**
 * Each step begins where the one before it ended, so 100, 200 and 300 occur twice or more.
 */
const drive: DirectionsRoute = {
  legs: [
    {
      steps: [
        step('Drive east', 'depart', 0, 10, 100),
        step('Turn left', 'turn', 100, 110, 130, 190, 200),
        step('Turn right', 'turn', 200, 300),
        step('You have arrived', 'arrive', 300, 300),
      ],
    },
  ],
}
const point = (metres: number, show: boolean): Waypoint => {
  const [lon, lat] = east(metres)
  return { ...getEmptyWaypoint(), lon, lat, show }
}
const metresOf = (points: Waypoint[]) => points.map(({ lon }) => Math.round(lon * 111_195))

it('makes an entry of every turn and leaves the road behind it clear', () => {
  const points = pointsOfWay(drive, true)
  // The start is left out, and shared places come once. 110 goes because it lies just 10 m behind
  // the turn at 100, while 190, 10 m before the next turn, stays.
  expect(metresOf(points)).toEqual([10, 100, 130, 190, 200, 300])
  const entries = points.filter(({ show }) => show)
  expect(metresOf(entries)).toEqual([100, 200])
  expect(entries[0]!.notes.elements).toEqual([
    { type: 'Text', eId: expect.any(String), text: 'Turn left', x: 92, y: 55, width: 150 },
  ])
  expect(pointsOfWay(drive, false)[1]!.notes.elements).toEqual([])
})

it('looks at the exit of a roundabout, and keeps the length of its ring', () => {
  // Driven on the right, from the south: the ring begins at its foot and is left in the west.
  const ring = Array.from({ length: 10 }, (_, i) => {
    // Steps of 30 degrees on a circle of 15 m around (0, 15): the first point is (0, 0), the
    // fourth lies in the east, and the tenth, at 270 degrees, is (-15, 15).
    const angle = (i * 30 * Math.PI) / 180
    return [15 * Math.sin(angle), 15 - 15 * Math.cos(angle)] as const
  })
  const places = (...metres: (readonly [number, number])[]) => ({
    coordinates: metres.map(([x, y]): [number, number] => [x / 111_195, y / 111_195]),
  })
  const points = pointsOfWay(
    {
      legs: [
        {
          steps: [
            { geometry: places([0, -100], [0, 0]), maneuver: { type: 'depart' } },
            {
              geometry: places(...ring, [-40, 15], [-100, 15]),
              maneuver: { type: 'roundabout', instruction: 'Take the 3rd exit' },
            },
          ],
        },
      ],
    },
    false,
  )
  const entry = points.findIndex(({ show }) => show)
  // From the foot of the ring, (-40, 15) on the exit road bears about 291 degrees; the next point
  // of the ring would bear 75. A precision of -1 allows 5 degrees either way.
  expect(bearing(points[entry]!, points[entry + 1]!)).toBeCloseTo(293, -1)
  const length = points
    .slice(entry + 1)
    .reduce((sum, to, i) => sum + metresBetween(points[entry + i]!, to), 0)
  // Nine chords of 7.8 m make 70 m, and the road from (-15, 15) to (-100, 15) adds 85. A straight
  // line to the end would give only 101.
  expect(length).toBeCloseTo(155, -1)
})

it('puts only track points into the middle of a route, none near an entry', () => {
  const points = trackPointsOfWay(drive, [point(120, true), point(290, false)])
  // The shown point at 120 clears 100, 110 and 130 around it. The hidden one at 290 clears
  // nothing, so 300 stays.
  expect(metresOf(points)).toEqual([10, 190, 200, 300])
  expect(points.some(({ show }) => show)).toBe(false)
})
