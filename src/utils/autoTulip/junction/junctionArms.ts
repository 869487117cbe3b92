import type { Point } from '@/model/elements'
import { angularDiff, bearingOf } from '../bearings'
import { nearestPlace } from '../roads/northUp'
import { ownArm, sideArm, type JunctionArm } from './junctionArm'
import type { MappedRoad } from './mappedRoads'
import { networkAlong } from './networkAlong'
import { bearingAfter, meanGap, pathLength } from './paths'
import { isGradeSeparated } from './roadGrade'
import { isJunction, type Exit, type Node } from './roadNetwork'
import { REACH_METERS, type RouteAround } from './routeAround'
import { COMPARED_METERS, pathOf, routeDrives, toJunction, type Drive } from './routeDrives'
import { withoutRepeats } from './withoutRepeats'

/** Roads that leave the route farther from the waypoint belong to another junction. */
const JUNCTION_METERS = 20
/** The same where the way leads round an island, or over the strip between two carriageways. */
const ISLAND_METERS = 45
const MEDIAN_METERS = 75
/** The carriageways of one road lead opposite ways, or nearly so. */
const OPPOSITE_DEG = 150
/** Where a road forks at its very mouth, its branches leave the junction. */
const MOUTH_METERS = 12
/** A shorter end is a waypoint that lies beside the road's end. */
const MIN_ARM_METERS = 5
/** A route this close to a road may well follow it. */
const BESIDE_METERS = 10
/** A smaller difference in how well two roads fit the route may be the receiver's error. */
const UNSURE_METERS = 1.5

/** The one-way roads on which cars leave a node. */
const oneWaysFrom = ({ exits }: Node): Exit[] =>
  exits.filter(({ road, isEntrance }) => road.isOneWay && !isEntrance)

const isSameStreet = ({ road }: Exit, { road: other }: Exit): boolean =>
  road.roadClass === other.roadClass && road.name === other.name

/** The two carriageways of one road pass these nodes, and a short way leads over the strip between them. */
function isMedian(node: Node, link: Drive): boolean {
  const { to } = link.at(-1)!
  if (pathLength(pathOf(link)) > MEDIAN_METERS) return false
  return oneWaysFrom(node).some((one) =>
    oneWaysFrom(to).some(
      (other) =>
        isSameStreet(one, other) &&
        !link.some((across) => across.road.isOneWay && isSameStreet(across, one)) &&
        angularDiff(bearingAfter(one.line, 30) ?? 0, bearingAfter(other.line, 30) ?? 0) > OPPOSITE_DEG,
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

/** The other corners of an island at which a node lies: a way leads from one to the next. */
function islandAt(node: Node): Node[] {
  const corners = junctionsAround(node)
  return corners.filter((corner) =>
    junctionsAround(corner, node).some((other) => other !== corner && corners.includes(other)),
  )
}

/** The nodes of the junction, each with the place where one leaves the route to get there. */
function nodesOfJunction(origin: Node, out: Drive): Map<Node, Point> {
  const nodes = junctionsAlong(origin, out)
  for (const corner of islandAt(origin)) nodes.set(corner, origin.place)
  for (const node of [...nodes.keys()])
    for (const exit of node.exits) {
      const link = toJunction(exit, nodes)
      const { to } = link.at(-1)!
      if (nodes.has(to) || !isJunction(to)) continue
      if (isMedian(node, link) || pathLength(pathOf(link)) < MOUTH_METERS) nodes.set(to, node.place)
    }
  return nodes
}

/** The roads of one map that leave the junction. */
function armsOf(waypoint: Node, route: RouteAround) {
  const { origin, into, out } = routeDrives(waypoint, route)
  const nodes = nodesOfJunction(origin, out)
  const arms: JunctionArm[] = []
  const passing: number[] = []
  const ends = new Set<Node>()
  for (const [node, start] of nodes)
    for (const exit of node.exits) {
      const link = toJunction(exit, nodes)
      const { to } = link.at(-1)!
      const length = pathLength(pathOf(link))
      const [isIn, isOut] = [into.includes(exit), out.includes(exit)]
      const isWithin = nodes.has(to) && length <= MEDIAN_METERS
      const isRepeated = ends.has(to) && length <= ISLAND_METERS
      if (isWithin || (isRepeated && !isIn && !isOut)) {
        passing.push(bearingOf(to.place))
        continue
      }
      ends.add(to)
      if (isIn) arms.push({ ...ownArm(exit, into, route.before), start, isIn, isOut })
      else if (isOut) arms.push({ ...ownArm(exit, out, route.after), start, isOut })
      else arms.push({ ...sideArm(exit), start })
    }
  const isRoad = ({ isIn, isOut, path }: JunctionArm) => isIn || isOut || pathLength(path) >= MIN_ARM_METERS
  return { arms: arms.filter(isRoad), passing, place: origin.place }
}

/** The directions in which a road leads away from the waypoint. */
function bearingsOfPassing({ line }: MappedRoad): number[] {
  const { place, next } = nearestPlace(line)
  return [line.slice(next), line.slice(0, next).reverse()].flatMap(
    (path) => bearingAfter([place, ...path], REACH_METERS) ?? [],
  )
}

/**
 * A road that the route fits about as well as the one taken for its own, as where a slip road leaves slowly:
 * nobody may bar it.
 */
function mayBeOwn({ path }: JunctionArm, own: JunctionArm | undefined, route: readonly Point[]): boolean {
  // A route of one far point cuts all bends.
  if (route.length < 3) return false
  const gapTo = (road: readonly Point[]) => meanGap(road, route, COMPARED_METERS)
  return gapTo(path) < (own ? gapTo(own.path) + UNSURE_METERS : BESIDE_METERS)
}

/** What the map knows of the junction at a waypoint. */
export interface JunctionRoads {
  /** Where it lies, in metres from the waypoint. */
  place: Point
  /** All roads that leave it, those of the route among them. */
  arms: JunctionArm[]
  roadIn?: JunctionArm
  roadOut?: JunctionArm
  /** Bearings of what pictures show besides: links within the junction, and roads on another level. */
  passing: number[]
}

/** The roads of the map that leave the junction at the waypoint. */
export function junctionArms(roads: readonly MappedRoad[], route: RouteAround): JunctionRoads {
  const found: { arms: JunctionArm[]; passing: number[]; place: Point }[] = []
  for (const source of ['osm', 'digital'] as const) {
    const known = roads.filter((road) => road.source === source)
    const network = networkAlong(known, route)
    if (!network) continue
    const read = armsOf(network.waypoint, route)
    const onOtherLevels = known.filter((road) =>
      [...network.roads].every((one) => isGradeSeparated(one.grade, road.grade)),
    )
    found.push({ ...read, passing: [...read.passing, ...onOtherLevels.flatMap(bearingsOfPassing)] })
  }
  const distinct = withoutRepeats(found.flatMap((one) => one.arms))
  const roadIn = distinct.find(({ isIn }) => isIn)
  const roadOut = distinct.find(({ isOut }) => isOut)
  const isOpen = (arm: JunctionArm) =>
    arm !== roadIn &&
    arm !== roadOut &&
    (mayBeOwn(arm, roadIn, route.before) || mayBeOwn(arm, roadOut, route.after))
  return {
    place: found[0]?.place ?? { x: 0, y: 0 },
    arms: distinct.filter((arm) => !isOpen(arm)),
    roadIn,
    roadOut,
    passing: [
      ...found.flatMap(({ passing }) => passing),
      ...distinct.filter(isOpen).map(({ bearing }) => bearing),
    ],
  }
}
