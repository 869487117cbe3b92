import type { Point } from '@/model/elements'
import { bearingOf, normalizeBearing } from '../bearings'
import type { Side, SideRoad } from './draftRoads'

const HAIRPIN_DEG = 32
/** Roads closer than this in direction are one to the crew. */
const SAME_ROAD_DEG = 6
/** Drawn any narrower, the branches of a fork look like one road; the crew needs the way out most. */
const FORK_DEG = 22
const SIDE_ROADS_DEG = 14

/** Turns a point with north up so that the direction of arrival is up. */
export function rotateByCap({ x, y }: Point, heading: number): Point {
  const angle = (heading * Math.PI) / 180
  const [sin, cos] = [Math.sin(angle), Math.cos(angle)]
  return { x: x * cos + y * sin, y: y * cos - x * sin }
}

/**
 * The heading by which a road is turned. Drawn to scale, a hairpin would lie on the way in, so it is opened to its
 * side. Who really turns back drives there, and has no side.
 */
export function headingOffWayIn(end: Point, heading: number, side?: Side): number {
  const toTheRight = 180 - bearingOf(rotateByCap(end, heading))
  const fromWayIn = Math.abs(toTheRight)
  if (fromWayIn >= HAIRPIN_DEG || (fromWayIn < SAME_ROAD_DEG && !side)) return heading
  const isRight = side ? side === 'right' : toTheRight > 0
  return heading + (isRight ? HAIRPIN_DEG : -HAIRPIN_DEG) - toTheRight
}

/** The headings by which side roads are turned, so that the way out stands clear of them and they of each other. */
export function headingsOfSideRoads(
  roads: readonly SideRoad[],
  heading: number,
  wayOut: Point | undefined,
): Map<SideRoad, number> {
  const headings = new Map(
    roads.map((road) => [road, road.start ? heading : headingOffWayIn(road.end, heading)]),
  )
  if (!wayOut) return headings
  const fromWayOut = roads
    .filter(({ start }) => !start)
    .map((road) => {
      const turn = normalizeBearing(bearingOf(rotateByCap(road.end, headings.get(road)!)) - bearingOf(wayOut))
      return { road, side: turn < 180 ? 1 : -1, gap: Math.min(turn, 360 - turn) }
    })
    .sort((a, b) => a.gap - b.gap)
  for (const side of [1, -1]) {
    let before = -Infinity
    let drawn = FORK_DEG - SIDE_ROADS_DEG
    for (const { road, gap } of fromWayOut.filter((other) => other.side === side)) {
      if (gap - before > SAME_ROAD_DEG) drawn = Math.max(gap, drawn + SIDE_ROADS_DEG)
      headings.set(road, headings.get(road)! - side * (drawn - gap))
      before = gap
    }
  }
  return headings
}
