/*
 * Hands insertionCommand completed copies for index 0, so the whole route and its selection move
 * back by their number.
 */
import type { Waypoint } from '@/model/types'
import type { Command } from './command'
import { completeWaypoint, renewIdentities, takenIdentities } from './identities'
import { insertionCommand } from './insertion'

/** Puts waypoints before the first one of the route. */
export function prependWaypointsCommand(given: readonly Waypoint[]): Command {
  return insertionCommand((route) => {
    const waypoints = given.map(completeWaypoint)
    // Works on the copies, so the identities in `given` stay as they were.
    renewIdentities(waypoints, takenIdentities(waypoints, route))
    return { index: 0, waypoints }
  })
}
