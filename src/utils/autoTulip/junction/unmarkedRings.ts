import type { Point } from '@/model/elements'
import { normalizeBearing } from '../bearings'
import type { MappedRoad } from './mappedRoads'
import { bearingAfter, distanceBetween, pathLength, pointsAlong } from './paths'
import { findMeetings, nodesFrom, reachable, roadNetwork, type Exit } from './roadNetwork'
import { fitCircle, LARGEST_RADIUS_METERS } from './roundabout'
import { pathOf, toJunction, type Drive } from './drives'

/** A square of one-way streets is off by more, a ring that is drawn with six corners by less. */
const ROUND = 0.12
/** Small ones are drawn with few points. */
const ROUND_METERS = 1.8
/** Many points stand for a loop, however few the map has drawn. */
const POINTS = 36

/** How far one turns to the right from a way into the next piece of road, 0 to 360; back is 0. */
function turnInto(way: Drive, next: Exit): number {
  // At a tile's edge, pieces may be too short to have a direction.
  const [back, onwards] = [pathOf(way.slice(-5)).reverse(), pathOf(toJunction(next))]
  return normalizeBearing((bearingAfter(onwards, 5) ?? 0) - (bearingAfter(back, 5) ?? 0))
}

/** The loop that one drives by always turning to the same side, if it comes back to where it began. */
function loopFrom(start: Exit, side: 1 | -1): Drive | undefined {
  const loop = [start]
  for (let length = 0; length < 2 * Math.PI * LARGEST_RADIUS_METERS;) {
    const here = loop.at(-1)!
    length += pathLength(here.line)
    const next = here.to.exits
      .filter((exit) => exit.road.isOneWay && !exit.isEntrance)
      .sort((a, b) => side * (turnInto(loop, a) - turnInto(loop, b)))[0]
    if (next === start) return loop
    if (!next || loop.includes(next)) return undefined
    loop.push(next)
  }
  return undefined
}

function isRound(loop: Drive): boolean {
  const path = pathOf(loop)
  const points = pointsAlong(path, pathLength(path) / POINTS, Infinity)
  const circle = fitCircle(points)
  if (!circle) return false
  const { center, radius } = circle
  const offAt = (point: Point) => Math.abs(distanceBetween(point, center) - radius)
  return points.every((point) => offAt(point) < Math.max(ROUND * radius, ROUND_METERS))
}

/** Two carriageways with two ways through their median make a loop too. */
const isOneRoad = ([first, ...others]: Drive): boolean =>
  others.every(({ road }) => road.roadClass === first?.road.roadClass)

/** The roads with their roundabouts marked, for a map that does not tell them: round loops of one-way road. */
export function markRings(roads: readonly MappedRoad[]): MappedRoad[] {
  const met = findMeetings(roads)
  const ring = new Set<Exit>()
  const pieces = new Set<Exit>()
  for (const road of roads.filter(({ isOneWay }) => isOneWay)) {
    if ([...pieces].some((piece) => piece.road === road)) continue
    const exits = nodesFrom(roadNetwork(reachable(road, met), met)[0]!).flatMap((node) => node.exits)
    for (const exit of exits) if (exit.road.isOneWay && !exit.isEntrance) pieces.add(exit)
  }
  for (const piece of pieces)
    for (const side of [1, -1] as const) {
      const loop = ring.has(piece) ? undefined : loopFrom(piece, side)
      if (loop && isOneRoad(loop) && isRound(loop)) loop.forEach((exit) => ring.add(exit))
    }
  return [
    ...roads.filter(({ isOneWay }) => !isOneWay),
    ...[...pieces].map((piece) => ({ ...piece.road, line: piece.line, isRing: ring.has(piece) })),
  ]
}
