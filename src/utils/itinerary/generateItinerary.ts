import type { Waypoint } from '@/model/types'
import type { ItineraryOptions, ItineraryRow } from '@/types/itinerary'
import { waypointControlOptions } from '../controls/controlIdentifiers'
import { controlOpensSection } from '../controls/controlZones'
import { calculateArrivalEstimatedTime, calculateDssEstimatedTime } from './durations'
import { processWaypoint } from './engine/processWaypoint'
import { createInitialState } from './engine/state'
import { insertRefuelInfoRows } from './refuelling'
import { mergeStageRows } from './stageMerging'

/** The section of a waypoint: counted at regroups, unless its author has numbered it. */
function sectionOf(waypoint: Waypoint, current: number): number {
  const counted = controlOpensSection(waypointControlOptions(waypoint)) ? current + 1 : current
  const authored = Number.parseInt(
    waypoint.sectionHeader?.section ?? waypoint.t_sectionHeader?.section ?? '',
    10,
  )
  return authored > 0 ? authored : counted
}

/** The rows of a roadbook's itinerary in print order, with new ids each time. */
export function generateItinerary(
  waypoints: readonly Waypoint[] = [],
  options: ItineraryOptions = {},
): ItineraryRow[] {
  const state = createInitialState(waypoints, options)
  const { eventType } = state
  let section = 1
  const walked: ItineraryRow[] = []
  waypoints.forEach((waypoint, position) => {
    // A track point adds nothing, whatever it still carries from when it was an entry.
    if (waypoint.show === false) return
    section = sectionOf(waypoint, section)
    for (const row of processWaypoint(waypoint, position, state)) {
      row.sectionNumber = section
      walked.push(row)
    }
  })
  const rows = insertRefuelInfoRows(
    mergeStageRows(walked, eventType, waypoints),
    options.totalRoadbookDistance ?? 0,
    waypoints,
    state.totalSSDistance,
  )
  calculateDssEstimatedTime(rows)
  calculateArrivalEstimatedTime(rows)
  for (const row of rows) row.t_eventType = eventType
  return rows
}
