import type { Point } from '@/model/elements'
import { bearingOf } from '../bearings'
import { nearestPlace } from '../roads/northUp'
import { ownArm, sideArm, type JunctionArm } from './junctionArm'
import type { MappedRoad } from './mappedRoads'
import { networkAlong } from './networkAlong'
import { bearingAfter, pathLength } from './paths'
import { isGradeSeparated } from './roadGrade'
import { isJunction, type Exit, type Node } from './roadNetwork'
import { REACH_METERS, type RouteAround } from './routeAround'
import { pathOf, routeDrives, toJunction, type Drive } from './routeDrives'
import { withoutRepeats } from './withoutRepeats'

/** Roads that leave the route farther from the waypoint belong to another junction. */
const JUNCTION_METERS = 20
/** The same where the way leads over the strip between two carriageways, or round an island. */
const MEDIAN_METERS = 35
/** Where a road forks at its very mouth, its branches leave the junction. */
const MOUTH_METERS = 12
/** A shorter end is a waypoint that lies beside the road's end. */
const MIN_ARM_METERS = 5

/** The nodes of a drive that belong to the junction: those near the waypoint. */
function nodesAlong(drive: Drive): Node[] {
  const nodes: Node[] = []
  let length = 0
  for (const { line, to } of drive) {
    length += pathLength(line)
    if (length > JUNCTION_METERS) break
    nodes.push(to)
  }
  return nodes
}

/** A one-way road passes: as a rule one of two carriageways. */
const isOnCarriageway = ({ exits }: Node): boolean => exits.filter(({ road }) => road.isOneWay).length > 1

/** The nodes of the junction, each with the place where one leaves the route to get there. */
function nodesOfJunction(origin: Node, out: Drive): Map<Node, Point> {
  const onRoute = [origin, ...nodesAlong(out).filter(isJunction)]
  const nodes = new Map<Node, Point>()
  let before = origin
  for (const node of onRoute) {
    // The two carriageways are one road to the crew.
    const isFarSide = node !== origin && isOnCarriageway(before) && isOnCarriageway(node)
    nodes.set(node, isFarSide ? nodes.get(before)! : node.place)
    before = node
  }
  /** Where two ways from the junction come together soon, it has an island. */
  const ends = new Map<Node, Exit>()
  for (const node of onRoute)
    for (const exit of node.exits) {
      const link = toJunction(exit, nodes)
      const { to, back } = link.at(-1)!
      const length = pathLength(pathOf(link))
      if (nodes.has(to) || !isJunction(to) || length > MEDIAN_METERS) continue
      const isMedian = !exit.road.isOneWay && isOnCarriageway(node) && isOnCarriageway(to)
      const isIsland = ends.has(to) && ends.get(to) !== back
      ends.set(to, back)
      if (isMedian || isIsland || length < MOUTH_METERS) nodes.set(to, node.place)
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
      const [isIn, isOut] = [into.includes(exit), out.includes(exit)]
      const isRepeated = ends.has(to) && pathLength(pathOf(link)) < MEDIAN_METERS
      if (nodes.has(to) || (isRepeated && !isIn && !isOut)) {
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
  const arms = withoutRepeats(found.flatMap((one) => one.arms))
  return {
    place: found[0]?.place ?? { x: 0, y: 0 },
    arms,
    roadIn: arms.find(({ isIn }) => isIn),
    roadOut: arms.find(({ isOut }) => isOut),
    passing: found.flatMap(({ passing }) => passing),
  }
}
