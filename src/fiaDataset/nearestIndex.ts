import { greatCircleDistance } from '@/utils/route/track/greatCircle'
import { EARTH_RADIUS_METERS, haversineDistance } from '@/utils/route/trackDistance/haversineDistance'
import type { TrackPosition } from '@/utils/route/trackDistance/trackData'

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

/** The coordinates of a section's points, which every note is looked up in. */
export interface Coordinates {
  lats: Float64Array
  lons: Float64Array
}

export const coordinatesOf = (points: readonly TrackPosition[]): Coordinates => ({
  lats: Float64Array.from(points, ({ lat }) => lat),
  lons: Float64Array.from(points, ({ lon }) => lon),
})

/** Begins with the point where the note is expected: most others are then farther by their latitude alone. */
function nearestBetween(
  { lats, lons }: Coordinates,
  { lat, lon }: TrackPosition,
  from: number,
  to: number,
  expected: number,
): { index: number; metres: number } {
  const metresTo = (index: number) =>
    haversineDistance({ lat, lng: lon }, { lat: lats[index]!, lng: lons[index]! })
  const first = Math.max(from, Math.min(expected, to))
  const nearest = { index: first, metres: metresTo(first) }
  for (let index = from; index <= to; index++) {
    if (Math.abs(lats[index]! - lat) * DEGREE > nearest.metres) continue
    const metres = metresTo(index)
    if (metres < nearest.metres || (metres === nearest.metres && index < nearest.index))
      Object.assign(nearest, { index, metres })
  }
  return nearest
}

/** Of the points from here on that lie exactly there, the one nearest to the expected point; -1 for none. */
function indexOfPosition(
  { lats, lons }: Coordinates,
  { lat, lon }: TrackPosition,
  expected: number,
  from: number,
): number {
  let found = -1
  for (let i = lats.indexOf(lat, from); i >= 0; i = lats.indexOf(lat, i + 1))
    if (lons[i] === lon && (found < 0 || Math.abs(i - expected) < Math.abs(found - expected))) found = i
  return found
}

/**
 * The point of a section that a note belongs to, `from` being that of the note before. Where the route passes a
 * place twice, the note's distance tells which time is meant.
 */
export function nearestIndex(
  points: Coordinates,
  cumulative: readonly number[],
  location: TrackPosition,
  km: number,
  from = 0,
): number {
  const last = points.lats.length - 1
  const expected = indexAtKm(cumulative, km)
  const exact = indexOfPosition(points, location, expected, from)
  if (exact >= 0) return exact
  const searched = [
    [Math.max(from, expected - WINDOW), Math.min(last, expected + WINDOW)],
    [from, last],
  ] as const
  for (const [first, end] of searched) {
    const near = nearestBetween(points, location, first, end, expected)
    if (near.metres < NEAR) return near.index
  }
  // Out of order, or beside the route.
  return nearestBetween(points, location, 0, last, expected).index
}
