import type { Route, Waypoint } from '@/model/types'
import type { ItineraryRow } from '@/types/itinerary'
import { coordsToString } from '../route/coordinates/coordinateTexts'
import { dueTimeAnchors, firstCarEta, neutralisationAt, stageSpeedAt, type DueTimeAnchors } from './estimates'
import { DEFAULT_STAGE_START_TIME } from './eventInfo'
import { ASSUMED_PACE } from './pace'
import { speedUnitLabelUpper } from './unitLabels'

/** What the organiser's column of all rows rests on. */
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

/** What the column tells a marshal about a waypoint. */
export interface OrganizerColumn {
  isStageStart: boolean
  /** When the first vehicle is due, or the stage starts; null where that cannot be told. */
  time: string | null
  speed?: { header: string; text: string; isEditable: boolean }
  cap: string
  coordinates: string[]
  isInStage: boolean
}

/** The itinerary's row that sets the speed at a waypoint. */
export const speedRowOf = ({ rows }: StageFacts, uuid: string): ItineraryRow | undefined =>
  rows.find(({ waypointId, isSpeedEditable }) => waypointId === uuid && isSpeedEditable)

function speedBox(uuid: string, facts: StageFacts): OrganizerColumn['speed'] {
  const { waypoints, stageSpeed, current_style, settings } = facts.route
  const pace = stageSpeed || ASSUMED_PACE
  const zone = neutralisationAt(waypoints, uuid, pace)
  if (zone) return { header: 'NEUTRAL', text: `${Math.round(zone.minutes)} MIN`, isEditable: false }
  // A road rally sets times, and its speeds follow from them.
  if (current_style === 'road_rally' || !speedRowOf(facts, uuid)) return undefined
  const speed = stageSpeedAt(waypoints, uuid, pace)
  return { header: 'AVG SPEED', text: `${speed}${speedUnitLabelUpper(settings.units)}`, isEditable: true }
}

export function organizerColumn(waypoint: Waypoint, facts: StageFacts): OrganizerColumn {
  const { t_uuid, t_cap, t_ss, waypointid } = waypoint
  const { waypoints, stageStartTime, stageSpeed, settings } = facts.route
  const isStageStart = t_uuid === facts.firstShown
  const start = stageStartTime || DEFAULT_STAGE_START_TIME
  const isLast = waypointid === waypoints.at(-1)?.waypointid
  return {
    isStageStart,
    time: isStageStart
      ? start.slice(0, 5)
      : firstCarEta(waypoints, t_uuid, start, stageSpeed || ASSUMED_PACE, facts.anchors),
    speed: speedBox(t_uuid, facts),
    cap: t_cap === undefined || isLast ? '---' : t_cap.toFixed(0),
    coordinates: coordsToString(waypoint, settings.coordFormat).split('\n'),
    isInStage: Boolean(t_ss),
  }
}
