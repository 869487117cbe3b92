import type { Point } from '@/model/elements'
import { angularDiff, bearingOf } from '../bearings'
import { distanceToLine, nearestPlace } from '../roads/northUp'
import type { MappedRoad } from './mappedRoads'
import { distanceBetween, pointsAlong } from './paths'
import { isGradeSeparated } from './roadGrade'
import type { RouteAround } from './routeAround'

/** Roads that meet farther from the waypoint belong to another junction. */
const JUNCTION_METERS = 25
/** Roads of one map that meet have the same point there; two sources differ a little. */
const TOUCH_METERS = 1.5
/** A route that keeps farther from every road drives beside them. */
const ON_ROAD_METERS = 20

/** A road farther from the waypoint than this does not pass it. */
const BESIDE_METERS = 6
const PARALLEL_DEG = 15

const isNear = (point: Point): boolean => Math.hypot(point.x, point.y) <= JUNCTION_METERS

/** Where two stretches cross, if they do. */
function crossing(a: Point, b: Point, c: Point, d: Point): Point | undefined {
  const [ab, cd] = [
    { x: b.x - a.x, y: b.y - a.y },
    { x: d.x - c.x, y: d.y - c.y },
  ]
  const turn = ab.x * cd.y - ab.y * cd.x
  if (!turn) return undefined
  const along = ((c.x - a.x) * cd.y - (c.y - a.y) * cd.x) / turn
  const across = ((c.x - a.x) * ab.y - (c.y - a.y) * ab.x) / turn
  if (along < 0 || along > 1 || across < 0 || across > 1) return undefined
  return { x: a.x + along * ab.x, y: a.y + along * ab.y }
}

const endsOf = ({ line }: MappedRoad): Point[] => [line[0]!, line.at(-1)!].filter(isNear)

/** One road begins or ends on the other. */
const endsOn = (road: MappedRoad, other: MappedRoad): boolean =>
  endsOf(road).some((end) => distanceToLine(other.line, end) <= TOUCH_METERS)

/** One road is the other's continuation, as from a bridge to the ground. */
const goesOnAs = (road: MappedRoad, other: MappedRoad): boolean =>
  endsOf(road).some((end) => endsOf(other).some((start) => distanceBetween(end, start) <= TOUCH_METERS))

function crosses({ line }: MappedRoad, other: MappedRoad): boolean {
  for (let i = 1; i < line.length; i++)
    for (let j = 1; j < other.line.length; j++) {
      const place = crossing(line[i - 1]!, line[i]!, other.line[j - 1]!, other.line[j]!)
      if (place && isNear(place)) return true
    }
  return false
}

/** One can drive from one road onto the other at this junction: a bridge only passes over it. */
const meet = (a: MappedRoad, b: MappedRoad): boolean =>
  isGradeSeparated(a.grade, b.grade) ? goesOnAs(a, b) : endsOn(a, b) || endsOn(b, a) || crosses(a, b)

/** How far a part of the route runs beside a road. */
function strayFrom({ line }: MappedRoad, path: readonly Point[]): number {
  const places = pointsAlong(path, 8, 40)
  if (places.length < 2) return Infinity
  return places.reduce((sum, place) => sum + distanceToLine(line, place), 0) / places.length
}

/** The road that the route follows to the waypoint or from it, or else one that lies there. */
function routeRoad(roads: readonly MappedRoad[], route: RouteAround): MappedRoad | undefined {
  const best = (rate: (road: MappedRoad) => number, limit: number) => {
    const rated = roads.map((road) => ({ road, stray: rate(road) })).filter(({ stray }) => stray <= limit)
    return rated.sort((a, b) => a.stray - b.stray)[0]?.road
  }
  return (
    best((road) => Math.min(strayFrom(road, route.before), strayFrom(road, route.after)), ON_ROAD_METERS) ??
    best((road) => distanceToLine(road.line), ON_ROAD_METERS)
  )
}

/** The direction of a road where it passes the waypoint, and whether it goes on to both sides. */
function passage({ line }: MappedRoad) {
  const { place, next, distance } = nearestPlace(line)
  const [from, to] = [line[next - 1]!, line[next]!]
  const goesOn = [line[0]!, line.at(-1)!].every((end) => distanceBetween(place, end) > TOUCH_METERS)
  return { distance, goesOn, bearing: bearingOf({ x: to.x - from.x, y: to.y - from.y }) }
}

/** A service road or the other carriageway: side roads may link it, but it is no road of this junction. */
function runsBeside(road: MappedRoad, main: MappedRoad): boolean {
  const [its, mains] = [passage(road), passage(main)]
  const turn = angularDiff(its.bearing, mains.bearing)
  return its.goesOn && its.distance > BESIDE_METERS && Math.min(turn, 180 - turn) <= PARALLEL_DEG
}

/**
 * The roads that hang together with the route's at this waypoint. A track beside the road and a bridge over
 * it do not.
 */
export function connectedRoads(roads: readonly MappedRoad[], route: RouteAround): MappedRoad[] {
  const start = routeRoad(roads, route)
  if (!start) return []
  const connected = [start]
  const left = new Set(roads.filter((road) => road !== start && !runsBeside(road, start)))
  for (const road of connected)
    for (const other of left)
      if (meet(road, other)) {
        left.delete(other)
        connected.push(other)
      }
  return connected
}

/** The road goes on here as other ones: they stand for what lies beyond. */
export const endsAmong = (end: Point, road: MappedRoad, roads: readonly MappedRoad[]): boolean =>
  roads.some((other) => other !== road && distanceToLine(other.line, end) <= TOUCH_METERS)
