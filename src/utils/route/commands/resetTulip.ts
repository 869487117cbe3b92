import { getEmptyWaypoint } from '../../../model/emptyWaypoint'
import type { Command } from './command'
import { editWaypointCommand } from './editWaypoints'

/** Clears a tulip down to its track. */
export function resetTulipCommand(index: number): Command {
  const { elements } = getEmptyWaypoint().tulip
  return editWaypointCommand(index, ({ tulip }) => ({ tulip: { ...tulip, elements } }))
}
