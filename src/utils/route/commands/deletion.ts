import type { Waypoint } from '../../../model/types'
import type { Command } from './command'
import { selectBefore, selectionOf, type Selection } from './selection'
import { renumber } from './waypointList'

/** Puts removed waypoints back at their positions, which rise. */
function putBack(rest: readonly Waypoint[], removed: readonly [number, Waypoint][]): Waypoint[] {
  const all: Waypoint[] = []
  let next = 0
  for (const [position, waypoint] of removed) {
    while (all.length < position && next < rest.length) all.push(rest[next++]!)
    all.push(waypoint)
  }
  return all.concat(rest.slice(next))
}

/** The undoable deletion of the waypoints at some positions. */
export function deletionCommand(isDeleted: (position: number) => boolean): Command {
  let removed: [number, Waypoint][] = []
  let selection: Selection
  let hiddenFirst: string | undefined

  return {
    execute(state) {
      const rest: Waypoint[] = []
      removed = []
      state.roadbook.waypoints.forEach((waypoint, index) => {
        if (isDeleted(index)) removed.push([index, waypoint])
        else rest.push(waypoint)
      })
      if (removed.length === 0) return false

      selection = selectionOf(state)
      // The first point of a route is always a roadbook entry: the recalculation will show this one.
      hiddenFirst = rest[0]?.show ? undefined : rest[0]?.t_uuid
      const boxed = state.boundingBoxSelection.flatMap((index) => state.roadbook.waypoints[index] ?? [])
      state.roadbook.waypoints = rest
      renumber(rest)
      state.boundingBoxSelection = boxed.flatMap((waypoint) =>
        rest[waypoint.waypointid] === waypoint ? waypoint.waypointid : [],
      )
      selectBefore(state, removed[0]![0])
    },
    undo(state) {
      const rest = state.roadbook.waypoints
      const first = rest[0]
      if (first && first.t_uuid === hiddenFirst) rest[0] = { ...first, show: false }
      state.roadbook.waypoints = putBack(rest, removed)
      renumber(state.roadbook.waypoints)
      Object.assign(state, selection)
    },
  }
}
