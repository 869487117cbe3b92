import type { Point } from '@/model/elements'
import { angularDiff } from '../bearings'
import { distanceToLine } from '../roads/northUp'
import { isPath } from './mappedRoads'
import { bearingAfter, distanceBetween, meanGap, pathLength, pointsAlong } from './paths'
import type { Exit, Node } from './roadNetwork'
import { REACH_METERS, type RouteAround } from './routeAround'

/** A route that leaves a road's direction by more does not follow it. */
const FOLLOWS_DEG = 40
/** On the way to a point that lies far beyond what is known of a road, the road may bend. */
const MAY_FOLLOW_DEG = 70
/** A route that keeps this close to a road follows it, as a share of its length. */
const STAYS_BESIDE = 0.2
/** So far do the recorded points themselves tell which way was driven. */
const POINTS_METERS = 90
/** For each metre that a road is too short to be compared: a long one is the likelier. */
const SHORTNESS = 0.1
/** Roads that part slowly are told apart only from afar. */
export const COMPARED_METERS = 120
/** Cars rarely take a path. */
const PATH_PENALTY = 8
/** Nor do they go against a one-way street, but on closed roads. */
const WRONG_WAY_PENALTY = 5
/** So many ways are followed side by side. */
const DRIVES_AT_ONCE = 20

/** The way on which the route arrives, seen backwards from the waypoint, and the one on which it leaves. */
type RoutePart = 'before' | 'after'

/** One of the ways that lead away from the waypoint: the pieces of road, one after the other. */
export type Drive = Exit[]

/** A way that a part of the route may take, and how badly it fits. */
export interface FittedDrive {
  drive: Drive
  misfit: number
}

export const pathOf = (drive: Drive): Point[] => drive.flatMap(({ line }, i) => (i ? line.slice(1) : line))

/** How many pieces of road two ways have in common from their start. */
export function sharedPieces(a: Drive, b: Drive): number {
  const parting = a.findIndex((exit, i) => exit !== b[i])
  return parting < 0 ? a.length : parting
}

/** Whether a part of the route leads into the direction of a road. */
export function leadsAlong(path: readonly Point[], road: readonly Point[]): boolean {
  const [known, length] = [pathLength(road), pathLength(path)]
  const isSparse = path.length === 2 && length > REACH_METERS / 2
  const reach = Math.min(isSparse ? Infinity : REACH_METERS, known, length)
  // The route begins or ends here.
  if (reach === 0) return false
  const [wanted, bearing] = [bearingAfter(path, reach), bearingAfter(road, reach)]
  if (wanted === undefined || bearing === undefined) return false
  const limit = isSparse && length > 2 * known ? MAY_FOLLOW_DEG : FOLLOWS_DEG
  return angularDiff(wanted, bearing) <= limit
}

/** Where the route soon comes back, a recorded one cuts its bends and points elsewhere. */
function staysBeside(path: readonly Point[], road: readonly Point[]): boolean {
  const reach = Math.min(REACH_METERS, pathLength(road), pathLength(path))
  return meanGap(road, path, reach) <= STAYS_BESIDE * reach
}

/**
 * How far the recorded points lie off a road on which they come one after the other. Where there are few of them, the
 * lines between them cut the bends, but not the points.
 */
function pointsOffRoad(path: readonly Point[], road: readonly Point[]): number {
  let length = 0
  const points = path.slice(1).filter((to, i) => (length += distanceBetween(path[i]!, to)) <= POINTS_METERS)
  const places = pointsAlong(road, 5, COMPARED_METERS)
  const pieces = places.slice(1).map((place, i) => [places[i]!, place])
  // The least sum of squares for the points so far, of which the last lies no farther than each piece.
  let sums = pieces.map(() => 0)
  for (const point of points) {
    let least = Infinity
    sums = sums.map((sum, i) => {
      least = Math.min(least, sum + distanceToLine(pieces[i]!, point) ** 2)
      return least
    })
  }
  return points.length ? Math.sqrt((sums.at(-1) ?? 0) / points.length) : 0
}

/** How badly a way fits a part of the route. */
function misfitOf(drive: Drive, path: readonly Point[], part: RoutePart): number {
  const road = pathOf(drive)
  const lacks = Math.max(0, COMPARED_METERS - pathLength(road))
  const isWrongWay = drive.some((exit) => exit.road.isOneWay && exit.isEntrance === (part === 'after'))
  const isOnPath = drive.some((exit) => isPath(exit.road))
  return (
    meanGap(road, path, COMPARED_METERS) +
    pointsOffRoad(path, road) +
    SHORTNESS * lacks +
    (isWrongWay ? WRONG_WAY_PENALTY : 0) +
    (isOnPath ? PATH_PENALTY : 0)
  )
}

/** The ways from a node that lie nearest to a part of the route: in a town there are thousands. */
export function drivesAlong(node: Node, route: RouteAround, part: RoutePart): FittedDrive[] {
  const path = route[part]
  const done: Drive[] = []
  for (let drives: Drive[] = [[]]; drives.length;) {
    const longer = drives.flatMap((drive) => {
      const [last, length] = [drive.at(-1), pathLength(pathOf(drive))]
      // Some streets come back to where they began.
      const isOnwards = (exit: Exit) => exit !== last?.back && !drive.includes(exit)
      const onwards = length > COMPARED_METERS ? [] : (last?.to ?? node).exits.filter(isOnwards)
      if (!onwards.length && last) done.push(drive)
      return onwards.map((exit) => [...drive, exit])
    })
    drives = longer
      .map((drive) => ({ drive, gap: meanGap(pathOf(drive), path, COMPARED_METERS) }))
      .sort((a, b) => a.gap - b.gap)
      .slice(0, DRIVES_AT_ONCE)
      .map(({ drive }) => drive)
  }
  return done.map((drive) => ({ drive, misfit: misfitOf(drive, path, part) }))
}

/** The way that a part of the route takes. */
export const followed = (drives: readonly FittedDrive[], path: readonly Point[]): FittedDrive | undefined =>
  drives
    .filter(({ drive }) => [leadsAlong, staysBeside].some((follows) => follows(path, pathOf(drive))))
    .sort((a, b) => a.misfit - b.misfit)[0]

/** The way from a node on which a part of the route goes. */
export const driveAlong = (node: Node, route: RouteAround, part: RoutePart) =>
  followed(drivesAlong(node, route, part), route[part])

/** The way along a road to where others meet it, or to its end; one of `places` ends it too. */
export function toJunction(exit: Exit, places?: { has(node: Node): boolean }): Drive {
  const drive = [exit]
  for (let { to, back } = exit; to.exits.length === 2 && !places?.has(to);) {
    const next = to.exits.find((other) => other !== back)!
    if (drive.includes(next)) break
    drive.push(next)
    ;({ to, back } = next)
  }
  return drive
}
