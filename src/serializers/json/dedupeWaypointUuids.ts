import { newWaypointUuid } from '@/model/emptyWaypoint'
import type { Route } from '@/model/types'

/**
 * Gives every waypoint an identity of its own and says how many needed one: older roadbooks counted them
 * by window, so that they repeat. The first holder keeps it, since whatever refers to a waypoint finds
 * the first one.
 */
export function dedupeWaypointUuids({ waypoints }: Route): number {
  const seen = new Set<string>()
  let renewed = 0
  for (const waypoint of waypoints) {
    const known = seen.size
    if (waypoint.t_uuid) seen.add(waypoint.t_uuid)
    if (seen.size > known) continue
    waypoint.t_uuid = newWaypointUuid()
    renewed++
  }
  return renewed
}
