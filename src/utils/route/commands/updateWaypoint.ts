import type { WaypointSafetyData } from '@/model/safety/types'
import type { Waypoint } from '@/model/types'
import { copySharing } from '@/utils/data/copySharing'
import type { Command } from './command'
import { WaypointPlace } from './waypointList'
import { withWrittenSince } from './writtenSince'

/** The safety plan has no undo: an update, or an undo of one, leaves a waypoint's part of it as it is. */
export function keepSafetySideBand(incoming: Waypoint, current: Waypoint): Waypoint {
  const { geoSafetyItems, safetyData } = current
  if (incoming.geoSafetyItems === geoSafetyItems && incoming.safetyData === safetyData) return incoming
  return { ...incoming, geoSafetyItems, safetyData }
}

/** The record with some values as another one has them, and all in that one's order. */
function withValuesOf(
  record: WaypointSafetyData = {},
  other: WaypointSafetyData = {},
  values: WaypointSafetyData,
): WaypointSafetyData | undefined {
  const names = Object.keys({ ...other, ...record }) as (keyof WaypointSafetyData)[]
  const entries = names
    .map((name) => [name, (name in values ? other : record)[name]] as const)
    .filter(([, value]) => value !== undefined)
  return entries.length ? (Object.fromEntries(entries) as WaypointSafetyData) : undefined
}

/**
 * Replaces a waypoint by its edited copy, unless another one stands at its position. `itinerary` are
 * values of the safety record that belong to the same edit, and go with its undo.
 */
export function updateWaypointCommand(edited: Waypoint, itinerary?: WaypointSafetyData): Command {
  const place = new WaypointPlace(edited.waypointid)
  let after: Waypoint | undefined
  let before: Waypoint | undefined
  /** The safety record that has the itinerary's values in the other direction. */
  let otherSafety: WaypointSafetyData | undefined

  /** Returns the record that was there. */
  const put = (waypoints: Waypoint[], record: Waypoint): Waypoint | undefined => {
    const index = place.in(waypoints)
    const current = waypoints[index]
    if (!current) return undefined
    const kept = keepSafetySideBand(record, current)
    const next = itinerary
      ? { ...kept, safetyData: withValuesOf(kept.safetyData, otherSafety, itinerary) }
      : kept
    otherSafety = current.safetyData
    next.waypointid = index
    waypoints[index] = next
    return current
  }

  return {
    execute({ roadbook: { waypoints } }) {
      const now = waypoints[place.in(waypoints)]
      if (!after) {
        if (!now || (edited.t_uuid && now.t_uuid && edited.t_uuid !== now.t_uuid)) return false
        // Without its identity a record could not be found again, not even by the undo.
        after = copySharing(edited.t_uuid ? edited : { ...edited, t_uuid: now.t_uuid }, now)
        otherSafety = { ...now.safetyData, ...itinerary }
      } else if (before && now) after = withWrittenSince(after, before, now)
      before = put(waypoints, after)
    },
    undo({ roadbook: { waypoints } }) {
      const now = waypoints[place.in(waypoints)]
      if (!before || !after || !now) return
      before = withWrittenSince(before, after, now)
      // A redo brings back what has been typed meanwhile, also into a header that came with a control.
      after = now
      put(waypoints, before)
    },
  }
}
