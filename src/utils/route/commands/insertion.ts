import type { Waypoint } from '@/model/types'
import type { Command } from './command'
import { moveSelection } from './selection'
import { renumber, RouteEnd } from './waypointList'

interface Insertion {
  /** What is no position, like that of a waypoint never placed, means the end. */
  index: number
  waypoints: Waypoint[]
}

/**
 * The undoable insertion of waypoints. `prepare` makes them once, or refuses with false: a redo brings
 * back the same ones, since later steps know them by their identity.
 */
export function insertionCommand(prepare: (route: readonly Waypoint[]) => Insertion | false): Command {
  let insertion: Insertion | undefined
  let end: RouteEnd | undefined
  return {
    execute(state) {
      const { roadbook } = state
      const before = roadbook.waypoints
      const prepared = insertion ?? prepare(before)
      if (!prepared || !prepared.waypoints.length) return false
      const { waypoints } = prepared
      end ??= new RouteEnd(before)
      const index = Math.min(before[prepared.index]?.waypointid ?? before.length, end.in(before))
      insertion = { index, waypoints }
      roadbook.waypoints = before.slice(0, index).concat(waypoints, before.slice(index))
      renumber(roadbook.waypoints, index)
      moveSelection(state, (position) => (position < index ? position : position + waypoints.length))
    },
    undo(state) {
      if (!insertion) return
      const identities = new Set(insertion.waypoints.map(({ t_uuid }) => t_uuid))
      const inserted: Waypoint[] = []
      const others: Waypoint[] = []
      for (const waypoint of state.roadbook.waypoints)
        (identities.has(waypoint.t_uuid) ? inserted : others).push(waypoint)
      // As they are now: an elevation found since comes back with a redo.
      const first = inserted[0]?.waypointid ?? insertion.index
      insertion = { index: first, waypoints: inserted }
      const gone = new Set(inserted.map(({ waypointid }) => waypointid))
      state.roadbook.waypoints = others
      renumber(others)
      const moved = (position: number) =>
        gone.has(position) ? undefined : position < first ? position : position - inserted.length
      moveSelection(state, moved, first)
    },
  }
}
