import type { Point } from '@/model/elements'
import { angularDiff } from '../bearings'
import { bearingAfter, pathLength } from './paths'
import { isJunction, type Exit, type Node } from './roadNetwork'
import { pathOf, toJunction, type Drive } from './drives'

/** Roads that leave the route farther from the waypoint belong to another junction. */
const JUNCTION_METERS = 20
/** The same where the way leads round an island, or over the strip between two carriageways. */
export const ISLAND_METERS = 45
export const MEDIAN_METERS = 75
/** The carriageways of one road lead opposite ways, or nearly so. */
const OPPOSITE_DEG = 150
/** Where a road forks at its very mouth, its branches leave the junction. */
const MOUTH_METERS = 12
const MOUTH_DEG = 70

/** The one-way roads on which cars leave a node. */
const oneWaysFrom = ({ exits }: Node): Exit[] =>
  exits.filter(({ road, isEntrance }) => road.isOneWay && !isEntrance)

const isSameStreet = ({ road }: Exit, { road: other }: Exit): boolean =>
  road.roadClass === other.roadClass && road.name === other.name

/** The direction of a road, whatever pieces the map cuts it into. */
const directionOf = (exit: Exit): number => bearingAfter(pathOf(toJunction(exit)), 30) ?? 0

/** The two carriageways of one road pass these nodes, and a short way leads over the strip between them. */
function isMedian(node: Node, link: Drive): boolean {
  const { to } = link.at(-1)!
  if (pathLength(pathOf(link)) > MEDIAN_METERS) return false
  return oneWaysFrom(node).some((one) =>
    oneWaysFrom(to).some(
      (other) =>
        isSameStreet(one, other) &&
        !link.some((across) => across.road.isOneWay && isSameStreet(across, one)) &&
        angularDiff(directionOf(one), directionOf(other)) > OPPOSITE_DEG,
    ),
  )
}

/**
 * The junctions along a drive that belong to the one at the waypoint: those near it, and what lies beyond a median.
 * Each with the place where one leaves the route to get there.
 */
function junctionsAlong(origin: Node, drive: Drive): Map<Node, Point> {
  const nodes = new Map([[origin, origin.place]])
  let [before, link, length] = [origin, [] as Drive, 0]
  for (const exit of drive) {
    link.push(exit)
    length += pathLength(exit.line)
    if (!isJunction(exit.to)) continue
    // The two carriageways are one road to the crew.
    const isFarSide = isMedian(before, link)
    if (!isFarSide && length > JUNCTION_METERS) break
    nodes.set(exit.to, isFarSide ? nodes.get(before)! : exit.to.place)
    ;[before, link] = [exit.to, []]
  }
  return nodes
}

/** The nearest junctions around a node, as far as an island reaches; no way leads on beyond `end`. */
const junctionsAround = (node: Node, end = node): Node[] =>
  node.exits.flatMap((exit) => {
    const link = toJunction(exit, new Set([end]))
    const { to } = link.at(-1)!
    return to !== end && isJunction(to) && pathLength(pathOf(link)) <= ISLAND_METERS ? [to] : []
  })

/** Where a road parts to go round an island, or lanes do that cars take one way only. */
const mayBeCorner = ({ exits }: Node): boolean =>
  exits.length === 3 || exits.some(({ road }) => road.isOneWay)

/** The other corners of an island at which a node lies: a way leads from one to the next. */
function islandAt(node: Node): Node[] {
  const corners = mayBeCorner(node) ? junctionsAround(node).filter(mayBeCorner) : []
  return corners.filter((corner) =>
    junctionsAround(corner, node).some((other) => other !== corner && corners.includes(other)),
  )
}

/** A road that forks as soon as it has left the junction; one that ends at a road beside the route does not. */
function isMouth(link: Drive): boolean {
  const { to, back } = link.at(-1)!
  const path = pathOf(link)
  const bearing = bearingAfter(path, MOUTH_METERS) ?? 0
  const turns = to.exits
    .filter((exit) => exit !== back)
    .map((exit) => angularDiff(directionOf(exit), bearing))
  return pathLength(path) < MOUTH_METERS && turns.some((turn) => turn < MOUTH_DEG)
}

/** The nodes of the junction, each with the place where one leaves the route to get there. */
export function nodesOfJunction(origin: Node, out: Drive): Map<Node, Point> {
  const nodes = junctionsAlong(origin, out)
  for (const corner of islandAt(origin)) nodes.set(corner, origin.place)
  for (const node of [...nodes.keys()])
    for (const exit of node.exits) {
      const link = toJunction(exit, nodes)
      const { to } = link.at(-1)!
      if (nodes.has(to) || !isJunction(to)) continue
      if (isMedian(node, link) || isMouth(link)) nodes.set(to, node.place)
    }
  return nodes
}
