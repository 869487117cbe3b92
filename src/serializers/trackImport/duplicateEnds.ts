import { greatCircleDistance, ROADBOOK_EARTH_RADIUS_KM } from '@/utils/route/track/greatCircle'

const ENDPOINT_DUPLICATE_KM = 0.01

interface Point {
  lat: number
  lon: number
  show?: boolean
}

const distanceKm = (a: Point, b: Point) =>
  greatCircleDistance(a.lat, a.lon, b.lat, b.lon, ROADBOOK_EARTH_RADIUS_KM)

/** Tracks begin and end a few metres off their first and last waypoint: an entry there would be one too many. */
export function withoutDuplicateEnds<P extends Point>(points: readonly P[]): P[] {
  const first = points.findIndex(({ show }) => show)
  const last = points.findLastIndex(({ show }) => show)
  if (first < 0) return [...points]
  const isBeside = (entry: P) => (point: P) => distanceKm(point, entry) <= ENDPOINT_DUPLICATE_KM
  const start = points.slice(0, first).every(isBeside(points[first]!)) ? first : 0
  const end = points.slice(last + 1).every(isBeside(points[last]!)) ? last + 1 : points.length
  return points.slice(start, end)
}
