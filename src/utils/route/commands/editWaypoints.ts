import type { Waypoint } from '@/model/types'
import type { Command, OpenRoadbook } from './command'
import { WaypointPlace } from './waypointList'
import { withWrittenSince } from './writtenSince'

interface Edited {
  place: WaypointPlace
  /** The record as the last turn has left it. */
  here: Waypoint
  /** The record on the other side of the edit. */
  there: Waypoint
}

/**
 * The undoable edit of some waypoints: `edit` gives their new records by position, once. What others write in them
 * meanwhile stays.
 */
export function replaceWaypointsCommand(
  edit: (waypoints: readonly Waypoint[]) => Iterable<[index: number, record: Waypoint]>,
): Command {
  let all: Edited[] | undefined

  function turn({ roadbook: { waypoints } }: OpenRoadbook): void {
    for (const one of all ?? []) {
      const index = one.place.in(waypoints)
      const now = waypoints[index]
      if (!now) continue
      one.here = waypoints[index] = withWrittenSince(one.there, one.here, now)
      one.here.waypointid = index
      one.there = now
    }
  }

  return {
    execute(state) {
      const { waypoints } = state.roadbook
      all ??= Array.from(edit(waypoints), ([index, there]) => ({
        place: new WaypointPlace(index),
        here: waypoints[index]!,
        there,
      }))
      if (all.length === 0) return false
      turn(state)
    },
    undo: turn,
  }
}

type Fields = Partial<Waypoint>

/** The same where only some fields of the waypoints get new values. */
export const editWaypointsCommand = (
  edit: (waypoints: readonly Waypoint[]) => Iterable<[index: number, fields: Fields]>,
): Command =>
  replaceWaypointsCommand((waypoints) =>
    Array.from(edit(waypoints), ([index, fields]) => [index, { ...waypoints[index]!, ...fields }]),
  )

/** The same for one waypoint. */
export function editWaypointCommand(index: number, edit: (waypoint: Waypoint) => Fields): Command {
  return editWaypointsCommand((waypoints) => {
    const waypoint = waypoints[index]
    return waypoint ? [[index, edit(waypoint)]] : []
  })
}
