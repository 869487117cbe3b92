import { KM_PER_MILE } from '@/constants'
import type { FilePoint } from '@/serializers/trackImport/importPoint'
import { passNumbers, roundedKey } from '@/serializers/trackImport/passNumbers'
import { placesAlong } from '@/utils/route/track/placesAlong'

/**
 * The waypoints with the pass of the track on which each stands, as its distance in the roadbook tells. That holds
 * only where the last one is as far as the track is long: elsewhere the odometer is reset on the way.
 */
export function withPassesByDistance(
  track: readonly FilePoint[],
  waypoints: readonly FilePoint[],
  distances: ReadonlyMap<FilePoint, number>,
  units?: string,
): readonly FilePoint[] {
  const kmTo = (waypoint: FilePoint | undefined) =>
    (distances.get(waypoint!) ?? NaN) * (units === 'statute' ? KM_PER_MILE : 1)
  const points = track.map(({ point }) => point)
  const places = placesAlong(points)
  const length = places.at(-1) ?? 0
  if (!(Math.abs(kmTo(waypoints.at(-1)) - length) < 0.02 + length / 1000)) return waypoints

  const pointsAt = new Map<string, number[]>(waypoints.map(({ point }) => [roundedKey(point), []]))
  points.forEach((point, index) => pointsAt.get(roundedKey(point))?.push(index))
  const numbers = passNumbers(points)
  return waypoints.map((waypoint) => {
    const km = kmTo(waypoint)
    const there = pointsAt.get(roundedKey(waypoint.point))!
    if (there.length < 2 || Number.isNaN(km)) return waypoint
    const apart = (index: number) => Math.abs(places[index]! - km)
    return { ...waypoint, pass: numbers[there.reduce((a, b) => (apart(b) < apart(a) ? b : a))] }
  })
}
