/*
 * Stores the given value instead of flipping the old one, as an edit of one waypoint.
 */
import type { Command } from './command'
import { editWaypointCommand } from './editWaypoints'

export function setWaypointShowNumberCommand(index: number, showNumber: boolean): Command {
  return editWaypointCommand(index, () => ({ showNumber }))
}
