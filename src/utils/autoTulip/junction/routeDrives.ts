import type { Point } from '@/model/elements'
import { angularDiff } from '../bearings'
import { isPath } from './mappedRoads'
import { bearingAfter, meanGap, pathLength } from './paths'
import { isJunction, type Exit, type Node } from './roadNetwork'
import { REACH_METERS, type RouteAround } from './routeAround'

/** A route that leaves a road's direction by more does not follow it. */
const FOLLOWS_DEG = 40
/** On the way to a point that lies far beyond what is known of a road, the road may bend. */
const MAY_FOLLOW_DEG = 70
/** A route that keeps this close to a road follows it, as a share of its length. */
const STAYS_BESIDE = 0.2
/** For each metre that a road is too short to be compared: a long one is the likelier. */
const SHORTNESS = 0.05
/** Roads that part slowly are told apart only from afar. */
export const COMPARED_METERS = 120
/** The way on which one arrives and the one on which one leaves may begin on the same few metres. */
const SHARED_METERS = 12
/** A waypoint this close to a junction was placed a little beside it. */
const BESIDE_METERS = 25
/** How badly no road at all fits the route. */
const OFF_ROAD = 30
/** For ways that cars rarely take. */
const PATH_PENALTY = 4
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

/** How badly a road fits a part of the route. */
const misfit = (road: readonly Point[], path: readonly Point[]): number =>
  meanGap(road, path, COMPARED_METERS) + SHORTNESS * Math.max(0, COMPARED_METERS - pathLength(road))

/** The ways from a node that lie nearest to a part of the route: in a town there are thousands. */
function drivesAlong(node: Node, path: readonly Point[]): Drive[] {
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
const followed = (drives: readonly Drive[], path: readonly Point[]) =>
  drives
    .map((drive) => ({ drive, road: pathOf(drive) }))
    .filter(({ road }) => leadsAlong(path, road) || staysBeside(path, road))
    .map(({ drive, road }) => ({
      drive,
      misfit: misfit(road, path) + (drive.some((exit) => isPath(exit.road)) ? PATH_PENALTY : 0),
    }))
    .sort((a, b) => a.misfit - b.misfit)[0]

/** The way from a node on which a part of the route goes. */
export const driveAlong = (node: Node, path: readonly Point[]) => followed(drivesAlong(node, path), path)

/** How many pieces of road two ways have in common. */
function sharedPieces(a: Drive, b: Drive): number {
  const parting = a.findIndex((exit, i) => exit !== b[i])
  return parting < 0 ? a.length : parting
}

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

const isCrossroads = ({ exits }: Node): boolean => exits.filter(({ road }) => !isPath(road)).length > 2

/** The way to the junction beside which the waypoint lies: the route passes it. A path makes one only where no roads meet. */
function wayToJunction(node: Node, drives: readonly Drive[]): Drive {
  for (const isWanted of [isCrossroads, isJunction]) {
    if (isWanted(node)) return []
    const [nearest] = drives
      .map((drive) => drive.slice(0, 1 + drive.findIndex(({ to }) => isWanted(to))))
      .map((way) => ({ way, length: pathLength(pathOf(way)) }))
      .filter(({ way, length }) => way.length && length <= BESIDE_METERS)
      .sort((a, b) => a.length - b.length)
    if (nearest) return nearest.way
  }
  return []
}

/** The same ways as they are from a junction right beside the waypoint. */
function atJunction(node: Node, into: Drive, out: Drive) {
  const near = wayToJunction(node, [into, out])
  const from = (drive: Drive): Drive => {
    const shared = sharedPieces(near, drive)
    const back = near.slice(shared).reverse()
    return drive.length ? [...back.map((exit) => exit.back), ...drive.slice(shared)] : drive
  }
  return { origin: near.at(-1)?.to ?? node, into: from(into), out: from(out) }
}

/** The ways on which the route arrives at a node and leaves it, and how badly they fit it. */
function passageOf(node: Node, { before, after }: RouteAround) {
  const into = driveAlong(node, before)
  const back = bearingAfter(before, REACH_METERS)
  const ahead = bearingAfter(after, REACH_METERS)
  const turnsBack = back !== undefined && ahead !== undefined && angularDiff(back, ahead) < 15
  const drives = drivesAlong(node, after)
  const parted = drives.filter(
    (drive) => pathLength(pathOf(drive.slice(0, sharedPieces(into?.drive ?? [], drive)))) <= SHARED_METERS,
  )
  const out = followed(turnsBack ? drives : parted, after)
  const misfit =
    (into?.misfit ?? OFF_ROAD) + (out?.misfit ?? OFF_ROAD) + Math.hypot(node.place.x, node.place.y) / 100
  return { node, into: into?.drive ?? [], out: out?.drive ?? [], misfit }
}

/** The ways on which the route arrives at the junction and leaves it, from where roads pass the waypoint. */
export function routeDrives(
  nodes: readonly Node[],
  route: RouteAround,
): { origin: Node; into: Drive; out: Drive } | undefined {
  const [best] = [...new Set(nodes)].map((node) => passageOf(node, route)).sort((a, b) => a.misfit - b.misfit)
  return best && atJunction(best.node, best.into, best.out)
}
