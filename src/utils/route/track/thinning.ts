import type { Waypoint } from '@/model/types'
import { collectProtectedTrackPointIds } from '@/utils/drawing/etMarkers/protectedTrackPoints'
import { withoutHalts } from './halts'
import { ramerDouglasPeuckerWaypoints } from './ramerDouglasPeucker'

/** Degrees, about 2.8 m: what a thinned track may leave its recording by. */
export const TRACK_THINNING_EPSILON = 25e-6
/** Hidden track points up to which a roadbook stays quick. */
export const HIGH_TRACK_POINT_THRESHOLD = 5000
/** The share of its points that a track must lose for its author to be asked. */
const MIN_MEANINGFUL_THINNING = 0.1

/** Whether the safety plan has something at a point. */
const isPlanned = ({ geoSafetyItems, safetyData }: Waypoint): boolean =>
  !!geoSafetyItems?.length || !!safetyData

/** Hidden points that something refers to, or that hold something, survive like the shown ones. */
function survivors(
  waypoints: readonly Waypoint[],
  tolerance: number,
  protectedIds: ReadonlySet<string> = new Set(),
): Waypoint[] {
  const points = waypoints.map((waypoint) => ({
    waypoint,
    lat: waypoint.lat,
    lon: waypoint.lon,
    show: waypoint.show || isPlanned(waypoint) || protectedIds.has(waypoint.t_uuid),
  }))
  const driven = withoutHalts(points, ({ show }) => show)
  return ramerDouglasPeuckerWaypoints(driven, tolerance).map(({ waypoint }) => waypoint)
}

/** The waypoints that a thinned route keeps, renumbered. */
export function thinTrackPoints(...thinning: Parameters<typeof survivors>): Waypoint[] {
  const kept = survivors(...thinning)
  kept.forEach((waypoint, index) => (waypoint.waypointid = index))
  return kept
}

/** How many waypoints the same thinning would keep; changes nothing. */
export function countAfterThinning(...thinning: Parameters<typeof survivors>): number {
  return survivors(...thinning).length
}

export function thinningIsWorthOffering(before: number, after: number): boolean {
  return before > 0 && (before - after) / before >= MIN_MEANINGFUL_THINNING
}

/** The points of a track between the roadbook's entries. */
export function countHidden(waypoints: readonly Waypoint[]): number {
  return waypoints.filter(({ show }) => !show).length
}

/** How many hidden points there are, and how many the clean-up of a track would leave; changes nothing. */
export function previewThinning(waypoints: readonly Waypoint[]): { before: number; after: number } {
  const before = countHidden(waypoints)
  const protectedIds = collectProtectedTrackPointIds(waypoints)
  const left = countAfterThinning(waypoints, TRACK_THINNING_EPSILON, protectedIds)
  return { before, after: Math.max(0, left - (waypoints.length - before)) }
}
