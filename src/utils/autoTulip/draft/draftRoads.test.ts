import { expect, it } from 'vitest'
import type { Point } from '@/model/elements'
import { crossings, routeOf, waysOf } from '../../../../test/fixtures/crossings'
import { angularDiff, bearingOf } from '../bearings'
import { readJunction } from '../junction/junction'
import { routeAround } from '../junction/routeAround'
import { draftRoads } from './draftRoads'

const position = { lat: 45.1, lon: 7.1 }

it.each(Object.entries(crossings))('drafts %s', async (_, crossing) => {
  const { sideRoads, ahead, detected } = crossing
  const { points, waypoint } = routeOf(crossing, position)
  const ways = waysOf(crossing, position)
  const junction = await readJunction(
    { ways, tileRoads: [] },
    position,
    routeAround(points, waypoint),
    false,
    async () => ways,
  )
  const draft = draftRoads(junction, detected, false)
  const inTulip = ({ x, y }: Point, from: Point = { x: 0, y: 0 }) =>
    bearingOf({ x: x - from.x, y: y - from.y }) - draft.heading
  const near = (direction: number) => ({
    asymmetricMatch: (found: unknown) => angularDiff(found as number, direction) < 4,
  })
  const drawn = draft.sideRoads.map(({ start, end, typeId }) => [inTulip(end, start), typeId])
  expect(drawn).toHaveLength(sideRoads.length)
  expect(drawn).toEqual(
    expect.arrayContaining(sideRoads.map(([direction, typeId]) => [near(direction), typeId])),
  )
  expect(inTulip(draft.trackOut!.end)).toEqual(near(ahead))
})
