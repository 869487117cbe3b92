import type { LayeredElement, WaypointDrawing } from '../../model/elements'
import type { Waypoint } from '../../model/types'
import { copySharing } from '../copySharing'
import type { Command } from './command'
import { askForNewElements } from './redraw'
import { WaypointPlace } from './waypointList'

/** `changed` tells that the canvas shows an element's change already. It is no content. */
function withoutCanvasMarks<T extends WaypointDrawing | undefined>(drawing: T): T {
  if (!drawing?.elements?.some((element) => 'changed' in element)) return drawing
  const elements = drawing.elements.map((element) => {
    if (!('changed' in element)) return element
    const { changed: _, ...content } = element as LayeredElement & { changed?: boolean }
    return content
  })
  return { ...drawing, elements }
}

/** The safety plan has no undo: an update, or an undo of one, leaves a waypoint's part of it as it is. */
export function keepSafetySideBand(incoming: Waypoint, current: Waypoint): Waypoint {
  const { geoSafetyItems, safetyData } = current
  if (incoming.geoSafetyItems === geoSafetyItems && incoming.safetyData === safetyData) return incoming
  return { ...incoming, geoSafetyItems, safetyData }
}

/** Replaces a waypoint by its edited copy, unless another one stands at its position. */
export function updateWaypointCommand(edited: Waypoint): Command {
  const place = new WaypointPlace(edited.waypointid)
  let after: Waypoint | undefined
  let before: Waypoint | undefined

  const put = (waypoints: Waypoint[], record: Waypoint): Waypoint | undefined => {
    const index = place.in(waypoints)
    const current = waypoints[index]
    if (!current) return undefined
    const next = keepSafetySideBand(record, current)
    next.waypointid = index
    waypoints[index] = next
    return current
  }
  const redraw = (now: Waypoint, replaced: Waypoint) => {
    askForNewElements(now.tulip, replaced.tulip)
    askForNewElements(now.notes, replaced.notes)
    askForNewElements(now.organizerNotes, replaced.organizerNotes)
  }

  return {
    execute({ roadbook: { waypoints } }) {
      const again = after !== undefined
      if (!after) {
        const current = waypoints[edited.waypointid]
        if (!current || (edited.t_uuid && current.t_uuid && edited.t_uuid !== current.t_uuid)) return false
        const copy = copySharing(edited, current)
        const { tulip, notes, organizerNotes } = copy
        after = {
          ...copy,
          tulip: withoutCanvasMarks(tulip),
          notes: withoutCanvasMarks(notes),
          ...(organizerNotes && { organizerNotes: withoutCanvasMarks(organizerNotes) }),
        }
      }
      before = put(waypoints, after)
      if (again && before) redraw(after, before)
    },
    undo({ roadbook: { waypoints } }) {
      const replaced = before && put(waypoints, before)
      if (before && replaced) redraw(before, replaced)
    },
  }
}
