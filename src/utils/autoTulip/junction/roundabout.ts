import type { Point } from '@/model/elements'
import { angularDiff, directionOf } from '../bearings'
import { distanceToLine } from '../roads/northUp'
import { DRAFTED_REACH } from '../tracing/encodeCurve'
import { courseOf, type JunctionArm } from './junctionArm'
import type { MappedRoad } from './mappedRoads'
import { bearingAfter, pointsAlong } from './paths'
import { findMeetings, nodesFrom, reachable, roadNetwork, type Node } from './roadNetwork'
import { bearingsOf, type RouteAround } from './routeAround'
import { driveAlong, pathOf } from './drives'
import { withoutRepeats } from './withoutRepeats'

/** How near the waypoint a roundabout must pass. */
const ROUNDABOUT_PROXIMITY_M = 25
/** Two lanes of one road lie this far apart in direction where they reach the ring. */
const SAME_LEG_DEG = 25
/** A road that ends this close to the ring ends on it. */
const RING_TOLERANCE_METERS = 12
/** Beyond the ring, the lanes of a road have come together. */
export const LANES_METERS = 45
const LANES_DEG = 70
export const LARGEST_RADIUS_METERS = 150

export interface Ring {
  center: Point
  radius: number
}

/** The circle that lies nearest to the points, of which often only an arc is known. */
export function fitCircle(points: readonly Point[]): Ring | undefined {
  const mean = (of: (point: Point) => number) =>
    points.reduce((sum, point) => sum + of(point), 0) / points.length
  const middle = { x: mean(({ x }) => x), y: mean(({ y }) => y) }
  const [u, v] = [(point: Point) => point.x - middle.x, (point: Point) => point.y - middle.y]
  const [uu, vv, uv] = [mean((p) => u(p) ** 2), mean((p) => v(p) ** 2), mean((p) => u(p) * v(p))]
  const [a, b] = [
    mean((p) => u(p) * (u(p) ** 2 + v(p) ** 2)) / 2,
    mean((p) => v(p) * (u(p) ** 2 + v(p) ** 2)) / 2,
  ]
  const scale = uu * vv - uv * uv
  if (!(scale > 1e-6)) return undefined
  const [x, y] = [(a * vv - b * uv) / scale, (b * uu - a * uv) / scale]
  const radius = Math.sqrt(x * x + y * y + uu + vv)
  return radius <= LARGEST_RADIUS_METERS
    ? { center: { x: middle.x + x, y: middle.y + y }, radius }
    : undefined
}

/** The roundabout at the waypoint, which may lie on it or in its middle. */
export function ringAt(roads: readonly MappedRoad[]): Ring | undefined {
  const pieces = roads.filter(({ isRing }) => isRing)
  const met = findMeetings(pieces)
  for (const piece of pieces.toSorted((a, b) => distanceToLine(a.line) - distanceToLine(b.line))) {
    const ring = fitCircle([...reachable(piece, met)].flatMap(({ line }) => line))
    const isAround = ring && Math.hypot(ring.center.x, ring.center.y) < ring.radius
    if (isAround || distanceToLine(piece.line) <= ROUNDABOUT_PROXIMITY_M) return ring
  }
  return undefined
}

const from = (origin: Point, path: readonly Point[]): Point[] =>
  path.map(({ x, y }) => ({ x: x - origin.x, y: y - origin.y }))

/** The route as it would be if it crossed the ring straight through its centre; undefined if it never touches it. */
export function routeThrough({ center, radius }: Ring, route: RouteAround): RouteAround | undefined {
  const beyond = (path: readonly Point[]) => {
    const steps = from(center, pointsAlong(path, 2, Infinity))
    const isWithin = (meters: number) => (place: Point) => Math.hypot(place.x, place.y) <= radius + meters
    // The route may come back to the roundabout.
    const away = steps.findIndex((place) => !isWithin(LANES_METERS)(place))
    const last = steps.slice(0, away < 0 ? undefined : away).findLastIndex(isWithin(RING_TOLERANCE_METERS))
    return { touches: last >= 0, path: [{ x: 0, y: 0 }, ...steps.slice(last + 1)] }
  }
  const [before, after] = [beyond(route.before), beyond(route.after)]
  if (!before.touches && !after.touches) return undefined
  return { before: before.path, after: after.path, ...bearingsOf(before.path, after.path) }
}

/** The roundabout as one node, which its roads leave from the centre. */
function ringNode(roads: readonly MappedRoad[]): Node {
  const place = { x: 0, y: 0 }
  const ring = roads.find(({ isRing }) => isRing)
  const met = findMeetings(roads)
  const onRing = (ring ? nodesFrom(roadNetwork(reachable(ring, met), met)[0]!) : []).filter((node) =>
    node.exits.some(({ road }) => road.isRing),
  )
  // Whoever has left the ring does not go on over it.
  for (const node of onRing) node.exits = node.exits.filter(({ road }) => !road.isRing)
  const exits = onRing.flatMap((node) => node.exits)
  return { place, exits: exits.map((exit) => ({ ...exit, line: [place, ...exit.line] })) }
}

/** The roads that leave a roundabout, drawn as straight spokes. `roads` lie around its centre. */
export function roundaboutArms(roads: readonly MappedRoad[], radius: number, route: RouteAround) {
  const node = ringNode(roads)
  const [into, out] = (['before', 'after'] as const).map((part) => driveAlong(node, route, part)?.drive[0])
  const arms = node.exits.map((exit): JunctionArm => {
    // Close to the ring, lanes of one road lead to different sides of it.
    const path = pathOf(courseOf(exit, LANES_DEG))
    const bearing = bearingAfter(path, radius + LANES_METERS) ?? 0
    const { x, y } = directionOf(bearing)
    const end = { x: x * DRAFTED_REACH, y: y * DRAFTED_REACH }
    const { road, isEntrance } = exit
    const curve = { end, handles: [], typeId: road.typeId }
    const own = { isIn: exit === into, isOut: exit === out }
    return { ...road, path, start: node.place, bearing, startBearing: bearing, curve, isEntrance, ...own }
  })
  const isSameLeg = (arm: JunctionArm, other: JunctionArm) =>
    angularDiff(arm.bearing, other.bearing) <= SAME_LEG_DEG
  const legs = withoutRepeats(arms, isSameLeg)
  const legOf = (arm: JunctionArm | undefined) =>
    arm && legs.find((leg) => leg === arm || isSameLeg(leg, arm))
  return {
    place: node.place,
    arms: legs,
    roadIn: legOf(arms.find(({ isIn }) => isIn)),
    roadOut: legOf(arms.find(({ isOut }) => isOut)),
  }
}
