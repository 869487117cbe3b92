/*
 * Lays out small maps in metres around one waypoint, turns them into positions, and passes roads
 * and route through the same steps as real data. Both cases check that a road the route may itself
 * have followed does not come back as a further arm.
 */
import { expect, it } from 'vitest'
import type { Point } from '@/model/elements'
import { angularDiff } from '../bearings'
import { positionOf } from '../roads/northUp'
import { junctionArms } from './junctionArms'
import { mappedRoads } from './mappedRoads'
import { routeAround } from './routeAround'

const center = { lat: 45.1, lon: 7.1 }

it.each([0, 0.1, 0.2, 0.5, 0.7])(
  'takes a path beside a winding road for the same road (%d m more at each bend)',
  (more) => {
    // The first point stays on the waypoint, so both tracks begin at one node; with `aside` 3 the
    // later x values become 4.1, 3.3, 4.7 and 3.9.
    const track = (aside: number) => ({
      id: aside,
      tags: { highway: 'track' },
      geometry: [0, 1.1, 0.3, 1.7, 0.9].map((x, bend) =>
        positionOf({ x: x + (bend && aside), y: -bend * (11 + more) }, center),
      ),
    })
    const route = routeAround([center, positionOf({ x: 0, y: -60 }, center)], 0)
    expect(junctionArms(mappedRoads([track(0), track(3)], [], center, false), route).arms).toHaveLength(1)
  },
)

it('leaves out a road that was driven to a turn which the recording cuts', () => {
  const street = (id: number, ...line: [number, number][]) => ({
    id,
    tags: { highway: 'residential' },
    geometry: line.map(([x, y]) => positionOf({ x, y }, center)),
  })
  // Streets 1, 2 and 3 meet at (-14, 8); street 4 links 3 at (36, -1) back to 2 at (13, -18).
  const roads = [
    street(1, [-188, -19], [-101, 1], [-58, 11], [-14, 8]),
    street(2, [-14, 8], [1, -1], [13, -18], [15, -41], [10, -58], [-33, -120]),
    street(3, [-14, 8], [5, 4], [36, -1], [120, -15]),
    street(4, [36, -1], [22, -8], [13, -18]),
  ]
  const track: Point[] = [
    { x: -128, y: -3 },
    { x: -57, y: 10 },
    { x: -5, y: 2 },
    { x: 0, y: 0 },
    { x: 17, y: 0 },
    { x: 14, y: -14 },
    { x: 14, y: -43 },
    { x: -13, y: -85 },
  ]
  // Index 3 is the track's point (0, 0), the waypoint itself.
  const route = routeAround(
    track.map((place) => positionOf(place, center)),
    3,
  )
  const { arms, roadOut } = junctionArms(mappedRoads(roads, [], center, false), route)
  const eastwards = arms.filter(({ bearing }) => angularDiff(bearing, 80) < 15)
  // An eastward arm may remain only as the route's own way out.
  expect(eastwards.filter((arm) => arm !== roadOut)).toEqual([])
})
