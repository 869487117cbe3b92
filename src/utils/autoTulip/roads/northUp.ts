import type { Point } from '@/model/elements'
import type { Position } from '@/utils/route/track/greatCircle'
import { EARTH_RADIUS_METERS } from '@/utils/route/trackDistance/haversineDistance'

const RADIANS = Math.PI / 180

/** Metres from the junction, x to the east and y to the south. Good for some hundred metres around it. */
export function northUpMeters({ lat, lon }: Position, junction: Position): Point {
  const east = (lon - junction.lon) * RADIANS * EARTH_RADIUS_METERS
  return {
    x: east * Math.cos(junction.lat * RADIANS),
    y: (junction.lat - lat) * RADIANS * EARTH_RADIUS_METERS,
  }
}

/** The position of such a place. */
export function positionOf({ x, y }: Point, junction: Position): Position {
  const east = x / (RADIANS * EARTH_RADIUS_METERS * Math.cos(junction.lat * RADIANS))
  return { lat: junction.lat - y / (RADIANS * EARTH_RADIUS_METERS), lon: junction.lon + east }
}

/** The place on a line that lies nearest to a point, the origin unless one is given. */
export function nearestPlace(
  line: readonly Point[],
  { x, y }: Point = { x: 0, y: 0 },
): { place: Point; next: number; distance: number } {
  let nearest = { place: line[0]!, next: 1, distance: Infinity }
  for (let next = 1; next < line.length; next++) {
    const [a, b] = [line[next - 1]!, line[next]!]
    const [dx, dy] = [b.x - a.x, b.y - a.y]
    const along = Math.min(1, Math.max(0, ((x - a.x) * dx + (y - a.y) * dy) / (dx * dx + dy * dy || 1)))
    const [east, south] = [a.x + along * dx, a.y + along * dy]
    const distance = Math.hypot(east - x, south - y)
    if (distance < nearest.distance) nearest = { place: { x: east, y: south }, next, distance }
  }
  return nearest
}

export const distanceToLine = (line: readonly Point[], point?: Point): number =>
  nearestPlace(line, point).distance
