import type { Route, Units, Waypoint } from '@/model/types'
import type { ItineraryRow } from '@/types/itinerary'
import { dueTimeAnchors, firstCarEta, stageSpeedAt } from '@/utils/itinerary/estimates'
import { DEFAULT_STAGE_START_TIME } from '@/utils/itinerary/eventInfo'
import { ASSUMED_PACE } from '@/utils/itinerary/pace'
import { unitShort } from '@/utils/route/distanceTexts'

/** What the itinerary knows of a post. Speeds are in the roadbook's unit per hour. */
export interface SafetyPlanContext {
  avgSpeed: number | null
  /** "HH:MM". */
  firstDue: string | null
  isStageStart: boolean
  controlOpens: string | null
  organizerNote: string
}

const EMPTY: SafetyPlanContext = {
  avgSpeed: null,
  firstDue: null,
  isStageStart: false,
  controlOpens: null,
  organizerNote: '',
}

type Rows = readonly ItineraryRow[]

function itineraryRowFor(rows: Rows, uuid: string): ItineraryRow | undefined {
  return rows.find(({ waypointId }) => waypointId === uuid) ?? rows.find(({ fromWpId }) => fromWpId === uuid)
}

const organizerNoteText = ({ organizerNotes }: Waypoint): string =>
  (organizerNotes?.elements ?? [])
    .flatMap((element) => (element.type === 'Text' && element.text?.trim()) || [])
    .join('\n')

const positive = (speed: number | null | undefined): number | null => (speed && speed > 0 ? speed : null)

function firstDueAt(
  waypoint: Waypoint,
  isStageStart: boolean,
  row: ItineraryRow | undefined,
  rows: Rows,
  route: Route,
): string | null {
  const { stageStartTime, stageSpeed, waypoints } = route
  if (isStageStart) return (stageStartTime || row?.firstBikeDue || DEFAULT_STAGE_START_TIME).slice(0, 5)
  const due = row?.firstBikeDue ?? row?.firstCarDue
  if (due) return due
  const start = stageStartTime || DEFAULT_STAGE_START_TIME
  return firstCarEta(waypoints, waypoint.t_uuid, start, stageSpeed || ASSUMED_PACE, dueTimeAnchors(rows))
}

export function safetyPlanContextFor(
  waypoint: Waypoint | undefined,
  rows: Rows,
  route: Route,
): SafetyPlanContext {
  if (!waypoint) return EMPTY
  const { waypoints, stageSpeed } = route
  const row = itineraryRowFor(rows, waypoint.t_uuid)
  const carried = stageSpeedAt(waypoints, waypoint.t_uuid, stageSpeed || ASSUMED_PACE)
  const isStageStart = waypoints.find(({ show }) => show)?.t_uuid === waypoint.t_uuid
  return {
    avgSpeed: positive(row?.stageSpeedOverride ?? row?.targetSpeedKmh) ?? positive(carried),
    firstDue: firstDueAt(waypoint, isStageStart, row, rows, route) || null,
    isStageStart,
    controlOpens: row?.openingTime ?? null,
    organizerNote: organizerNoteText(waypoint),
  }
}

/** "TC3" of a control, else "WP 12". */
export function waypointControlLabel({ t_uuid, t_ordinal }: Waypoint, rows: Rows): string {
  const control = rows.find(({ waypointId }) => waypointId === t_uuid)?.controlId?.trim()
  return control ? control.toUpperCase() : `WP ${t_ordinal ?? '?'}`
}

export const unitsOf = ({ settings }: Pick<Route, 'settings'>): Units =>
  settings.units === 'statute' ? 'statute' : 'metric'

/** The route's length, which is kept in the roadbook's own unit. */
export const stageLengthText = (route: Pick<Route, 'settings' | 't_totalDistance'>): string =>
  `${(route.t_totalDistance || 0).toFixed(2)} ${unitShort(route.settings.units)}`
