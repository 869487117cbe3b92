/*
 * Checks how the track is cut into pieces for the map and how the pointer finds its points and
 * legs. TrackPlaces follows the route and reports what changed; TrackChunks turns that change and
 * the looks of the points into pieces to remove and to add. The same TrackPlaces then answers
 * which point or leg is near a place. Both keep state between calls, so the tests feed them one
 * route after another, as an editor would.
 */
import { expect, test } from 'vitest'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { Waypoint } from '@/model/types'
import { lineThrough } from './place'
import { TrackChunks } from './trackChunks'
import { eastOf, Look, southOf, TrackPlaces } from './trackPlaces'

/**
 * A hidden track point at 45 degrees north unless told otherwise, so most tests differ in
 * longitude alone.
 */
const point = (lon: number, fields: Partial<Waypoint> = {}): Waypoint => ({
  ...getEmptyWaypoint(),
  lon,
  lat: 45,
  show: false,
  ...fields,
})
const points = (count: number) => Array.from({ length: count }, (_, index) => point(index * 1e-3))

/** What the map shows after all diffs, as [from, to, look] in the order of the track. */
function follower(visible: number) {
  const places = new TrackPlaces()
  const chunks = new TrackChunks(visible)
  const drawn = new Map<number, unknown>()
  return {
    places,
    drawn,
    follow(route: Waypoint[]) {
      const change = places.follow(route)
      // An unchanged route gives no change, and then the chunks are left alone.
      const { removed, added } = change ? chunks.follow(change, places.looks) : { removed: [], added: [] }
      // Removals go first, so a piece whose id is in both lists stays drawn.
      for (const { id } of removed) drawn.delete(id)
      for (const chunk of added) drawn.set(chunk.id, chunk)
      const pieces = chunks.all.map(({ from, to, look }) => [from, to, look])
      return { pieces, sent: added.length }
    },
  }
}

// Only the looks in `visible` count, so red reads as 0 here. The 1100 blue points are too many for
// one piece and are halved at 650.
test('the track is cut where its colour changes, and where it would get too long to send', () => {
  const { follow } = follower(Look.blue)
  const route = points(1200).map((each, index) => ({ ...each, t_baseColor: index < 100 ? 'red' : 'blue' }))
  expect(follow(route).pieces).toEqual([
    [0, 100, 0],
    [100, 650, Look.blue],
    [650, 1200, Look.blue],
  ])
})

test('whatever edits happen, the pieces cover the track once and an edit sends few of them', () => {
  const { follow, places, drawn } = follower(Look.orange)
  let route = points(5000)
  follow(route)
  let seed = 7
  // A fixed seed gives the same edits on every run. The product stays far below 2 ** 53, so the
  // remainder is exact.
  const random = (below: number) => (seed = (seed * 48271) % 2147483647) % below
  for (let round = 0; round < 300; round++) {
    // May equal the length, so that edits at the very end occur too.
    const at = random(route.length + 1)
    const kind = random(5)
    if (kind === 0) route = route.toSpliced(at, 0, point(9 + round))
    else if (kind === 1) route = route.toSpliced(at, random(20))
    else if (kind === 2)
      route = route.toSpliced(at, 1, point(50 + round, { t_orangeActive: round % 2 === 0 }))
    // All records after an early edit are new ones, at the same places.
    else if (kind === 3) route = route.map((each, index) => (index < at ? each : { ...each }))
    else route = [point(-round), ...route]
    const { pieces, sent } = follow(route)
    expect(sent).toBeLessThan(8)
    // Fails if a removed piece stays on the map or an added one is missing.
    expect(drawn.size).toBe(pieces.length)
    const covered = (pieces as [number, number, number][]).flatMap(([from, to, look]) =>
      Array.from({ length: to - from }, (_, index) => `${from + index} ${look}`),
    )
    // Each position must come once and in order, with its own look, so a gap, an overlap or a
    // wrong colour all show up as different text.
    expect(covered.join()).toBe(Array.from(places.looks, (look, i) => `${i} ${look & Look.orange}`).join())
  }
  expect(follow([]).pieces).toEqual([])
})

test('the pointer finds the nearest point and the leg on which it lies', () => {
  const places = new TrackPlaces()
  // The last point lies on the second one, to see which of the two is found.
  places.follow([point(6), point(6.001, { show: true }), point(6.002), point(6.001)])
  // The reach of 1e-6 is a share of the map's width, about 0.00036 degrees of longitude.
  const near = (lon: number, wanted?: Parameters<TrackPlaces['nearestPoint']>[3]) =>
    places.nearestPoint(eastOf(lon), southOf(45), 1e-6, wanted)
  // 6.0005 is 0.0005 degrees from either neighbour, which is out of reach.
  expect([near(6.0001), near(6.001), near(6.002), near(6.0005)]).toEqual([0, 1, 2, -1])
  expect([near(6.002, { entriesOnly: true }), near(6.0011, { entriesOnly: true })]).toEqual([-1, 1])
  // A leg goes by the index of the point at its end.
  expect(places.nearestLeg(eastOf(6.0005), southOf(45.00001), 1e-6)).toBe(1)
  expect(places.nearestLeg(eastOf(6.0005), southOf(45.1), 1e-6)).toBe(-1)
})

test('where a route comes again, the first visit counts', () => {
  const places = new TrackPlaces()
  places.follow([point(6), point(6.001), point(6.00001), point(6.001), point(6)])
  // Points within the blur, about 0.000036 degrees, count as one place, so 6.00001 finds point 0
  // and not point 2.
  const near = (lon: number, from?: number) =>
    places.nearestPoint(eastOf(lon), southOf(45), 1e-6, { blur: 1e-7, from })
  expect([near(6), near(6.00001), near(6.001)]).toEqual([0, 0, 1])
  // Whoever drives it is farther on.
  expect([near(6, 3), near(6.001, 2), near(6.001, 4)]).toEqual([4, 3, 3])
  const leg = (from?: number) => places.nearestLeg(eastOf(6.0007), southOf(45.0001), 1e-6, { from })
  // All four legs pass 6.0007; from point 3 on, the leg that ends there is taken, not the first.
  expect([leg(), leg(3)]).toEqual([1, 3])
})

test('a press beside the line finds its place on the line, next to no point', () => {
  const places = new TrackPlaces()
  places.follow([point(6), point(6.001), point(6.002)])
  const longitude = (lon: number) => {
    // The press lies 0.0004 degrees north of the leg from 6 to 6.001, and must come back down to
    // 45.
    const { x, y } = places.placeOnLeg(1, eastOf(lon), southOf(45.0004))
    expect(y).toBeCloseTo(southOf(45), 12)
    return (x - 0.5) * 360
  }
  expect(longitude(6.0004)).toBeCloseTo(6.0004, 9)
  // Beyond an end, the place stops a hundredth of the leg short of it, so a new point never falls
  // on an old one.
  expect(longitude(6.0015)).toBeCloseTo(6.00099, 9)
  expect(longitude(5.999)).toBeCloseTo(6.00001, 9)
})

test('a track goes on across 180 degrees, for the eye and for the pointer', () => {
  const route = [point(179.998), point(-179.999), point(-179.996)]
  // Each longitude continues from the one before: -179.999 becomes 180.001.
  expect(lineThrough(route).map(([lon]) => lon)).toEqual([179.998, 180.001, 180.004])
  const places = new TrackPlaces()
  places.follow(route)
  // A map that was moved across it counts on as well.
  for (const lon of [-179.999, 180.001]) expect(places.nearestPoint(eastOf(lon), southOf(45), 1e-6)).toBe(1)
  expect(places.nearestLeg(eastOf(179.9995), southOf(45), 1e-6)).toBe(1)
  // Had the leg run back around the earth, it would pass longitude 0.
  expect(places.nearestLeg(eastOf(0), southOf(45), 1e-3)).toBe(-1)
})

test('a box holds the points inside it and on its edge, however it is turned', () => {
  const places = new TrackPlaces()
  places.follow([point(6), point(6.001), point(6.002), point(6.003)])
  const inside = (...corners: [lng: number, lat: number][]) =>
    places.pointsInside(corners.map(([lng, lat]) => ({ lng, lat })))
  // Point 1 lies right on the western edge and counts.
  expect(inside([6.001, 45.1], [6.0025, 45.1], [6.0025, 44.9], [6.001, 44.9])).toEqual([1, 2])
  expect(inside([6.002, 45.001], [6.0035, 45], [6.002, 44.999], [6.0015, 45])).toEqual([2, 3])
  // A box without any area holds nothing, even with a point right on it.
  expect(inside([6.001, 45], [6.001, 45], [6.001, 45], [6.001, 45])).toEqual([])
})

test('only edits that touch track points are reported as such', () => {
  const places = new TrackPlaces()
  const route = [point(6, { show: true }), point(6.001), point(6.002, { show: true })]
  const change = (index: number, fields: Partial<Waypoint>) => {
    // The array stays the same and only the record in it is new, so the change has to be found
    // record by record.
    route[index] = { ...route[index]!, ...fields }
    return places.follow(route)?.hasHidden
  }
  expect(places.follow(route)?.hasHidden).toBe(true)
  // Moving an entry touches no track point; moving a hidden point does, and so does hiding an
  // entry.
  expect([change(0, { lon: 5 }), change(1, { lon: 5.5 }), change(2, { show: false })]).toEqual([
    false,
    true,
    true,
  ])
})
