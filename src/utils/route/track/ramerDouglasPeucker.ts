import type { Position } from './greatCircle'

/** Distance in plain degrees from a point to the endless line through two others. */
export function findPerpendicularDistance(p: Position, a: Position, b: Position): number {
  if (a.lon === b.lon) return Math.abs(p.lon - a.lon)
  const slope = (b.lat - a.lat) / (b.lon - a.lon)
  return Math.abs(slope * (p.lon - a.lon) - (p.lat - a.lat)) / Math.sqrt(slope * slope + 1)
}

/** How far a point lies beyond either end of a stretch; from the ends themselves where they are one place. */
function findOvershoot(p: Position, a: Position, b: Position): number {
  const x = b.lon - a.lon
  const y = b.lat - a.lat
  const length = Math.sqrt(x * x + y * y)
  if (!length) return Math.hypot(p.lon - a.lon, p.lat - a.lat)
  const along = ((p.lon - a.lon) * x + (p.lat - a.lat) * y) / length
  return Math.max(-along, along - length)
}

type Measure = (p: Position, a: Position, b: Position) => number

/** The inner point with the greatest measure above the tolerance, or -1. */
function findFarthest(
  points: readonly Position[],
  first: number,
  last: number,
  tolerance: number,
  measure: Measure,
): number {
  const start = points[first]!
  const end = points[last]!
  let farthest = -1
  let greatest = tolerance
  for (let i = first + 1; i < last; i++) {
    const distance = measure(points[i]!, start, end)
    if (distance <= greatest) continue
    greatest = distance
    farthest = i
  }
  return farthest
}

/**
 * The points that a line needs to keep its shape within a tolerance in degrees, and the kept ones.
 * A line is endless, so a road out and back, or one that overshoots on a straight, lies on it all
 * the way: such a stretch is split where it turns.
 */
function simplify<P extends Position>(
  points: P[],
  toleranceOf: (start: Position, end: Position) => number,
  isKept: (point: P) => boolean,
): P[] {
  if (points.length < 3) return points
  const kept = new Uint8Array(points.length)
  let free = 0
  for (let i = 1; i < points.length - 1; i++) {
    kept[i] = isKept(points[i]!) ? 1 : 0
    free += 1 - kept[i]!
  }
  if (!free) return points

  kept[0] = kept[points.length - 1] = 1
  const ranges = [0, points.length - 1]
  while (ranges.length) {
    const last = ranges.pop()!
    const first = ranges.pop()!
    if (last - first < 2) continue
    const tolerance = toleranceOf(points[first]!, points[last]!)
    let split = findFarthest(points, first, last, tolerance, findPerpendicularDistance)
    if (split < 0) split = findFarthest(points, first, last, tolerance, findOvershoot)
    if (split < 0) continue
    kept[split] = 1
    ranges.push(first, split, split, last)
  }
  return points.filter((_, index) => kept[index])
}

/** Latitude and longitude as shortest decimal texts, by which protected positions are named. */
export function positionKey({ lat, lon }: Position): string {
  return `${lat},${lon}`
}

/** Simplifies a line; its ends and the protected positions survive. */
export function ramerDouglasPeucker<P extends Position>(
  points: P[],
  tolerance: number,
  protectedKeys: ReadonlySet<string>,
): P[] {
  return simplify(
    points,
    () => tolerance,
    (point) => protectedKeys.size > 0 && protectedKeys.has(positionKey(point)),
  )
}

/** What a stretch may leave its recording by, as a share of its length ... */
const BEND = 0.007
/** ... though never less than this share of the tolerance, or each waver of a receiver would stay. */
const WAVER = 0.2

/**
 * Simplifies a route; its ends and the shown points survive. Where a road winds, stretches are short, and each that
 * cuts off a bend within the tolerance would make the road shorter: it keeps its length and its directions there.
 */
export function ramerDouglasPeuckerWaypoints<P extends Position & { show?: boolean }>(
  points: P[],
  tolerance: number,
): P[] {
  const toleranceOf = (start: Position, end: Position) =>
    Math.min(
      tolerance,
      Math.max(WAVER * tolerance, BEND * Math.hypot(end.lat - start.lat, end.lon - start.lon)),
    )
  return simplify(points, toleranceOf, (point) => !!point.show)
}
