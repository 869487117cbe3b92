import type { Waypoint } from '../../model/types'
import type { Command, OpenRoadbook } from './command'
import { renumber } from './waypointList'

type Selection = Pick<
  OpenRoadbook,
  'selectedWptId' | 'selectedWptUuid' | 'multiSelectEnd' | 'boundingBoxSelection'
>

/** Selects the waypoint before a deleted one; in an empty route nothing. */
function selectBefore(state: OpenRoadbook, position: number): void {
  const { waypoints } = state.roadbook
  state.selectedWptId = waypoints.length === 0 ? -1 : Math.max(0, position - 1)
  state.selectedWptUuid = waypoints[state.selectedWptId]?.t_uuid ?? '-1'
  state.multiSelectEnd = -1
}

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

/**
 * The undoable deletion of the waypoints at some positions. `selectionBefore` is what an undo selects
 * again, taken when the deletion runs.
 */
export function deletionCommand(
  positions: ReadonlySet<number>,
  selectionBefore: (state: OpenRoadbook) => Partial<Selection>,
): Command {
  let removed: [number, Waypoint][] = []
  let selection: Partial<Selection> = {}
  let hiddenFirst: string | undefined

  return {
    execute(state) {
      const rest: Waypoint[] = []
      removed = []
      state.roadbook.waypoints.forEach((waypoint, index) => {
        if (positions.has(index)) removed.push([index, waypoint])
        else rest.push(waypoint)
      })
      if (removed.length === 0) return false

      selection = selectionBefore(state)
      // The first point of a route is always a roadbook entry: the recalculation will show this one.
      hiddenFirst = rest[0]?.show ? undefined : rest[0]?.t_uuid
      state.roadbook.waypoints = rest
      renumber(rest)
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
