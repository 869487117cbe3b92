/*
 * Looks up what the itinerary knows of a waypoint and words it for the plan. Rows and stage facts
 * are matched to waypoints by `t_uuid`, and whatever isn't found becomes null or an empty text.
 */
import type { Route, Units, Waypoint } from '@/model/types'
import type { ItineraryRow } from '@/types/itinerary'
import { firstDueAt, speedAt, type StageFacts } from '@/utils/itinerary/stageFacts'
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

/**
 * One shared object for every missing waypoint, so a caller must not change it.
 */
const EMPTY: SafetyPlanContext = {
  avgSpeed: null,
  firstDue: null,
  isStageStart: false,
  controlOpens: null,
  organizerNote: '',
}

/**
 * Blank texts fall away and the others are trimmed, one to a line.
 */
const organizerNoteText = ({ organizerNotes }: Waypoint): string =>
  (organizerNotes?.elements ?? [])
    .flatMap((element) => (element.type === 'Text' && element.text?.trim()) || [])
    .join('\n')

export function safetyPlanContextFor(waypoint: Waypoint | undefined, stage: StageFacts): SafetyPlanContext {
  if (!waypoint) return EMPTY
  const { t_uuid } = waypoint
  return {
    avgSpeed: speedAt(t_uuid, stage),
    firstDue: firstDueAt(t_uuid, stage),
    isStageStart: t_uuid === stage.firstShown,
    controlOpens: stage.rows.find(({ waypointId }) => waypointId === t_uuid)?.openingTime ?? null,
    organizerNote: organizerNoteText(waypoint),
  }
}

/** "TC3" of a control, else "WP 12". */
export function waypointControlLabel({ t_uuid, t_ordinal }: Waypoint, rows: readonly ItineraryRow[]): string {
  // A blank id counts as none: " tc3 " gives "TC3", while "  " falls back to the ordinal.
  const control = rows.find(({ waypointId }) => waypointId === t_uuid)?.controlId?.trim()
  return control ? control.toUpperCase() : `WP ${t_ordinal ?? '?'}`
}

/**
 * Anything but "statute" is taken as metric.
 */
export const unitsOf = ({ settings }: Pick<Route, 'settings'>): Units =>
  settings.units === 'statute' ? 'statute' : 'metric'

/** The route's length, which is kept in the roadbook's own unit. */
export const stageLengthText = (route: Pick<Route, 'settings' | 't_totalDistance'>): string =>
  `${(route.t_totalDistance || 0).toFixed(2)} ${unitShort(route.settings.units)}`
