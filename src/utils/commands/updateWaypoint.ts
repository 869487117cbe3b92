import type { Waypoint } from '../../model/types'
import { copySharing } from '../copySharing'
import type { Command } from './command'
import { WaypointPlace } from './waypointList'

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

  /** Returns the record that was there. */
  const put = (waypoints: Waypoint[], record: Waypoint): Waypoint | undefined => {
    const index = place.in(waypoints)
    const current = waypoints[index]
    if (!current) return undefined
    const next = keepSafetySideBand(record, current)
    next.waypointid = index
    waypoints[index] = next
    return current
  }

  return {
    execute({ roadbook: { waypoints } }) {
      if (!after) {
        const current = waypoints[edited.waypointid]
        if (!current || (edited.t_uuid && current.t_uuid && edited.t_uuid !== current.t_uuid)) return false
        after = copySharing(edited, current)
      }
      before = put(waypoints, after)
    },
    undo({ roadbook: { waypoints } }) {
      if (before) put(waypoints, before)
    },
  }
}
