import type { Waypoint } from '@/model/types'
import { collectProtectedTrackPointIds } from '@/utils/etMarkers/protectedTrackPoints'
import { ramerDouglasPeuckerWaypoints } from './ramerDouglasPeucker'

/** Degrees, about 2.8 m: what a thinned track may leave its recording by. */
export const TRACK_THINNING_EPSILON = 25e-6

/** Hidden points that something refers to survive like the shown ones. */
function survivors(waypoints: readonly Waypoint[]): Waypoint[] {
  const protectedIds = collectProtectedTrackPointIds(waypoints)
  const points = waypoints.map((waypoint) => ({
    waypoint,
    lat: waypoint.lat,
    lon: waypoint.lon,
    show: waypoint.show || protectedIds.has(waypoint.t_uuid),
  }))
  return ramerDouglasPeuckerWaypoints(points, TRACK_THINNING_EPSILON).map(({ waypoint }) => waypoint)
}

/** The waypoints that a thinned route keeps, renumbered. */
export function thinTrackPoints(waypoints: readonly Waypoint[]): Waypoint[] {
  const kept = survivors(waypoints)
  kept.forEach((waypoint, index) => (waypoint.waypointid = index))
  return kept
}

/** The points of a track between the roadbook's entries. */
export function countHidden(waypoints: readonly Waypoint[]): number {
  return waypoints.filter(({ show }) => !show).length
}

/** How many hidden points there are, and how many would be left; changes nothing. */
export function previewThinning(waypoints: readonly Waypoint[]): { before: number; after: number } {
  return { before: countHidden(waypoints), after: countHidden(survivors(waypoints)) }
}
