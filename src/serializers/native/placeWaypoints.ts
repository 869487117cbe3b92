import type { Waypoint } from '@/model/types'
import type { Reading } from './forms'

/** Also false for a position that the file lacks. */
function isPlaced({ lat, lon }: Partial<Record<'lat' | 'lon', number | null>>): boolean {
  return lat != null && lon != null && Math.abs(lat) <= 90 && Math.abs(lon) <= 360
}

/**
 * Numbers the waypoints by their place in the route. One without a readable position keeps what is drawn
 * on it and stands where its neighbour does, so that the length of the track is right.
 */
export function placeWaypoints(waypoints: readonly Waypoint[], reading: Reading): void {
  let last = waypoints.find(isPlaced)
  waypoints.forEach((waypoint, index) => {
    if (waypoint.waypointid !== index) waypoint.waypointid = index
    if (isPlaced(waypoint)) last = waypoint
    else {
      waypoint.lat = last?.lat ?? 0
      waypoint.lon = last?.lon ?? 0
      reading.skipped++
    }
  })
}
