import type { Waypoint } from '@/model/types'
import { ramerDouglasPeuckerWaypoints } from './ramerDouglasPeucker'

/** Degrees, about 2.8 m: what a thinned track may leave its recording by. */
export const TRACK_THINNING_EPSILON = 25e-6

/** Hidden points that something refers to survive like the shown ones. */
function survivors(
  waypoints: readonly Waypoint[],
  tolerance: number,
  protectedUuids: ReadonlySet<string>,
): Waypoint[] {
  const points = waypoints.map((waypoint) => ({
    waypoint,
    lat: waypoint.lat,
    lon: waypoint.lon,
    show: waypoint.show || protectedUuids.has(waypoint.t_uuid),
  }))
  return ramerDouglasPeuckerWaypoints(points, tolerance).map(({ waypoint }) => waypoint)
}

/** The waypoints that a thinned route keeps, renumbered. */
export function thinTrackPoints(
  waypoints: readonly Waypoint[],
  tolerance: number,
  protectedUuids: ReadonlySet<string> = new Set(),
): Waypoint[] {
  const kept = survivors(waypoints, tolerance, protectedUuids)
  kept.forEach((waypoint, index) => (waypoint.waypointid = index))
  return kept
}

/** How many waypoints `thinTrackPoints` would keep; changes nothing. */
export function countAfterThinning(
  waypoints: readonly Waypoint[],
  tolerance: number,
  protectedUuids: ReadonlySet<string> = new Set(),
): number {
  return survivors(waypoints, tolerance, protectedUuids).length
}

/** The share of its points that a track must lose for the author to be asked. */
const MIN_MEANINGFUL_THINNING = 0.1

export function thinningIsWorthOffering(before: number, after: number): boolean {
  return before > 0 && (before - after) / before >= MIN_MEANINGFUL_THINNING
}
