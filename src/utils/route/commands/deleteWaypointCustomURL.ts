/*
 * Empties a waypoint's customURL as an undoable edit, refused where the index finds no waypoint.
 */
import type { Command } from './command'
import { editWaypointCommand } from './editWaypoints'

export function deleteWaypointCustomURLCommand(index: number): Command {
  return editWaypointCommand(index, () => ({ customURL: '' }))
}
