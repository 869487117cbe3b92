import type { Waypoint } from '@/model/types'
import { getEtMarkers } from './etMarkers'

/** The track points that distance markers measure to, by `t_uuid`: no thinning may take them. */
export function collectProtectedTrackPointIds(waypoints: readonly Waypoint[]): Set<string> {
  return new Set(waypoints.flatMap((waypoint) => getEtMarkers(waypoint).flatMap((m) => m.trackPointId || [])))
}
