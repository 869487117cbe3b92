import type { Point } from '@/model/elements'
import { angularDiff } from '../bearings'
import { isPath } from './mappedRoads'
import { bearingAfter, meanGap, pathLength } from './paths'
import type { Exit, Node } from './roadNetwork'
import { REACH_METERS } from './routeAround'

/** A route that leaves a road's direction by more does not follow it. */
const FOLLOWS_DEG = 40
/** On the way to a point that lies far beyond what is known of a road, the road may bend. */
const MAY_FOLLOW_DEG = 70
/** A route that keeps this close to a road follows it, as a share of its length. */
const STAYS_BESIDE = 0.2
/** For each metre that a road is too short to be compared: a long one is the likelier. */
const SHORTNESS = 0.1
/** Roads that part slowly are told apart only from afar. */
export const COMPARED_METERS = 120
/** Cars rarely take a path. */
const PATH_PENALTY = 8
/** So many ways are followed side by side. */
const DRIVES_AT_ONCE = 20

/** One of the ways that lead away from the waypoint: the pieces of road, one after the other. */
export type Drive = Exit[]

export const pathOf = (drive: Drive): Point[] => drive.flatMap(({ line }, i) => (i ? line.slice(1) : line))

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

/** How badly a way fits a part of the route. */
function misfit(drive: Drive, path: readonly Point[]): number {
  const road = pathOf(drive)
  const lacks = Math.max(0, COMPARED_METERS - pathLength(road))
  const penalty = drive.some((exit) => isPath(exit.road)) ? PATH_PENALTY : 0
  return meanGap(road, path, COMPARED_METERS) + SHORTNESS * lacks + penalty
}

/** The ways from a node that lie nearest to a part of the route: in a town there are thousands. */
export function drivesAlong(node: Node, path: readonly Point[]): Drive[] {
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
  return done
}

/** The way that a part of the route takes. */
export const followed = (drives: readonly Drive[], path: readonly Point[]) =>
  drives
    .filter((drive) => [leadsAlong, staysBeside].some((follows) => follows(path, pathOf(drive))))
    .map((drive) => ({ drive, misfit: misfit(drive, path) }))
    .sort((a, b) => a.misfit - b.misfit)[0]

/** The way from a node on which a part of the route goes. */
export const driveAlong = (node: Node, path: readonly Point[]) => followed(drivesAlong(node, path), path)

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
