import { angularDiff } from '../bearings'
import { drivesAlong, followed, pathOf, sharedPieces, type Drive, type FittedDrive } from './drives'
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

/** The ways on which the route arrives at a node and leaves it, and all others on which it might. */
function passageOf(node: Node, route: RouteAround) {
  const { before, after } = route
  const [back, ahead] = [drivesAlong(node, route, 'before'), drivesAlong(node, route, 'after')]
  const into = followed(back, before)
  const isParted = ({ drive }: FittedDrive) =>
    pathLength(pathOf(drive.slice(0, sharedPieces(into?.drive ?? [], drive)))) <= SHARED_METERS
  const [arrival, departure] = [bearingAfter(before, REACH_METERS), bearingAfter(after, REACH_METERS)]
  const turnsBack = arrival !== undefined && departure !== undefined && angularDiff(arrival, departure) < 15
  const out = followed(turnsBack ? ahead : ahead.filter(isParted), after)
  const misfit =
    (into?.misfit ?? OFF_ROAD) + (out?.misfit ?? OFF_ROAD) + Math.hypot(node.place.x, node.place.y) / 100
  return { node, into, out, back, ahead, misfit }
}

/** All ways which the route may have taken: what was recorded fits them not much worse than its own. */
const likely = (own: FittedDrive | undefined, drives: readonly FittedDrive[]): Drive[] =>
  own ? drives.filter(({ misfit }) => misfit < 1.7 * own.misfit + 1).map(({ drive }) => drive) : []

/** The ways on which the route arrives at the junction and leaves it, from where roads pass the waypoint. */
export function routeDrives(nodes: readonly Node[], route: RouteAround) {
  const passages = [...new Set(nodes)].map((node) => passageOf(node, route))
  const [best] = passages.toSorted((a, b) => a.misfit - b.misfit)
  if (!best) return undefined
  const back = passages.flatMap((passage) => passage.back)
  const ahead = passages.flatMap((passage) => passage.ahead)
  return {
    ...atJunction(best.node, best.into?.drive ?? [], best.out?.drive ?? []),
    likely: [...likely(best.into, back), ...likely(best.out, ahead)],
  }
}
