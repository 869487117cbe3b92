import type { Waypoint } from '../../../model/types'
import type { Command } from './command'
import { selectBefore, selectionOf, type Selection } from './selection'
import { renumber, RouteEnd } from './waypointList'

/** Puts removed waypoints back at their positions, which rise, but none behind `end`. */
function putBack(rest: readonly Waypoint[], removed: readonly [number, Waypoint][], end: number): Waypoint[] {
  const all: Waypoint[] = []
  let next = 0
  for (const [position, waypoint] of removed) {
    while (all.length < position && next < end) all.push(rest[next++]!)
    all.push(waypoint)
  }
  return all.concat(rest.slice(next))
}

/** The undoable deletion of the waypoints at some positions. */
export function deletionCommand(isDeleted: (position: number) => boolean): Command {
  let removed: [number, Waypoint][] = []
  let identities: ReadonlySet<string> | undefined
  let end: RouteEnd
  let selection: Selection

  return {
    execute(state) {
      const rest: Waypoint[] = []
      removed = []
      state.roadbook.waypoints.forEach((waypoint, index) => {
        // A recording may have moved them by the time of a redo.
        const isGone = identities ? identities.has(waypoint.t_uuid) : isDeleted(index)
        if (isGone) removed.push([index, waypoint])
        else rest.push(waypoint)
      })
      if (removed.length === 0) return false

      identities ??= new Set(removed.map(([, { t_uuid }]) => t_uuid))
      end = new RouteEnd(rest)
      selection = selectionOf(state)
      const boxed = state.boundingBoxSelection.flatMap((index) => state.roadbook.waypoints[index] ?? [])
      state.roadbook.waypoints = rest
      renumber(rest)
      state.boundingBoxSelection = boxed.flatMap((waypoint) =>
        rest[waypoint.waypointid] === waypoint ? waypoint.waypointid : [],
      )
      selectBefore(state, removed[0]![0])
    },
    undo(state) {
      const { waypoints } = state.roadbook
      state.roadbook.waypoints = putBack(waypoints, removed, end.in(waypoints))
      renumber(state.roadbook.waypoints)
      Object.assign(state, selection)
    },
  }
}
