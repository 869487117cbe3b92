import type { WaypointSafetyData } from '@/model/safety/types'
import type { Waypoint } from '@/model/types'
import { copySharing } from '@/utils/data/copySharing'
import { sameData } from '@/utils/data/sameData'
import type { Command } from './command'
import { replaceWaypointsCommand } from './editWaypoints'

/** Whoever edits a copy of a waypoint leaves its part of the safety plan as it is now. */
export function keepSafetySideBand(incoming: Waypoint, current: Waypoint): Waypoint {
  const { geoSafetyItems, safetyData } = current
  if (incoming.geoSafetyItems === geoSafetyItems && incoming.safetyData === safetyData) return incoming
  return { ...incoming, geoSafetyItems, safetyData }
}

/** The safety record with other values; those that are undefined leave it. */
function withValues(record: WaypointSafetyData = {}, values: WaypointSafetyData) {
  const entries = Object.entries({ ...record, ...values }).filter(([, value]) => value !== undefined)
  return entries.length ? (Object.fromEntries(entries) as WaypointSafetyData) : undefined
}

/**
 * Replaces a waypoint by its edited copy, unless another one stands at its position. `itinerary` are
 * values of the safety record that belong to the same edit.
 */
export const updateWaypointCommand = (edited: Waypoint, itinerary?: WaypointSafetyData): Command =>
  replaceWaypointsCommand((waypoints) => {
    const now = waypoints[edited.waypointid]
    if (!now || (edited.t_uuid && now.t_uuid && edited.t_uuid !== now.t_uuid)) return []
    // Without its identity a record could not be found again, not even by the undo.
    const record = keepSafetySideBand(
      copySharing(edited.t_uuid ? edited : { ...edited, t_uuid: now.t_uuid }, now),
      now,
    )
    if (!itinerary) return [[edited.waypointid, record]]
    const safetyData = withValues(now.safetyData, itinerary)
    const isSame = sameData(safetyData, now.safetyData)
    if (isSame && sameData(record, now)) return []
    return [[edited.waypointid, isSame ? record : { ...record, safetyData }]]
  })
