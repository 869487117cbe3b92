/*
 * Runs whole crossings from the fixtures through reading the junction and drafting its roads, then
 * compares directions and road types with what each crossing expects. The same crossings are tried
 * with map ways, with vector tiles alone or beside the ways, and with a route disturbed like a
 * recorded one. Directions are relative to the arrival, so the way a crossing is turned does not
 * matter.
 */
import { expect, it } from 'vitest'
import type { Point } from '@/model/elements'
import type { Position } from '@/utils/route/track/greatCircle'
import { crossings, routeOf, tileRoadsOf, waysOf, type Crossing } from '../../../../test/fixtures/crossings'
import { randomNumbers } from '../../../../test/fixtures/makeRoute'
import { angularDiff, bearingOf } from '../bearings'
import { readJunction, type MapData } from '../junction/junction'
import { pointsAlong } from '../junction/paths'
import { routeAround } from '../junction/routeAround'
import { distanceToLine, northUpMeters, positionOf } from '../roads/northUp'
import { draftRoads } from './draftRoads'

const center = { lat: 45.1, lon: 7.1 }

/** Side roads and way out as the tulip shows them, in degrees clockwise from the direction of arrival. */
async function tulipOf(
  crossing: Crossing,
  points: Position[],
  waypoint: number,
  map: MapData = { ways: waysOf(crossing, center), tileRoads: [] },
) {
  const junction = await readJunction(
    map,
    points[waypoint]!,
    routeAround(points, waypoint),
    false,
    async () => map,
  )
  const { heading, sideRoads, trackOut } = draftRoads(junction, crossing.detected, false)
  // The result may be negative or above 360; the comparison by `angularDiff` evens that out.
  const direction = ({ x, y }: Point, from: Point = { x: 0, y: 0 }) =>
    bearingOf({ x: x - from.x, y: y - from.y }) - heading
  // Whatever begins farther on begins on the way out.
  const track = [{ x: 0, y: 0 }, ...(trackOut ? [...trackOut.handles, trackOut.end] : [])]
  // A staggered side road has to touch the drawn way out, or it would hang loose beside it.
  for (const { start } of sideRoads) if (start) expect(distanceToLine(track, start)).toBeLessThan(3)
  return {
    sideRoads: sideRoads.map(({ start, end, typeId }) => [direction(end, start), typeId]),
    ahead: trackOut && direction(trackOut.end),
  }
}

function expectTulip(
  tulip: Awaited<ReturnType<typeof tulipOf>>,
  { sideRoads, ahead }: Crossing,
  off: number,
) {
  // Vitest calls `asymmetricMatch` in place of its own comparison. Going by angle lets 359 and 1
  // count as 2 degrees apart.
  const near = (direction: number) => ({
    asymmetricMatch: (found: unknown) => angularDiff(found as number, direction) < off,
  })
  // `arrayContaining` ignores order but also lets extra roads pass, so the number is checked
  // separately.
  expect(tulip.sideRoads).toHaveLength(sideRoads.length)
  const wanted = sideRoads.map(([direction, typeId]) => [near(direction), typeId])
  expect(tulip.sideRoads).toEqual(expect.arrayContaining(wanted))
  expect(tulip.ahead).toEqual(ahead === undefined ? undefined : near(ahead))
}

it.each(Object.entries(crossings))('drafts %s', async (_, crossing) => {
  const { points, waypoint } = routeOf(crossing, center)
  expectTulip(await tulipOf(crossing, points, waypoint), crossing, 4)
})

it.each(Object.entries(crossings))(
  'drafts %s from vector tiles, alone and beside other data',
  async (_, crossing) => {
    const { points, waypoint } = routeOf(crossing, center)
    const tileRoads = tileRoadsOf(crossing, center)
    // With no ways, the tiles have to suffice; with both, a road known twice must still be drawn
    // once.
    for (const ways of [[], waysOf(crossing, center)])
      expectTulip(await tulipOf(crossing, points, waypoint, { ways, tileRoads }), crossing, 4)
  },
)

it.each(Object.entries(crossings))('drafts %s where the route was recorded', async (_, crossing) => {
  // The fixed seed repeats the same disturbances in every run of the test, so a failure can be
  // reproduced.
  const random = randomNumbers(7)
  const about = (meters: number) => (random() - 0.5) * 2 * meters
  for (let run = 0; run < 10; run++) {
    // A receiver is off by some metres, and every point by a little more.
    const drift = { x: about(3), y: about(3) }
    const { points, waypoint } = routeOf(crossing, center)
    const path = points.map((point) => northUpMeters(point, center))
    // The part before the waypoint is reversed so that both are measured outwards from it.
    // `slice(1)` drops the first point of each, and one disturbed point replaces them below.
    const [before, after] = [path.slice(0, waypoint + 1).reverse(), path.slice(waypoint)].map((part) =>
      pointsAlong(part, 6, 300).slice(1),
    ) as [Point[], Point[]]
    // Reversing again restores the order of travel. The drift is shared by all points of a run,
    // while `about(1)` differs for each.
    const recorded = [...before.reverse(), { x: about(2), y: about(2) }, ...after].map(({ x, y }) =>
      positionOf({ x: x + drift.x + about(1), y: y + drift.y + about(1) }, center),
    )
    // The points before the waypoint number `before.length`, which is therefore its index. The
    // disturbed route gets 15 degrees of tolerance instead of 4.
    expectTulip(await tulipOf(crossing, recorded, before.length), crossing, 15)
  }
})
