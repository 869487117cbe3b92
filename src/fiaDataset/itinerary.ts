import type { ControlZone } from '@/model/icons/iconRecord'
import type { Route, Waypoint } from '@/model/types'
import type { FIARowType, ItineraryRow } from '@/types/itinerary'
import { controlOptions, zoneLabel } from '@/utils/controls/controlZones'
import { clockToMinutes, formatMinutesToTime } from '@/utils/itinerary/clockTexts'
import { fallbackPace } from '@/utils/itinerary/pace'
import { firstDueAt, type StageFacts } from '@/utils/itinerary/stageFacts'
import { hasTag } from './tags'

/** The tags that make rows, the one that leads a waypoint first. */
const ROW_KINDS = [
  ['dss', 'DSS', 'Selective Section Start'],
  ['ass', 'ASS', 'Selective Section Finish'],
  ['fuel', 'RZ', 'Refuelling Zone'],
  ['neutralization', 'NZ', 'Neutralization'],
  ['assistance', 'RS', 'Remote Service'],
  ['timecontrol', 'TC', 'Time Control'],
  ['checkpoint', 'PC', 'Passage Control'],
] as const

export type RowKind = (typeof ROW_KINDS)[number][1] | 'ZONE'

/** The rows of the event's itinerary that say the same. */
const ITINERARY_ROWS: Partial<Record<RowKind, FIARowType>> = {
  DSS: 'dss',
  ASS: 'ass',
  TC: 'control',
  ZONE: 'control',
}

/** A control, or one end of a zone at a control. Distances are in the roadbook's own unit. */
export interface DerivedRow {
  kind: RowKind
  label: string
  /** The control's number in the itinerary. */
  code?: string
  /** Driven so far within selective sections, and outside them. */
  ssKm: number
  liaisonKm: number
  /** As the roadbook prints it. */
  totalKm: number
  /** The speed that times the way to this row. */
  avgSpeed?: number
  waypointId?: string
  zone?: ControlZone
  /** When the first car is due, "HH:MM"; absent without a start time, empty where that can't be read. */
  dueTime?: string
  /** The same in minutes since the midnight before the stage's start. */
  dueMinutes?: number
}

export interface DerivedItinerary {
  rows: DerivedRow[]
  /** When the first car starts, in minutes since midnight; null where that is not known. */
  start: number | null
}

export interface StageTiming {
  /** When the first competitor starts, "HH:MM". */
  startTime?: string
  /** Minutes that the first car starts later: bikes go first in cross country. */
  carOffsetMinutes?: number
  /** In the roadbook's unit per hour. */
  averageSpeed?: number
  /** The event's itinerary: its times, numbers and names hold for the dataset too. */
  itinerary?: StageFacts
}

const DAY = 24 * 60

const isSpeed = (speed: number | undefined): speed is number => Number(speed) > 0

/** The zones that a waypoint's time control stands at. */
export const zonesOf = ({ tulip, notes }: Waypoint): readonly ControlZone[] =>
  controlOptions([...(tulip?.elements ?? []), ...(notes?.elements ?? [])]).zones

/** The stage's schedule as its signs tell it. */
export function deriveItinerary(
  route: Pick<Route, 'waypoints' | 'current_style' | 'settings'>,
  { startTime, carOffsetMinutes = 0, averageSpeed, itinerary }: StageTiming = {},
): DerivedItinerary {
  const shown = route.waypoints.filter(({ show }) => show)
  const pace = isSpeed(averageSpeed) ? averageSpeed : fallbackPace({ ...route, waypoints: shown })
  const rows: DerivedRow[] = []
  let [ssKm, liaisonKm, printed] = [0, 0, 0]
  let inSection = false
  const startMinutes = clockToMinutes(startTime)
  const start = startMinutes === null ? null : startMinutes + carOffsetMinutes
  /** When the first car was due at the last row. */
  let due = start ?? NaN
  /** Driven since then. */
  let leg = 0

  /** When it is due at this one. A time of the itinerary is on the day that comes nearest to the time elapsed. */
  const dueAt = ({ t_uuid }: Waypoint, speed: number, row?: ItineraryRow): number => {
    const expected = due + (leg / speed) * 60
    if (!itinerary || start === null) return expected
    // A road rally has no bikes: the column of the first one is the cars'.
    const own = clockToMinutes(row?.t_eventType === 'CrossCountry' ? row.firstCarDue : row?.firstBikeDue)
    const first = clockToMinutes(firstDueAt(t_uuid, itinerary))
    const clock = own ?? (first === null ? NaN : first + carOffsetMinutes)
    const elapsed = row?.t_elapsedMinutes === undefined ? expected : start + row.t_elapsedMinutes
    return clock + Math.round((elapsed - clock) / DAY) * DAY
  }

  const add = (stated: Pick<DerivedRow, 'kind' | 'label' | 'avgSpeed' | 'zone'>, waypoint: Waypoint) => {
    const row = itinerary?.rows[rowOf(stated.kind, waypoint, itinerary)]
    const at = dueAt(waypoint, stated.avgSpeed ?? pace, row)
    leg = 0
    if (!Number.isNaN(at)) due = at
    const time = Number.isNaN(at)
      ? { dueTime: '' }
      : { dueTime: formatMinutesToTime(at), dueMinutes: Math.round(at) }
    rows.push({
      ...stated,
      ...(itinerary && named(stated.kind, waypoint, row)),
      ...{ ssKm, liaisonKm, totalKm: printed, waypointId: waypoint.t_uuid },
      ...(startTime && time),
    })
  }

  for (const waypoint of shown) {
    const distance = waypoint.t_distance ?? 0
    // The printed distance restarts at a section or a reset, where only the raw leg tells how far it was.
    const driven = waypoint.t_deltaDistance ?? Math.max(0, distance - printed)
    printed = distance
    leg += driven
    if (inSection) ssKm += driven
    else liaisonKm += driven

    for (const zone of zonesOf(waypoint)) add({ kind: 'ZONE', label: zoneLabel(zone), zone }, waypoint)
    const controls = controlsOf(waypoint, itinerary)
    if (controls.some(({ kind }) => kind === 'DSS')) inSection = true
    else if (controls.some(({ kind }) => kind === 'ASS')) inSection = false
    const avgSpeed = [waypoint.organizerNotesSpeed, waypoint.t_speed].find(isSpeed) ?? pace
    for (const control of controls) add({ ...control, avgSpeed }, waypoint)
  }
  return { rows, start }
}

/** The position of the itinerary's row that says the same, or -1. */
function rowOf(kind: RowKind, { t_uuid }: Waypoint, { rows }: StageFacts): number {
  const type = ITINERARY_ROWS[kind]
  return rows.findIndex(({ waypointId, rowType }) => waypointId === t_uuid && rowType === type)
}

/** What a waypoint's first tag says, and the other controls that the itinerary has there, in its order. */
function controlsOf(waypoint: Waypoint, itinerary?: StageFacts): Pick<DerivedRow, 'kind' | 'label'>[] {
  return ROW_KINDS.filter(([tag]) => hasTag(waypoint, tag))
    .map(([, kind, label]) => ({ kind, label, at: itinerary ? rowOf(kind, waypoint, itinerary) : -1 }))
    .filter(({ at }, index) => !index || at >= 0)
    .toSorted((a, b) => a.at - b.at)
    .map(({ kind, label }) => ({ kind, label }))
}

/** A road rally's finish has no row of its own in the itinerary, but a number in the roadbook. */
function named(
  kind: RowKind,
  { t_controlId }: Waypoint,
  row: ItineraryRow | undefined,
): Partial<Pick<DerivedRow, 'label' | 'code'>> {
  if (row) return { label: row.location, code: row.controlIdentifier }
  return kind === 'ASS' && t_controlId?.startsWith(kind) ? { code: t_controlId } : {}
}
