import { angularDiff } from '../bearings'
import { driveAlong, drivesAlong, followed, pathOf, type Drive } from './drives'
import { isPath } from './mappedRoads'
import { bearingAfter, pathLength } from './paths'
import { isJunction, type Node } from './roadNetwork'
import { REACH_METERS, type RouteAround } from './routeAround'

/** The way on which one arrives and the one on which one leaves may begin on the same few metres. */
const SHARED_METERS = 12
/** A waypoint this close to a junction was placed a little beside it. */
const BESIDE_METERS = 25
/** How badly no road at all fits the route. */
const OFF_ROAD = 30

/** How many pieces of road two ways have in common. */
function sharedPieces(a: Drive, b: Drive): number {
  const parting = a.findIndex((exit, i) => exit !== b[i])
  return parting < 0 ? a.length : parting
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
