import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import { inheritTrackType } from '@/model/trackTypes'
import { sameData } from '@/utils/data/sameData'
import { keepFromDrafting } from '@/utils/drawing/edits/elements'
import type { Command } from './command'
import { editWaypointsCommand } from './editWaypoints'

/** Clears a tulip down to its track. The second click of a double one finds nothing left to clear. */
export function resetTulipCommand(index: number): Command {
  const { elements } = getEmptyWaypoint().tulip
  return editWaypointsCommand((waypoints) => {
    const waypoint = waypoints[index]
    if (!waypoint) return []
    const { eId } = waypoint.tulip.elements.find(({ type }) => type === 'Track') ?? elements[0]!
    const tulip = { ...waypoint.tulip, elements: elements.map((track) => ({ ...track, eId })) }
    const before = waypoints[index - 1]
    const reset = { ...waypoint, tulip }
    // As the route's road types leave it, or a second click would find something else.
    const cleared = keepFromDrafting(before ? inheritTrackType(reset, before) : reset, waypoint).tulip
    return sameData(cleared, waypoint.tulip) ? [] : [[index, { tulip: cleared }]]
  })
}
