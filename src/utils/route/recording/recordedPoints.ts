import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { Waypoint } from '@/model/types'
import { metresBetween } from '@/utils/gps/geometry'

/** One position of the GPS receiver; metres above sea level, null for unknown. */
export interface RecordedPoint {
  lat: number
  lon: number
  ele: number | null
}

/** Degrees: about a centimetre. */
const COINCIDENT_EPSILON = 1e-7
/** Metres without track points before a marked waypoint: one beside it turns noise into a false tulip angle. */
const WAYPOINT_CLEARANCE_M = 25

export function buildRecordedWaypoint(point: RecordedPoint, show: boolean, index: number): Waypoint {
  const { lat, lon, ele } = point
  return { ...getEmptyWaypoint(), lat, lon, ele: ele ?? null, show, waypointid: index }
}

export function appendRecordedTrackPoint(waypoints: Waypoint[], point: RecordedPoint): void {
  waypoints.push(buildRecordedWaypoint(point, false, waypoints.length))
}

/** Adds a roadbook entry at the end of the track and clears the track points just before it. */
export function markRecordedWaypoint(
  waypoints: Waypoint[],
  point: RecordedPoint,
  clearance = WAYPOINT_CLEARANCE_M,
): 'unchanged' | 'added' | 'added-cleared' {
  const last = waypoints.at(-1)
  const sameSpot = (a: number, b: number) => Math.abs(a - b) < COINCIDENT_EPSILON
  if (last?.show && sameSpot(last.lat, point.lat) && sameSpot(last.lon, point.lon)) return 'unchanged'

  const before = waypoints.length
  const isNear = (waypoint: Waypoint) => metresBetween(waypoint, point) <= clearance
  for (let end = last; end && !end.show && isNear(end); end = waypoints.at(-1)) waypoints.pop()
  const cleared = waypoints.length < before
  waypoints.push(buildRecordedWaypoint(point, true, waypoints.length))
  return cleared ? 'added-cleared' : 'added'
}
