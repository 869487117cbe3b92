import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import { keepFromDrafting } from '@/utils/drawing/edits/elements'
import type { Command } from './command'
import { editWaypointCommand } from './editWaypoints'

/** Clears a tulip down to its track. */
export function resetTulipCommand(index: number): Command {
  const { elements } = getEmptyWaypoint().tulip
  return editWaypointCommand(index, (waypoint) => {
    const cleared = { ...waypoint, tulip: { ...waypoint.tulip, elements } }
    return { tulip: keepFromDrafting(cleared, waypoint).tulip }
  })
}
