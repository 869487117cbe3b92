import type { Waypoint } from '@/model/types'
import { hasSameCoords } from '../hasSameCoords'
import type { Command } from './command'
import { completeWaypoint, renewIdentities, takenIdentities } from './identities'
import { insertionCommand } from './insertion'

/** Adds waypoints at the end of the route, but none on the place of the point before it. */
export function appendWaypointsCommand(given: readonly Waypoint[]): Command {
  return insertionCommand((route) => {
    const waypoints: Waypoint[] = []
    let last = route.at(-1)
    for (const waypoint of given) {
      if (last && hasSameCoords(last, waypoint)) continue
      waypoints.push((last = completeWaypoint(waypoint)))
    }
    renewIdentities(waypoints, takenIdentities(waypoints, route))
    return { index: route.length, waypoints }
  })
}
