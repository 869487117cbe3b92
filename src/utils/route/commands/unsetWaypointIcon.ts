/*
 * Clears the icon by writing undefined to its field, as an edit of one waypoint.
 */
import type { Command } from './command'
import { editWaypointCommand } from './editWaypoints'

export function unsetWaypointIconCommand(index: number): Command {
  return editWaypointCommand(index, () => ({ waypointIcon: undefined }))
}
