import type { Waypoint } from '@/model/types'
import type { Command, OpenRoadbook } from './command'
import { WaypointPlace } from './waypointList'

type Fields = Partial<Waypoint>

/** Puts a changed copy in a waypoint's place and returns the record that was there. */
function replace(
  waypoints: Waypoint[],
  place: WaypointPlace,
  change: (waypoint: Waypoint) => Waypoint,
): Waypoint | undefined {
  const index = place.in(waypoints)
  const waypoint = waypoints[index]
  if (waypoint) waypoints[index] = change(waypoint)
  return waypoint
}

/** The record with some fields as another one has them, and all fields in that one's order. */
function withFieldsOf(record: Waypoint, other: Waypoint, fields: Fields): Waypoint {
  const keys = new Set([...Object.keys(other), ...Object.keys(record)]) as Set<keyof Waypoint>
  const entries: [string, unknown][] = []
  for (const key of keys) {
    const source = key in fields ? other : record
    if (key in source) entries.push([key, source[key]])
  }
  return Object.fromEntries(entries) as unknown as Waypoint
}

interface Edited {
  place: WaypointPlace
  fields: Fields
  /** The record that has the fields' values in the other direction. */
  other: Waypoint
}

/**
 * The undoable edit of some fields of some waypoints: `edit` gives their new values by position, once.
 * Undo gives back these fields alone, so that what was written elsewhere in a record meanwhile stays.
 */
export function editWaypointsCommand(
  edit: (waypoints: readonly Waypoint[]) => Iterable<[index: number, fields: Fields]>,
): Command {
  let all: Edited[] | undefined

  function turn({ roadbook: { waypoints } }: OpenRoadbook): void {
    for (const one of all ?? [])
      one.other =
        replace(waypoints, one.place, (waypoint) => withFieldsOf(waypoint, one.other, one.fields)) ??
        one.other
  }

  return {
    execute(state) {
      all ??= Array.from(edit(state.roadbook.waypoints), ([index, fields]) => ({
        place: new WaypointPlace(index),
        fields,
        other: { ...state.roadbook.waypoints[index]!, ...fields },
      }))
      if (all.length === 0) return false
      turn(state)
    },
    undo: turn,
  }
}

/** The same for one waypoint. */
export function editWaypointCommand(index: number, edit: (waypoint: Waypoint) => Fields): Command {
  return editWaypointsCommand((waypoints) => {
    const waypoint = waypoints[index]
    return waypoint ? [[index, edit(waypoint)]] : []
  })
}
