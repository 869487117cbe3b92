import type { Waypoint } from '../../model/types'
import { trackOf } from '../../model/trackTypes'
import type { Command } from './command'
import { askForDrawing, askForNewElements } from './redraw'
import { WaypointPlace } from './waypointList'

type Fields = Partial<Waypoint>

/** Puts a copy with these fields in the waypoint's place and returns what they were. */
function write(waypoints: Waypoint[], place: WaypointPlace, fields: Fields): Fields {
  const index = place.in(waypoints)
  const waypoint = waypoints[index]
  if (!waypoint) return {}
  const changed = { ...waypoint, ...fields }
  waypoints[index] = changed

  askForNewElements(changed.tulip, waypoint.tulip)
  askForNewElements(changed.notes, waypoint.notes)
  const track = trackOf(changed.tulip)
  if (track) askForDrawing(track)
  return Object.fromEntries(Object.keys(fields).map((key) => [key, waypoint[key as keyof Waypoint]]))
}

/**
 * The undoable edit of some fields of some waypoints: `edit` gives the new values by position. Undo
 * gives back these fields alone, so that what was written elsewhere in a record meanwhile stays.
 */
export function editWaypointsCommand(
  edit: (waypoints: readonly Waypoint[]) => Iterable<[index: number, fields: Fields]>,
): Command {
  let edited: { place: WaypointPlace; before: Fields }[] = []
  return {
    execute({ roadbook: { waypoints } }) {
      edited = [...edit(waypoints)].map(([index, fields]) => {
        const place = new WaypointPlace(index)
        return { place, before: write(waypoints, place, fields) }
      })
    },
    undo({ roadbook: { waypoints } }) {
      for (const { place, before } of edited) write(waypoints, place, before)
    },
  }
}

/** The same for one waypoint. */
export function editWaypointCommand(index: number, edit: (waypoint: Waypoint) => Fields): Command {
  const place = new WaypointPlace(index)
  return editWaypointsCommand((waypoints) => {
    const at = place.in(waypoints)
    const waypoint = waypoints[at]
    return waypoint ? [[at, edit(waypoint)]] : []
  })
}
