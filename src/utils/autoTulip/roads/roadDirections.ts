import type { Point } from '@/model/elements'
import { bearingOf } from '../bearings'
import { northUpMeters, type Position } from './northUp'

/** A nearer point of the road would tell its drawing's jitter rather than its direction. */
const LOOK_AHEAD_METERS = 10
/** Less road than this beyond the junction is a waypoint that lies beside the road's end. */
const STUB_METERS = 5

const distanceBetween = (a: Point, b: Point): number => Math.hypot(b.x - a.x, b.y - a.y)

/** Where the road passes the origin, and the index of the point after that. */
function nearestPlace(line: readonly Point[]): { place: Point; next: number; distance: number } {
  let nearest = { place: line[0]!, next: 1, distance: Infinity }
  for (let next = 1; next < line.length; next++) {
    const [a, b] = [line[next - 1]!, line[next]!]
    const [dx, dy] = [b.x - a.x, b.y - a.y]
    const along = Math.min(1, Math.max(0, -(a.x * dx + a.y * dy) / (dx * dx + dy * dy || 1)))
    const place = { x: a.x + along * dx, y: a.y + along * dy }
    const distance = Math.hypot(place.x, place.y)
    if (distance < nearest.distance) nearest = { place, next, distance }
  }
  return nearest
}

/** The first of the points that tells a direction, or the last; undefined where next to no road is left. */
function lookAhead(place: Point, points: readonly Point[]): number | undefined {
  const target = points.find((point) => distanceBetween(place, point) >= LOOK_AHEAD_METERS) ?? points.at(-1)
  if (!target || distanceBetween(place, target) < STUB_METERS) return undefined
  return bearingOf({ x: target.x - place.x, y: target.y - place.y })
}

/**
 * How near a road passes a junction, and at which bearings it leaves: first onwards and then back along
 * its points, or only one of them where it ends. They are measured where the road passes, as a
 * waypoint may lie beside it.
 */
export function roadDirections(
  points: readonly Position[],
  junction: Position,
): { distance: number; onwards?: number; back?: number } {
  const line = points.map((point) => northUpMeters(point, junction))
  if (line.length < 2) return { distance: Infinity }
  const { place, next, distance } = nearestPlace(line)
  return {
    distance,
    onwards: lookAhead(place, line.slice(next)),
    back: lookAhead(place, line.slice(0, next).reverse()),
  }
}
