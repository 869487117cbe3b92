import type { Point } from '@/model/elements'
import { angularDiff, bearingOf } from '../bearings'
import { distanceToLine, nearestPlace } from '../roads/northUp'
import type { MappedRoad } from './mappedRoads'
import { distanceBetween, placeAfter, pointsAlong } from './paths'
import { findMeetings, reachable, roadNetwork, type Node } from './roadNetwork'
import type { RouteAround } from './routeAround'

/** A route that keeps farther from every road drives beside them. */
const ON_ROAD_METERS = 20
/** A road farther from the waypoint than this does not pass it. */
const BESIDE_METERS = 6
const PARALLEL_DEG = 15

/** How far a part of the route runs beside a road. */
function strayFrom({ line }: MappedRoad, path: readonly Point[]): number {
  const places = pointsAlong(path, 8, 40)
  if (places.length < 2) return Infinity
  return places.reduce((sum, place) => sum + distanceToLine(line, place), 0) / places.length
}

const least = <T>(list: readonly T[], rate: (one: T) => number): T | undefined =>
  list.toSorted((a, b) => rate(a) - rate(b))[0]

/** The direction of a road where it passes the waypoint, and whether it goes on to both sides. */
function passage({ line }: MappedRoad) {
  const { place, next, distance } = nearestPlace(line)
  const [from, to] = [line[next - 1]!, line[next]!]
  const goesOn = [line[0]!, line.at(-1)!].every((end) => distanceBetween(place, end) > BESIDE_METERS)
  return { place, distance, goesOn, bearing: bearingOf({ x: to.x - from.x, y: to.y - from.y }) }
}

/** A service road: side roads may link it, but it is no road of this junction. */
function runsBeside(road: MappedRoad, main: MappedRoad, { before, after }: RouteAround): boolean {
  // The other carriageway belongs to it.
  if (road === main || (road.isOneWay && main.isOneWay)) return false
  const [its, mains] = [passage(road), passage(main)]
  // At the junction itself a road may bend into any direction.
  if (distanceToLine(main.line, its.place) <= BESIDE_METERS) return false
  const turn = angularDiff(its.bearing, mains.bearing)
  if (!its.goesOn || its.distance <= BESIDE_METERS || Math.min(turn, 180 - turn) > PARALLEL_DEG) return false
  return ![before, after].some((path) => {
    const place = placeAfter(path, 40)
    return place && distanceToLine(road.line, place) < distanceToLine(main.line, place)
  })
}

/**
 * The roads on which the route passes the waypoint, with those that hang together with them, and not the ones
 * on a bridge above it or a track beside it. Gives back their node at the waypoint.
 */
export function networkAlong(roads: readonly MappedRoad[], route: RouteAround): Node | undefined {
  const parts = [route.before, route.after]
  const strays = new Map(
    roads.map((road) => [road, parts.map((part) => Math.min(strayFrom(road, part), ON_ROAD_METERS))]),
  )
  /** The waypoint's own place decides only between roads that the route does not follow. */
  const rate = (some: readonly MappedRoad[]) => {
    const stray = parts.map((_, i) => Math.min(...some.map((road) => strays.get(road)![i]!)))
    return stray[0]! + stray[1]! + Math.min(...some.map(({ line }) => distanceToLine(line))) / 100
  }
  const near = roads.filter(({ line }) => distanceToLine(line) <= ON_ROAD_METERS)
  const met = findMeetings(roads)
  const networks = new Set(near.map((road) => reachable(road, met)))
  const network = least([...networks], (some) => rate([...some]))
  if (!network) return undefined
  const main = least([...network], (road) => Math.min(...strays.get(road)!) + distanceToLine(road.line))!
  return roadNetwork(
    reachable(main, met, (road) => !runsBeside(road, main, route)),
    met,
  )
}
