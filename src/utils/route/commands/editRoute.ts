import type { Route, Waypoint } from '@/model/types'
import { mergeChanges } from '@/utils/data/mergeChanges'
import { sameData } from '@/utils/data/sameData'
import type { Command, OpenRoadbook } from './command'
import { replaceWaypointsCommand } from './editWaypoints'

/** A route's own fields, in the order in which they are stored. */
type Fields = Record<string, unknown>

const NO_WAYPOINTS: Waypoint[] = []
const fieldsOf = (route: Route): Fields => ({ ...route, waypoints: NO_WAYPOINTS })

/** The route keeps its identity. */
function setFields(route: Route, fields: Fields): void {
  const { waypoints } = route
  if (Object.keys(route).join() !== Object.keys(fields).join())
    for (const name of Object.keys(route)) delete route[name as keyof Route]
  Object.assign(route, fields, { waypoints })
}

/** The undoable change of the route's own fields. */
function editFieldsCommand(there: Fields): Command {
  let here: Fields | undefined
  function turn({ roadbook }: OpenRoadbook): void {
    const now = fieldsOf(roadbook)
    here = mergeChanges(there, here ?? now, now)
    setFields(roadbook, here)
    there = now
  }
  return { execute: turn, undo: turn }
}

/**
 * The undoable edit that `write` makes of a copy of the route, in which it replaces whatever it changes. Refuses
 * where that is nothing.
 */
export function editRouteCommand(write: (route: Route) => void): Command {
  let edits: Command[] | undefined

  function editsOf(route: Route): Command[] {
    const before = route.waypoints
    const edited = { ...route, waypoints: [...before] }
    write(edited)
    const changed = edited.waypoints.flatMap((waypoint, index): [number, Waypoint][] =>
      sameData(waypoint, before[index]) ? [] : [[index, waypoint]],
    )
    const [fields, now] = [fieldsOf(edited), fieldsOf(route)]
    const hasOtherFields = Object.keys({ ...now, ...fields }).some(
      (name) => !sameData(fields[name], now[name]),
    )
    return [
      ...(changed.length ? [replaceWaypointsCommand(() => changed)] : []),
      ...(hasOtherFields ? [editFieldsCommand(fields)] : []),
    ]
  }

  return {
    execute(state, view) {
      edits ??= editsOf(state.roadbook)
      if (edits.length === 0) return false
      for (const edit of edits) edit.execute(state, view)
    },
    undo(state, view) {
      for (const edit of edits ?? []) edit.undo(state, view)
    },
  }
}
