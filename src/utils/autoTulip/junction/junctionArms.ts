import type { Point } from '@/model/elements'
import { angularDiff, bearingOf } from '../bearings'
import type { EncodedCurve } from '../messages'
import { nearestPlace } from '../roads/northUp'
import { DUAL_CARRIAGEWAY, SMALL_TRACK_PISTE } from '../roadTypes'
import { encodeCurve } from '../tracing/encodeCurve'
import { connectedRoads, endsAmong } from './connectedRoads'
import type { MappedRoad } from './mappedRoads'
import { bearingAfter, distanceBetween, pathLength, placeAfter, pointsAlong } from './paths'
import { isGradeSeparated } from './roadGrade'
import { REACH_METERS, type RouteAround } from './routeAround'

/** A shorter end is a waypoint that lies beside the road's end. */
const MIN_ARM_METERS = 5
/** A shorter piece of road may only lead to where the junction really is. */
const LINK_METERS = 20
/** The same where it leads over the strip between two carriageways. */
const MEDIAN_METERS = 35
/** Roads that begin at one place and run this close in direction are one in a tulip. */
const SAME_PLACE_METERS = 12
const SAME_DIRECTION_DEG = 12
const SAME_CARRIAGEWAYS_DEG = 25
/** Roads that come this much farther apart are two, however slowly. */
const PARTED_METERS = 12

/** Curves are read from pictures in steps of this many pixels, and these show this much of a road. */
const PICTURE_STEP = 6
const PICTURE_REACH = 243
const PIXELS_PER_METER = PICTURE_REACH / REACH_METERS

/** A road of the map that leaves a junction. */
export interface JunctionArm extends MappedRoad {
  /** From the junction outwards, in metres with north up. */
  path: Point[]
  /** As it is drawn. */
  curve: EncodedCurve
  /** The direction in which its drawing ends, and the one in which it begins. */
  bearing: number
  startBearing: number
}

function drawPath(path: readonly Point[], typeId: number): EncodedCurve {
  const steps = pointsAlong(path, PICTURE_STEP / PIXELS_PER_METER, REACH_METERS)
  const end = path.at(-1)!
  const trace = pathLength(path) < REACH_METERS ? [...steps, end] : steps
  const pixels = trace.map(({ x, y }) => ({ x: x * PIXELS_PER_METER, y: y * PIXELS_PER_METER }))
  return { ...encodeCurve(pixels), typeId }
}

function makeArm(road: MappedRoad, path: Point[]): JunctionArm {
  const curve = drawPath(path, road.typeId)
  const bearing = bearingOf(curve.end)
  return { ...road, path, curve, bearing, startBearing: bearingAfter(path, 15) ?? bearing }
}

/** A road to one side of where it passes the waypoint. */
interface Piece {
  path: Point[]
  /** It only leads to where other roads of the junction begin. */
  isLink: boolean
}

function piecesOf(road: MappedRoad, roads: readonly MappedRoad[]): Piece[] {
  const { place, next } = nearestPlace(road.line)
  const carriageways = road.isOneWay ? [] : roads.filter(({ isOneWay }) => isOneWay)
  return [
    [place, ...road.line.slice(next)],
    [place, ...road.line.slice(0, next).reverse()],
  ].flatMap((path) => {
    const [end, length] = [path.at(-1)!, pathLength(path)]
    const isLink =
      (length < LINK_METERS && endsAmong(end, road, roads)) ||
      (length < MEDIAN_METERS && endsAmong(end, road, carriageways))
    return length < MIN_ARM_METERS ? [] : [{ path, isLink }]
  })
}

/** The two sides of one road, each drawn by the map for itself. */
const areCarriageways = (arm: JunctionArm, other: JunctionArm): boolean =>
  [arm, other].every(({ isOneWay, typeId }) => isOneWay || typeId === DUAL_CARRIAGEWAY)

/** Cars only come from there. */
const isEntrance = ({ isOneWay, path, line }: JunctionArm): boolean => isOneWay && path.at(-1) === line[0]

/** Two roads of one map that part, as where a slip road leaves. A path beside the road stays there. */
function part(arm: JunctionArm, other: JunctionArm): boolean {
  const reach = Math.min(pathLength(arm.path), pathLength(other.path))
  const [end, otherEnd] = [arm, other].map(({ path }) => placeAfter(path, reach))
  const apart = distanceBetween(arm.path[0]!, other.path[0]!)
  return arm.source === other.source && distanceBetween(end!, otherEnd!) - apart > PARTED_METERS
}

function isSameRoad(arm: JunctionArm, other: JunctionArm): boolean {
  const difference = angularDiff(arm.bearing, other.bearing)
  const apart = distanceBetween(arm.path[0]!, other.path[0]!)
  // A slip road begins on the other; carriageways lie side by side, or begin where the road splits.
  const lieApart = apart > MIN_ARM_METERS || isEntrance(arm) !== isEntrance(other)
  if (areCarriageways(arm, other) && lieApart) return difference <= SAME_CARRIAGEWAYS_DEG
  return difference <= SAME_DIRECTION_DEG && apart <= SAME_PLACE_METERS && !part(arm, other)
}

/** Of several arms that are one road the one that a car would take. */
export function withoutRepeats(arms: readonly JunctionArm[], isSame = isSameRoad): JunctionArm[] {
  const rank = ({ source, typeId }: JunctionArm) =>
    (source === 'osm' ? 2 : 0) + (typeId === SMALL_TRACK_PISTE ? 0 : 1)
  const kept: JunctionArm[] = []
  for (const arm of arms.toSorted((a, b) => rank(b) - rank(a)))
    if (!kept.some((other) => isSame(arm, other))) kept.push(arm)
  return kept
}

/**
 * The roads of the map that leave the junction at the waypoint, and the bearings of what else a picture shows
 * there: links within the junction, and roads that pass it on a bridge or in a tunnel.
 */
export function junctionArms(
  roads: readonly MappedRoad[],
  route: RouteAround,
): { arms: JunctionArm[]; passing: number[] } {
  const arms: JunctionArm[] = []
  const passing: number[] = []
  for (const source of ['osm', 'digital'] as const) {
    const known = roads.filter((road) => road.source === source)
    const connected = connectedRoads(known, route)
    for (const road of connected)
      for (const { path, isLink } of piecesOf(road, connected))
        if (isLink) passing.push(bearingOf(path.at(-1)!))
        else arms.push(makeArm(road, path))
    const isApart = (road: MappedRoad) => connected.every((one) => isGradeSeparated(one.grade, road.grade))
    for (const road of known.filter((other) => !connected.includes(other) && isApart(other)))
      passing.push(...piecesOf(road, []).map(({ path }) => makeArm(road, path).bearing))
  }
  return { arms: withoutRepeats(arms), passing }
}
