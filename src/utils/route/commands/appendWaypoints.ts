import type { Waypoint } from '@/model/types'
import { hasSameCoords } from '../hasSameCoords'
import type { Command } from './command'
import { completeWaypoint, renewIdentities, takenIdentities } from './identities'
import { insertionCommand } from './insertion'

/** Whether more would be lost with a waypoint than its place. */
const holdsWork = ({ tulip, notes, organizerNotes, waypointIcon, sectionHeader }: Waypoint): boolean =>
  !!(waypointIcon || sectionHeader || notes?.elements.length || organizerNotes?.elements.length) ||
  (tulip?.elements.length ?? 0) > 1

/**
 * Adds waypoints at the end of the route, but no bare point on the place of the one before it: where a leg begins
 * with a control, the leg before has ended with one.
 */
export function appendWaypointsCommand(given: readonly Waypoint[]): Command {
  return insertionCommand((route) => {
    const waypoints: Waypoint[] = []
    let last = route.at(-1)
    for (const waypoint of given) {
      if (last && hasSameCoords(last, waypoint) && !holdsWork(waypoint)) continue
      waypoints.push((last = completeWaypoint(waypoint)))
    }
    renewIdentities(waypoints, takenIdentities(waypoints, route))
    return { index: route.length, waypoints }
  })
}
