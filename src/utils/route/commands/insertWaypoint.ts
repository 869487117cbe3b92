/*
 * Builds the undoable insertion of a single point: an occupied place refuses it, otherwise a
 * completed copy goes to insertionCommand, which keeps it for a redo.
 */
import type { Waypoint } from '@/model/types'
import { copySharing } from '@/utils/data/copySharing'
import { hasSameCoords } from '../hasSameCoords'
import type { Command } from './command'
import { completeWaypoint, renewIdentities, takenIdentities } from './identities'
import { insertionCommand } from './insertion'
import { gravelBetween } from './toggleGravel'

/** Inserts a waypoint at its `waypointid`, unless a point of the route is at the same place. */
export function insertWaypointCommand(waypoint: Waypoint): Command {
  return insertionCommand((route) => {
    if (route.some((other) => hasSameCoords(other, waypoint))) return false
    const index = waypoint.waypointid
    const inserted = completeWaypoint(copySharing(waypoint))
    // The row is spliced into a copy of the route first, since its neighbours are sought from its
    // own index. A bottom of 1 above and a top of 0 below give top 1, bottom 0.
    if (inserted.show) inserted.gravelLine = gravelBetween(route.toSpliced(index, 0, inserted), index)
    renewIdentities([inserted], takenIdentities([inserted], route))
    return { index, waypoints: [inserted] }
  })
}
