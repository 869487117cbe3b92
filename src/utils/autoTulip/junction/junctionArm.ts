import type { Point } from '@/model/elements'
import { angularDiff, bearingOf } from '../bearings'
import type { EncodedCurve } from '../messages'
import { distanceToLine } from '../roads/northUp'
import { encodeCurve } from '../tracing/encodeCurve'
import { isPath, type MappedRoad } from './mappedRoads'
import { bearingAfter, pathLength, pointsAlong } from './paths'
import { isJunction, type Exit } from './roadNetwork'
import { REACH_METERS } from './routeAround'
import { pathOf, type Drive } from './drives'

/** A road that turns by more at the next junction is another one from there. */
const GOES_ON_DEG = 30
/** A route this far from a road has left it. */
const LEFT_METERS = 12
/** So near the waypoint, a sharp bend is where it should lie. */
const BEND_METERS = 12
const BEND_DEG = 60

/** Curves are read from pictures in steps of this many pixels, and these show this much of a road. */
const PICTURE_STEP = 6
const PICTURE_REACH = 243
const PIXELS_PER_METER = PICTURE_REACH / REACH_METERS

/** A road of the map that leaves a junction. */
export interface JunctionArm extends MappedRoad {
  /** From the junction outwards, in metres with north up. */
  path: Point[]
  /** Where it leaves the route; beyond a link its path begins farther on. */
  start: Point
  /** As it is drawn. */
  curve: EncodedCurve
  /** The direction in which its drawing ends, and the one in which it begins. */
  bearing: number
  startBearing: number
  /** Cars only come from there. */
  isEntrance: boolean
  /** The route arrives or leaves on it. */
  isIn?: boolean
  isOut?: boolean
}

function drawPath(path: readonly Point[], typeId: number): EncodedCurve {
  const steps = pointsAlong(path, PICTURE_STEP / PIXELS_PER_METER, REACH_METERS)
  const end = path.at(-1)!
  const trace = pathLength(path) < REACH_METERS ? [...steps, end] : steps
  const pixels = trace.map(({ x, y }) => ({ x: x * PIXELS_PER_METER, y: y * PIXELS_PER_METER }))
  return { ...encodeCurve(pixels), typeId }
}

const turnAt = (exit: Exit, next: Exit): number =>
  angularDiff(bearingAfter(exit.back.line, 15) ?? 0, (bearingAfter(next.line, 15) ?? 0) + 180)

/** The road that begins with a piece, as far as a tulip shows it; at a junction it follows the drive. */
export function courseOf(exit: Exit, greatestTurn = GOES_ON_DEG, drive: Drive = []): Drive {
  const course = [exit]
  for (let here = exit; pathLength(pathOf(course)) < REACH_METERS;) {
    const { to, back } = here
    const taken = drive[drive.indexOf(here) + 1]
    // A road ends where only a path goes on.
    const goesOn = (other: Exit) => other === taken || isPath(exit.road) || !isPath(other.road)
    const onwards = to.exits.filter((other) => other !== back && !course.includes(other) && goesOn(other))
    const next =
      onwards.find((other) => other === taken) ?? onwards.sort((a, b) => turnAt(here, a) - turnAt(here, b))[0]
    if (!next || (isJunction(to) && turnAt(here, next) > greatestTurn)) break
    course.push(next)
    here = next
  }
  return course
}

/** The path without what leads to a sharp bend: the waypoint was placed a little beside it. */
function fromBend(path: Point[]): Point[] {
  const bend = path.findLastIndex((_, i) => {
    const length = pathLength(path.slice(0, i + 1))
    const [arrival, onwards] = [bearingAfter(path, length), bearingAfter(path.slice(i), 15)]
    if (length > BEND_METERS || arrival === undefined || onwards === undefined) return false
    return angularDiff(arrival, onwards) > BEND_DEG
  })
  return bend > 0 ? path.slice(bend) : path
}

/** The path as far as the route follows it; a waypoint beside the junction lies on another road. */
function followedPart(path: Point[], route: readonly Point[]): Point[] {
  // A route of one far point cuts all bends.
  if (route.length < 3) return path
  const places = pointsAlong(path, 3, REACH_METERS)
  const isOff = (place: Point) => distanceToLine(route, place) > LEFT_METERS
  const joined = places.findIndex((place) => !isOff(place))
  const left = places.findIndex((place, i) => i > joined && isOff(place))
  return left < 0 ? path : places.slice(0, Math.max(2, left))
}

/** The road on which the crew will drive most of what a tulip shows: not a bridge, nor a paved mouth. */
function mainRoad(course: Drive): MappedRoad {
  const shown = course.map(({ road, line }, i) => {
    const left = REACH_METERS - pathLength(pathOf(course.slice(0, i)))
    return { road, length: Math.min(left, pathLength(line)) }
  })
  return shown.sort((a, b) => b.length - a.length)[0]!.road
}

/** A road as an arm of the junction that it leaves. */
export function makeArm(course: Drive, path = pathOf(course)): JunctionArm {
  const road = mainRoad(course)
  const curve = drawPath(path, road.typeId)
  const bearing = bearingOf(curve.end)
  const startBearing = bearingAfter(path, 15) ?? bearing
  return { ...road, path, start: path[0]!, curve, bearing, startBearing, isEntrance: course[0]!.isEntrance }
}

/** A road on which the route leaves the junction or, seen backwards, arrives. */
export function ownArm(exit: Exit, drive: Drive, route: readonly Point[]): JunctionArm {
  const course = courseOf(exit, GOES_ON_DEG, drive)
  const path = followedPart(pathOf(course), route)
  return makeArm(course, isJunction(exit.back.to) ? path : fromBend(path))
}
