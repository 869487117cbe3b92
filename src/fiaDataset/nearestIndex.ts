import { greatCircleDistance } from '../utils/route/track/greatCircle'
import { EARTH_RADIUS_METERS, haversineDistance } from '../utils/route/trackDistance/haversineDistance'
import type { TrackPosition } from '../utils/route/trackDistance/trackData'

/** Points before and after the expected one that are looked at first. */
const WINDOW = 60
/** Metres within which a point there is the note's own. */
const NEAR = 50
/** Metres to a degree of latitude, at least. */
const DEGREE = 111_000

/** Kilometres from the first point to each. */
export function cumulativeKm(points: readonly TrackPosition[]): number[] {
  let km = 0
  return points.map(({ lat, lon }, i) => {
    const before = points[i - 1]
    if (before) km += greatCircleDistance(before.lat, before.lon, lat, lon, EARTH_RADIUS_METERS) / 1000
    return km
  })
}

/** The point nearest to a distance along the way. */
export function indexAtKm(cumulative: readonly number[], km: number): number {
  let [from, to] = [0, cumulative.length - 1]
  while (from < to) {
    const middle = (from + to) >> 1
    if (cumulative[middle]! < km) from = middle + 1
    else to = middle
  }
  return from > 0 && km - cumulative[from - 1]! < cumulative[from]! - km ? from - 1 : from
}

function nearestBetween(
  points: readonly TrackPosition[],
  { lat, lon }: TrackPosition,
  from: number,
  to: number,
) {
  const nearest = { index: from, metres: Infinity }
  for (let index = from; index <= to; index++) {
    const point = points[index]!
    if (Math.abs(point.lat - lat) * DEGREE > nearest.metres) continue
    const metres = haversineDistance({ lat, lng: lon }, { lat: point.lat, lng: point.lon })
    if (metres < nearest.metres) Object.assign(nearest, { index, metres })
  }
  return nearest
}

/** Of the points that lie exactly there, the one nearest to the expected point; -1 for none. */
function indexOfPosition(
  points: readonly TrackPosition[],
  { lat, lon }: TrackPosition,
  expected: number,
): number {
  let found = -1
  for (let i = 0; i < points.length; i++) {
    if (points[i]!.lat !== lat || points[i]!.lon !== lon) continue
    if (found < 0 || Math.abs(i - expected) < Math.abs(found - expected)) found = i
  }
  return found
}

/**
 * The point of a section that a note belongs to. Where the route passes a place twice, the note's distance
 * tells which time is meant.
 */
export function nearestIndex(
  points: readonly TrackPosition[],
  cumulative: readonly number[],
  location: TrackPosition,
  km: number,
): number {
  const last = points.length - 1
  const expected = Number.isFinite(km) ? indexAtKm(cumulative, km) : 0
  const exact = indexOfPosition(points, location, expected)
  if (exact >= 0) return exact
  if (Number.isFinite(km)) {
    const around = [Math.max(0, expected - WINDOW), Math.min(last, expected + WINDOW)] as const
    const near = nearestBetween(points, location, ...around)
    if (near.metres < NEAR) return near.index
  }
  return nearestBetween(points, location, 0, last).index
}
