import type { Point } from '@/model/elements'
import { nearestPlace } from '../roads/northUp'
import type { MappedRoad } from './mappedRoads'
import { distanceBetween, isSamePlace, pathLength } from './paths'
import { isGradeSeparated } from './roadGrade'

/** Roads that meet have the same point there; vector tiles round it. */
const TOUCH_METERS = 0.5
/** Places this close are one: a road that touches two of them meets them once. */
const NODE_METERS = 1
/** In radians: stretches that turn less do not cross. */
const LEAST_TURN = 0.005

/** Where roads meet or end, or where the map only begins a new piece of the same road. */
export interface Node {
  place: Point
  exits: Exit[]
}

/** A piece of road, as one leaves a node on it, up to the next node. */
export interface Exit {
  road: MappedRoad
  line: Point[]
  to: Node
  /** The same piece, seen from there. */
  back: Exit
  /** Cars only come from there. */
  isEntrance: boolean
}

/** A map cuts its roads at bridges and speed limits too. */
export const isJunction = ({ exits }: Node): boolean => exits.length > 2

const endsOf = ({ line }: MappedRoad): Point[] => [line[0]!, line.at(-1)!]

/** Where two stretches cross, if they do. */
function crossing(a: Point, b: Point, c: Point, d: Point): Point | undefined {
  const abX = b.x - a.x
  const abY = b.y - a.y
  const cdX = d.x - c.x
  const cdY = d.y - c.y
  const turn = abX * cdY - abY * cdX
  const along = ((c.x - a.x) * cdY - (c.y - a.y) * cdX) / turn
  const across = ((c.x - a.x) * abY - (c.y - a.y) * abX) / turn
  if (!(along >= 0 && along <= 1 && across >= 0 && across <= 1)) return undefined
  // One goes on as the other, or they lie on one line.
  if (Math.abs(turn) <= LEAST_TURN * Math.hypot(abX, abY) * Math.hypot(cdX, cdY)) return undefined
  return { x: a.x + along * abX, y: a.y + along * abY }
}

function crossings({ line }: MappedRoad, other: MappedRoad): Point[] {
  const places: Point[] = []
  for (let i = 1; i < line.length; i++)
    for (let j = 1; j < other.line.length; j++) {
      const place = crossing(line[i - 1]!, line[i]!, other.line[j - 1]!, other.line[j]!)
      if (place) places.push(place)
    }
  return places
}

/** Where one can drive from one road onto the other: a bridge only passes over it, unless they share a point. */
function meetings(a: MappedRoad, b: MappedRoad): Point[] {
  if (isGradeSeparated(a.grade, b.grade))
    return a.line.filter((point) => b.line.some((other) => isSamePlace(point, other)))
  const touching = (ends: Point[], { line }: MappedRoad) =>
    ends.filter((end) => nearestPlace(line, end).distance <= TOUCH_METERS)
  return [...touching(endsOf(a), b), ...touching(endsOf(b), a), ...crossings(a, b)]
}

/** The roads of one map, each with those that it meets and where. */
export type Meetings = ReadonlyMap<MappedRoad, ReadonlyMap<MappedRoad, Point[]>>

export function findMeetings(roads: readonly MappedRoad[]): Meetings {
  const found = new Map(roads.map((road) => [road, new Map<MappedRoad, Point[]>()]))
  roads.forEach((road, i) => {
    for (const other of roads.slice(i + 1)) {
      const places = meetings(road, other)
      if (!places.length) continue
      found.get(road)!.set(other, places)
      found.get(other)!.set(road, places)
    }
  })
  return found
}

/** A road with all those that one can reach from it. */
export function reachable(road: MappedRoad, met: Meetings): Set<MappedRoad> {
  const roads = new Set([road])
  for (const one of roads) for (const other of met.get(one)!.keys()) roads.add(other)
  return roads
}

/** The roads as a network. Gives back where each of them passes the waypoint most closely. */
export function roadNetwork(roads: ReadonlySet<MappedRoad>, met: Meetings): Node[] {
  const nodes: Node[] = []
  const nodeAt = (place: Point, known = nodes): Node => {
    const there = known.find((node) => distanceBetween(node.place, place) <= NODE_METERS)
    if (there) return there
    const node = { place, exits: [] }
    nodes.push(node)
    return node
  }
  const cuts = [...roads].map((road) => {
    const places = [...endsOf(road), ...[...met.get(road)!.values()].flat()]
    return { road, nodes: places.map((place) => nodeAt(place)) }
  })
  return cuts.map(({ road, nodes: own }) => {
    // Not a node of another road, which may pass there on a bridge.
    const here = nodeAt(nearestPlace(road.line).place, own)
    connect(road, [...own, here])
    return here
  })
}

/** All nodes of a network. */
export function nodesFrom(start: Node): Node[] {
  const nodes = new Set([start])
  for (const { exits } of nodes) for (const { to } of exits) nodes.add(to)
  return [...nodes]
}

/** Cuts a road at its nodes. */
function connect(road: MappedRoad, nodes: Node[]): void {
  const { line } = road
  const [first, last, ...inner] = nodes as [Node, Node, ...Node[]]
  const cuts = [...new Set(inner)]
    .filter((node) => node !== first && node !== last)
    .map((node) => {
      const { place, next } = nearestPlace(line, node.place)
      return { node, next, along: distanceBetween(line[next - 1]!, place) }
    })
    .sort((a, b) => a.next - b.next || a.along - b.along)
  let [from, begin] = [first, 1]
  for (const { node, next } of [...cuts, { node: last, next: line.length - 1 }]) {
    const piece = [from.place, ...line.slice(begin, next), node.place]
    begin = next
    if (node === from && pathLength(piece) <= 2 * NODE_METERS) continue
    const there = { road, line: piece, to: node, isEntrance: false } as Exit
    const back: Exit = { road, line: piece.toReversed(), to: from, back: there, isEntrance: road.isOneWay }
    there.back = back
    from.exits.push(there)
    node.exits.push(back)
    from = node
  }
}
