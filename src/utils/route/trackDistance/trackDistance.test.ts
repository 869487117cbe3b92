/*
 * Checks distances along a track against values worked out by other means: vectors from the
 * earth's centre, plain searches, and lengths laid out along a meridian, where one division turns
 * metres into degrees. Later tests follow the results into printed texts and distance markers.
 * Tests share `north`, so the one that reorders points works on a copy.
 */
import { describe, expect, it } from 'vitest'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { LatLng, Waypoint } from '@/model/types'
import { makeRoute } from '../../../../test/fixtures/makeRoute'
import { generateDistanceMarkers } from './distanceMarkers'
import { formatDistance, formatOffset, getFormattedDistances } from './formatDistances'
import { haversineDistance } from './haversineDistance'
import { calculateTrackDistances, calculateWaypointDistances } from './trackDistances'

/** Metres of a degree along a meridian. */
const DEGREE = (Math.PI * 6371e3) / 180

function track(...points: [lat: number, lng: number, show?: boolean][]): Waypoint[] {
  return points.map(([lat, lon, show = false]) => ({ ...getEmptyWaypoint(), lat, lon, show }))
}

/** By the angle between two directions from the earth's centre. */
function metresBetween(a: LatLng, b: LatLng): number {
  const [x, y] = [a, b].map(({ lat, lng }) => {
    const [north, east] = [(lat * Math.PI) / 180, (lng * Math.PI) / 180]
    return [Math.cos(north) * Math.cos(east), Math.cos(north) * Math.sin(east), Math.sin(north)] as const
  })
  // The length of the cross product is the sine of the angle, the dot product its cosine. `atan2`
  // of both stays accurate for points a metre apart and for opposite ones, where an arc cosine
  // alone would lose digits.
  const cross = [x![1] * y![2] - x![2] * y![1], x![2] * y![0] - x![0] * y![2], x![0] * y![1] - x![1] * y![0]]
  const dot = x![0] * y![0] + x![1] * y![1] + x![2] * y![2]
  return 6371e3 * Math.atan2(Math.hypot(...cross), dot)
}

/** 2 km north in three points, shown at both ends. */
const north = track([45, 6, true], [45 + 1000 / DEGREE, 6], [45 + 2000 / DEGREE, 6, true])

// The pairs lie about 1.4 m apart, on two hemispheres, across 180 degrees, and at opposite ends of
// the earth, where the distance is half its girth, some 20,015 km.
it.each<[LatLng, LatLng]>([
  [
    { lat: 45, lng: 6 },
    { lat: 45.00001, lng: 6.00001 },
  ],
  [
    { lat: -33.9, lng: 151.2 },
    { lat: 51.5, lng: -0.1 },
  ],
  [
    { lat: 10, lng: 179.9 },
    { lat: 10, lng: -179.9 },
  ],
  [
    { lat: 2.5, lng: 3 },
    { lat: -2.5, lng: -177 },
  ],
])('measures great circles from %o to %o', (from, to) => {
  expect(haversineDistance(from, to)).toBeCloseTo(metresBetween(from, to), 4)
})

// The track spans several boxes of 100 segments, so a box left out wrongly would show as a wrong
// distance.
it('agrees with a plain search along a winding track', () => {
  const { waypoints } = makeRoute({ points: 400, waypoints: 20 })
  for (let i = 0; i < 399; i += 7) {
    const [from, to] = [waypoints[i]!, waypoints[i + 1]!]
    const middle = { lat: (from.lat + to.lat) / 2, lng: (from.lon + to.lon) / 2 }
    let along = metresBetween({ lat: from.lat, lng: from.lon }, middle)
    let sinceEntry = from.show ? along : Infinity
    // Walks back to the start, adding up legs. As `along` only grows, the minimum keeps the value
    // of the shown point met first, the nearest entry behind.
    for (let j = i; j > 0; j--) {
      const [a, b] = [waypoints[j - 1]!, waypoints[j]!]
      along += metresBetween({ lat: a.lat, lng: a.lon }, { lat: b.lat, lng: b.lon })
      if (a.show) sinceEntry = Math.min(sinceEntry, along)
    }
    const measured = calculateTrackDistances(middle, waypoints)
    expect(measured.distanceFromStartMeters).toBeCloseTo(along, 3)
    expect(measured.distanceFromPrevMeters).toBeCloseTo(sinceEntry, 3)
    expect(measured.perpendicularOffsetMeters).toBeLessThan(0.01)
  }
})

it('measures to the nearest place of a leg, far from the equator too', () => {
  const leg = [
    { ...getEmptyWaypoint(), lat: 60, lon: 10 },
    { ...getEmptyWaypoint(), lat: 60.01, lon: 10.02 },
  ]
  const point = { lat: 60.006, lng: 10.008 }
  const places = Array.from({ length: 1001 }, (_, i) => ({ lat: 60 + i / 1e5, lng: 10 + i / 5e4 }))
  const nearest = Math.min(...places.map((place) => metresBetween(point, place)))
  // At 60 degrees a degree east is half as long as one north, which puts the nearest place at t =
  // 0.5. Unscaled degrees would give 0.44, some 94 m away along the leg.
  expect(calculateTrackDistances(point, leg).perpendicularOffsetMeters).toBeCloseTo(nearest, 1)
})

it('measures across 180 degrees as anywhere else', () => {
  const { waypoints } = makeRoute({ points: 60, waypoints: 6 })
  const middle = waypoints[30]!.lon
  const shiftTo = (meridian: number) =>
    waypoints.map((waypoint) => {
      const lon = waypoint.lon - middle + meridian
      return { ...waypoint, lon: lon > 180 ? lon - 360 : lon }
    })
  const here = shiftTo(0)
  const there = shiftTo(180)
  // Without points on both sides of 180 degrees the comparison would prove nothing.
  expect(new Set(there.map(({ lon }) => Math.sign(lon)))).toEqual(new Set([1, -1]))
  for (let i = 0; i < 60; i++) {
    const [near, far] = [here, there].map((track) => {
      const { lat, lon } = track[i]!
      return calculateTrackDistances({ lat: lat + 0.0003, lng: lon }, track)
    })
    expect(far!.distanceFromStartMeters).toBeCloseTo(near!.distanceFromStartMeters, 3)
    expect(far!.perpendicularOffsetMeters).toBeCloseTo(near!.perpendicularOffsetMeters, 3)
    expect(far!.offsetDirection).toBe(near!.offsetDirection)
    expect(Math.abs(far!.projectionPoint!.lng)).toBeCloseTo(180, 0)
  }
  const [near, far] = [here, there].map((track) => generateDistanceMarkers(track, 'metric'))
  expect(far!.map(({ lat }) => lat)).toEqual(near!.map(({ lat }) => expect.closeTo(lat, 6)))
  for (const { lng } of far!) expect(Math.abs(lng)).toBeCloseTo(180, 0)
})

describe('a point', () => {
  // At 45 degrees north, a degree of longitude is shorter than one of latitude by the cosine of 45
  // degrees.
  const east = (metres: number) => 6 + metres / DEGREE / Math.cos(Math.PI / 4)

  // The first two points lie kilometres away but in line with the track, so they have no side. 4.9
  // m and 5.1 m stand on either side of the limit for an offset. Beyond the track, the 2000 m
  // still count from the first entry, not from the one at the finish.
  it.each([
    ['before the track', { lat: 44.9, lng: 6 }, 0, 0, null],
    ['beyond it', { lat: 45.9, lng: 6 }, 2000, 2000, null],
    ['almost on it', { lat: 45 + 500 / DEGREE, lng: east(4.9) }, 500, 500, null],
    ['to its right', { lat: 45 + 500 / DEGREE, lng: east(5.1) }, 500, 500, 'RIGHT'],
    ['to its left', { lat: 45 + 1500 / DEGREE, lng: east(-40) }, 1500, 1500, 'LEFT'],
  ])('%s', (_, point, fromStart, fromPrevious, side) => {
    const measured = calculateTrackDistances(point, north)
    expect(measured.distanceFromStartMeters).toBeCloseTo(fromStart, 3)
    expect(measured.distanceFromPrevMeters).toBeCloseTo(fromPrevious, 3)
    expect(measured.distanceToFinishMeters).toBeCloseTo(2000 - fromStart, 3)
    expect(measured.offsetDirection).toBe(side)
  })

  it('on an entry is measured from the entry before it', () => {
    const waypoints = track([45, 6, true], [45.01, 6, true], [45.02, 6, true])
    const fromPrevious = (index: number) =>
      calculateWaypointDistances(index, waypoints).distanceFromPrevMeters
    expect([0, 1, 2].map(fromPrevious)).toEqual([
      0,
      expect.closeTo(DEGREE / 100),
      expect.closeTo(DEGREE / 100),
    ])
    // The place where two legs meet belongs to the leg that ends there, so the index is that of
    // its start.
    expect(calculateWaypointDistances(1, waypoints).nearestWaypointIndex).toBe(0)
    // A leg is about 1112 m: 0.009 of it is 10.0 m past the entry and still counts from the one
    // before; 0.011 is 12.2 m and counts from the entry just passed.
    const justPast = (share: number) =>
      calculateTrackDistances({ lat: 45.01 + share / 100, lng: 6 }, waypoints).distanceFromPrevMeters
    expect(justPast(0.009)).toBeCloseTo((DEGREE / 100) * 1.009)
    expect(justPast(0.011)).toBeCloseTo((DEGREE / 100) * 0.011)
  })

  it('is measured anew once the track is another one', () => {
    const waypoints = [...north]
    const point = { lat: 45 + 500 / DEGREE, lng: 6 }
    expect(calculateTrackDistances(point, waypoints).distanceFromStartMeters).toBeCloseTo(500)
    // The array and its length stay the same: only a comparison record by record notices the new
    // order.
    waypoints.reverse()
    expect(calculateTrackDistances(point, waypoints).distanceFromStartMeters).toBeCloseTo(1500)
    // This has to be a new record, since the cache compares identities and would miss a latitude
    // changed in place. The start moves from 2000 m to 3000 m north; the point stays at 500.
    waypoints[0] = { ...waypoints[0]!, lat: waypoints[0]!.lat + 1000 / DEGREE }
    expect(calculateTrackDistances(point, waypoints).distanceFromStartMeters).toBeCloseTo(2500)
  })

  it('has no distances without a track', () => {
    expect(calculateTrackDistances({ lat: 1, lng: 1 }, []).projectionPoint).toBeNull()
    expect(calculateWaypointDistances(-1, north).totalTrackLengthMeters).toBe(0)
    // One point makes no segment, so the search keeps that point itself, one degree away.
    const single = calculateTrackDistances({ lat: 46, lng: 6 }, track([45, 6, true]))
    expect(single).toMatchObject({
      distanceFromStartMeters: 0,
      distanceFromPrevMeters: 0,
      offsetDirection: null,
    })
    expect(single.perpendicularOffsetMeters).toBeCloseTo(DEGREE)
  })
})

it('shows distances in the units of the roadbook', () => {
  expect(formatDistance(12_450, 'metric')).toBe('12.45 km')
  expect(formatDistance(1609.344, 'statute')).toBe('1.00 mi')
  expect([formatOffset(14.5, 'LEFT'), formatOffset(4.9, 'LEFT')]).toEqual(['15m LEFT', null])
  expect(getFormattedDistances(calculateTrackDistances({ lat: 0, lng: 0 }, []), 'metric')).toEqual({
    fromStart: '0.00 km',
    fromPrev: '0.00 km',
    toFinish: '0.00 km',
    offset: null,
  })
})

// A marker's target must lie short of the end, so 2000 m carry one and 999.9 m none. The doubled
// first point makes a leg of no length, which has to be passed before a share of a leg is worked
// out.
it.each([
  [999.9, 'metric', []],
  [2000, 'metric', [1000]],
  [5000, 'statute', [1609.344, 3218.688, 4828.032]],
] as const)('puts markers on %d metres of track (%s)', (length, units, distances) => {
  // A hair shorter than asked, so that rounding puts no marker on the very end.
  const markers = generateDistanceMarkers(track([45, 6], [45, 6], [45 + (length - 1e-6) / DEGREE, 6]), units)
  expect(markers.map(({ distanceMeters }) => distanceMeters)).toEqual(distances.map((d) => expect.closeTo(d)))
  expect(markers.map(({ label }) => label)).toEqual(distances.map((_, index) => String(index + 1)))
  for (const { lat, distanceMeters } of markers) expect((lat - 45) * DEGREE).toBeCloseTo(distanceMeters, 3)
})
