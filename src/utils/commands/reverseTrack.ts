/*
 * Reverses the order of a route's points and can take that back. Execution swaps in stripped
 * copies and keeps the old waypoint array, from which undo restores the drawings. Undo tells old
 * points from later ones by the uuids that the copies carry over.
 */
import { getEmptyWaypoint } from '../../model/emptyWaypoint'
import { trackOf } from '../../model/trackTypes'
import type { Route, Waypoint } from '../../model/types'
import type { Command, OpenRoadbook } from './command'
import { renumber } from './waypointList'

/** The same points without anything that was drawn or set for the other direction. */
function barePoints(waypoints: readonly Waypoint[]): Waypoint[] {
  const empty = getEmptyWaypoint()
  const emptyTrack = trackOf(empty.tulip)!
  return waypoints.map(({ t_uuid, lat, lon, ele, show, tulip }) => {
    // A random eId is made only for a point that had no track.
    const track = { ...emptyTrack, eId: trackOf(tulip)?.eId ?? crypto.randomUUID() }
    const drawings = { tulip: { elements: [track] }, notes: { elements: [] } }
    return { ...empty, ...drawings, t_uuid, lat, lon, ele, show }
  })
}

function swapLocations(route: Route): void {
  const { startlocation, endlocation } = route
  route.startlocation = endlocation
  route.endlocation = startlocation
}

/** Turns the route round. Only the bare points stay; undo brings the drawings back. */
export function reverseTrackCommand(): Command {
  let before: Waypoint[] | undefined
  let selection: Pick<OpenRoadbook, 'selectedWptId' | 'selectedWptUuid'>

  return {
    execute(state) {
      const { waypoints } = state.roadbook
      before = waypoints.length > 1 ? waypoints : undefined
      if (!before) return

      const reversed = barePoints(waypoints).reverse()
      // The former last point may be hidden. Only its copy changes here, so the waypoint kept for
      // undo retains its own flag.
      reversed[0]!.show = true
      renumber(reversed)
      state.roadbook.waypoints = reversed
      swapLocations(state.roadbook)
      selection = { selectedWptId: state.selectedWptId, selectedWptUuid: state.selectedWptUuid }
      state.selectedWptId = 0
      state.selectedWptUuid = reversed[0]!.t_uuid
    },
    undo(state) {
      if (!before) return
      const known = new Set(before.map(({ t_uuid }) => t_uuid))
      // Points added since the reversal go behind the old ones: with A, B, C reversed and D added,
      // undo gives A, B, C, D.
      const recordedSince = state.roadbook.waypoints.filter(({ t_uuid }) => !known.has(t_uuid))
      state.roadbook.waypoints = before.concat(recordedSince)
      renumber(state.roadbook.waypoints)
      swapLocations(state.roadbook)
      Object.assign(state, selection)
      before = undefined
    },
  }
}
