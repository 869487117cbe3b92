import type { Waypoint } from '@/model/types'
import { copySharing } from '@/utils/data/copySharing'
import { hasSameCoords } from '../hasSameCoords'
import type { Command } from './command'
import { completeWaypoint, renewIdentities, takenIdentities } from './identities'
import { insertionCommand } from './insertion'

/** Inserts a waypoint at its `waypointid`, unless a point of the route is at the same place. */
export function insertWaypointCommand(waypoint: Waypoint): Command {
  return insertionCommand((route) => {
    if (route.some((other) => hasSameCoords(other, waypoint))) return false
    const waypoints = [completeWaypoint(copySharing(waypoint))]
    renewIdentities(waypoints, takenIdentities(waypoints, route))
    return { index: waypoint.waypointid, waypoints }
  })
}
