import type { Waypoint } from '@/model/types'
import type { Reading } from './forms'

/** Also false for a position that the file lacks. */
function isPlaced({ lat, lon }: Partial<Record<'lat' | 'lon', number | null>>): boolean {
  return lat != null && lon != null && Math.abs(lat) <= 90 && Math.abs(lon) <= 360
}

/**
 * Numbers the waypoints by their place in the route. One without a readable position keeps what is drawn
 * on it and stands where the track goes on: all others then keep their headings and distances.
 */
export function placeWaypoints(waypoints: readonly Waypoint[], reading: Reading): void {
  let next = waypoints.findLast(isPlaced)
  for (let index = waypoints.length - 1; index >= 0; index--) {
    const waypoint = waypoints[index]!
    if (waypoint.waypointid !== index) waypoint.waypointid = index
    if (isPlaced(waypoint)) {
      // Counted on across the date line.
      if (Math.abs(waypoint.lon) > 180) waypoint.lon -= 360 * Math.sign(waypoint.lon)
      next = waypoint
    } else {
      waypoint.lat = next?.lat ?? 0
      waypoint.lon = next?.lon ?? 0
      reading.skipped++
    }
  }
}
