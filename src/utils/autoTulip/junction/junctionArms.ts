import type { Point } from '@/model/elements'
import { angularDiff, bearingOf } from '../bearings'
import { courseOf, makeArm, ownArm, type JunctionArm } from './junctionArm'
import { ISLAND_METERS, MEDIAN_METERS, nodesOfJunction } from './junctionNodes'
import type { MappedRoad } from './mappedRoads'
import { nodesNear } from './nodesNear'
import { meanGap, pathLength, pointsAlong } from './paths'
import type { Node } from './roadNetwork'
import { REACH_METERS, type RouteAround } from './routeAround'
import { COMPARED_METERS, leadsAlong, pathOf, sharedPieces, toJunction, type Drive } from './drives'
import { routeDrives } from './routeDrives'
import { withoutRepeats } from './withoutRepeats'

/** A shorter end is a waypoint that lies beside the road's end. */
const MIN_ARM_METERS = 5
/** A road that turns aside by more passes the waypoint, and does not lead away from it. */
const LEADS_AWAY_DEG = 35
/** Ways that part sooner have only a corner in common. */
const FOLLOWED_METERS = 45
/** A route this close to a road may well follow it. */
const BESIDE_METERS = 10
/** A smaller difference in how well two roads fit the route may be the receiver's error. */
const UNSURE_METERS = 1.5

/** Whether a way follows a road from its beginning, and does not only cut a corner on it. */
function follows(drive: Drive, road: Drive): boolean {
  const at = drive.indexOf(road[0]!)
  const shared = at < 0 ? [] : road.slice(0, sharedPieces(road, drive.slice(at)))
  return (
    shared.length > 0 && pathLength(pathOf(shared)) >= Math.min(FOLLOWED_METERS, pathLength(pathOf(road)))
  )
}

/** The roads of one map that leave the junction. */
function armsOf(roads: readonly MappedRoad[], route: RouteAround) {
  const drives = routeDrives(nodesNear(roads), route)
  if (!drives) return []
  const { origin, into, out, likely } = drives
  const nodes = nodesOfJunction(origin, out)
  const isInDoubt = (road: Drive) => likely.some((drive) => follows(drive, road))
  const arms: JunctionArm[] = []
  const ends = new Set<Node>()
  for (const [node, start] of nodes)
    for (const exit of node.exits) {
      const link = toJunction(exit, nodes)
      const { to } = link.at(-1)!
      const length = pathLength(pathOf(link))
      const [isIn, isOut] = [into.includes(exit), out.includes(exit)]
      const isWithin = nodes.has(to) && length <= MEDIAN_METERS
      const isShort = length <= ISLAND_METERS
      const isRepeated = isShort && ends.has(to)
      if (isShort) ends.add(to)
      if (isWithin || (isRepeated && !isIn && !isOut)) continue
      if (isIn) arms.push({ ...ownArm(exit, into, route.before), start, isIn, isOut })
      else if (isOut) arms.push({ ...ownArm(exit, out, route.after), start, isOut })
      else {
        const road = courseOf(exit)
        if (!isInDoubt(road)) arms.push({ ...makeArm(road), start })
      }
    }
  const isRoad = ({ isIn, isOut, path }: JunctionArm) => isIn || isOut || pathLength(path) >= MIN_ARM_METERS
  return [{ arms: arms.filter(isRoad), place: origin.place }]
}

/** The directions in which a road leads away from the waypoint: pictures may show one there. */
function bearingsFromWaypoint({ line }: MappedRoad): number[] {
  const places = pointsAlong(line, 3, Infinity)
  return places.slice(1).flatMap((place, i) => {
    const before = places[i]!
    const distance = Math.hypot(place.x, place.y)
    if (distance < MIN_ARM_METERS || distance > REACH_METERS) return []
    const bearing = bearingOf(place)
    const turn = angularDiff(bearing, bearingOf({ x: place.x - before.x, y: place.y - before.y }))
    return Math.min(turn, 180 - turn) <= LEADS_AWAY_DEG ? [bearing] : []
  })
}

/**
 * A road that the route fits about as well as the one taken for its own, as where a slip road leaves slowly:
 * nobody may bar it.
 */
function mayBeOwn({ path }: JunctionArm, own: JunctionArm | undefined, route: readonly Point[]): boolean {
  // A route of one far point cuts all bends.
  if (route.length < 3 || !leadsAlong(route, path)) return false
  const gapTo = (road: readonly Point[]) => meanGap(road, route, COMPARED_METERS)
  return gapTo(path) < (own ? gapTo(own.path) + UNSURE_METERS : BESIDE_METERS)
}

/** What the map knows of the junction at a waypoint. */
export interface JunctionRoads {
  /** Where it lies, in metres from the waypoint. */
  place: Point
  /** All roads that leave it, those of the route among them. */
  arms: JunctionArm[]
  roadIn?: JunctionArm
  roadOut?: JunctionArm
  /** Where any road of the map leads away from the waypoint, be it a link within the junction or on another level. */
  mappedBearings: number[]
}

/** The roads of the map that leave the junction at the waypoint. */
export function junctionArms(roads: readonly MappedRoad[], route: RouteAround): JunctionRoads {
  const found = (['osm', 'digital'] as const).flatMap((source) =>
    armsOf(
      roads.filter((road) => road.source === source),
      route,
    ),
  )
  const arms = withoutRepeats(found.flatMap((one) => one.arms))
  const roadIn = arms.find(({ isIn }) => isIn)
  const roadOut = arms.find(({ isOut }) => isOut)
  const isSure = (arm: JunctionArm) =>
    !mayBeOwn(arm, roadIn, route.before) && !mayBeOwn(arm, roadOut, route.after)
  return {
    place: found[0]?.place ?? { x: 0, y: 0 },
    arms: arms.filter((arm) => arm === roadIn || arm === roadOut || isSure(arm)),
    roadIn,
    roadOut,
    mappedBearings: roads.flatMap(bearingsFromWaypoint),
  }
}
