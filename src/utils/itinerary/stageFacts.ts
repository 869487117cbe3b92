import type { Route } from '@/model/types'
import type { ItineraryRow } from '@/types/itinerary'
import { dueTimeAnchors, firstCarEta, paceOf, stageSpeedAt, type DueTimeAnchors } from './estimates'
import { DEFAULT_STAGE_START_TIME } from './eventInfo'

/** What times and speeds at all waypoints rest on, whichever document tells them. */
export interface StageFacts {
  route: Route
  rows: readonly ItineraryRow[]
  anchors: DueTimeAnchors
  /** `t_uuid` of the first roadbook entry, where the stage starts. */
  firstShown: string | undefined
}

export const stageFacts = (route: Route, rows: readonly ItineraryRow[]): StageFacts => ({
  route,
  rows,
  anchors: dueTimeAnchors(rows),
  firstShown: route.waypoints.find(({ show }) => show)?.t_uuid,
})

/** When the first vehicle is due at a waypoint, "HH:MM", or the stage starts; null where that cannot be told. */
export function firstDueAt(uuid: string, { route, anchors, firstShown }: StageFacts): string | null {
  const start = route.stageStartTime || DEFAULT_STAGE_START_TIME
  if (uuid === firstShown) return start.slice(0, 5)
  return firstCarEta(route.waypoints, uuid, start, paceOf(route), anchors)
}

/** The average speed in force from a waypoint on as it is printed, in the roadbook's unit per hour. */
export const speedAt = (uuid: string, { route }: StageFacts): number =>
  Math.round(stageSpeedAt(route.waypoints, uuid, paceOf(route)))
