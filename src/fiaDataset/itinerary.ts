import type { ControlZone } from '@/model/icons/iconRecord'
import type { Route, Waypoint } from '@/model/types'
import type { FIARowType } from '@/types/itinerary'
import { controlOptions, zoneLabel } from '@/utils/controls/controlZones'
import { clockToMinutes, formatMinutesToTime } from '@/utils/itinerary/clockTexts'
import { fallbackPace } from '@/utils/itinerary/pace'
import { firstDueAt, type StageFacts } from '@/utils/itinerary/stageFacts'
import { hasTag } from './tags'

/** The first tag that a waypoint carries decides what its row is. */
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
const ITINERARY_ROWS: Partial<Record<RowKind, FIARowType>> = { DSS: 'dss', ASS: 'ass', TC: 'control' }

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
  /** Midnights between the start and `dueTime`. */
  dueDay?: number
}

export interface DerivedItinerary {
  rows: DerivedRow[]
}

export interface StageTiming {
  /** "HH:MM". */
  startTime?: string
  /** In the roadbook's unit per hour. */
  averageSpeed?: number
  /** The event's itinerary: its times, numbers and names hold for the dataset too. */
  itinerary?: StageFacts
}

const isSpeed = (speed: number | undefined): speed is number => Number(speed) > 0

/** The zones that a waypoint's time control stands at. */
export const zonesOf = ({ tulip, notes }: Waypoint): readonly ControlZone[] =>
  controlOptions([...(tulip?.elements ?? []), ...(notes?.elements ?? [])]).zones

/** The stage's schedule as its signs tell it. */
export function deriveItinerary(
  route: Pick<Route, 'waypoints' | 'current_style' | 'settings'>,
  { startTime, averageSpeed, itinerary }: StageTiming = {},
): DerivedItinerary {
  const shown = route.waypoints.filter(({ show }) => show)
  const pace = isSpeed(averageSpeed) ? averageSpeed : fallbackPace({ ...route, waypoints: shown })
  const clock = startTime ? clockFrom(startTime) : undefined
  const rows: DerivedRow[] = []
  let [ssKm, liaisonKm, printed] = [0, 0, 0]
  let inSection = false
  let minutes = 0
  /** Driven since the last row. */
  let leg = 0

  const add = (
    row: Pick<DerivedRow, 'kind' | 'label' | 'avgSpeed' | 'zone' | 'code'>,
    { t_uuid }: Waypoint,
  ) => {
    minutes += (leg / (row.avgSpeed ?? pace)) * 60
    leg = 0
    const due = itinerary && clock ? clock.at(firstDueAt(t_uuid, itinerary)) : clock?.after(minutes)
    rows.push({ ...row, ssKm, liaisonKm, totalKm: printed, waypointId: t_uuid, ...due })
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
    const [, kind, label] = ROW_KINDS.find(([tag]) => hasTag(waypoint, tag)) ?? []
    if (!kind) continue
    if (kind === 'DSS' || kind === 'ASS') inSection = kind === 'DSS'
    const avgSpeed = [waypoint.organizerNotesSpeed, waypoint.t_speed].find(isSpeed) ?? pace
    add({ kind, label, avgSpeed, ...(itinerary && named(kind, waypoint, itinerary)) }, waypoint)
  }
  return { rows }
}

/** A road rally's finish has no row of its own in the itinerary, but a number in the roadbook. */
function named(
  kind: RowKind,
  { t_uuid, t_controlId }: Waypoint,
  { rows }: StageFacts,
): Partial<Pick<DerivedRow, 'label' | 'code'>> {
  const type = ITINERARY_ROWS[kind]
  const row = rows.find(({ waypointId, rowType }) => waypointId === t_uuid && rowType === type)
  if (row) return { label: row.location, code: row.controlIdentifier }
  return kind === 'ASS' && t_controlId?.startsWith(kind) ? { code: t_controlId } : {}
}

type Due = Pick<DerivedRow, 'dueTime' | 'dueDay'>

const DAY = 24 * 60

/** Tells due times with their day: by the minutes since the start, or by the clock, which only goes forward. */
function clockFrom(startTime: string): { after(minutes: number): Due; at(time: string | null): Due } {
  const start = clockToMinutes(startTime)
  let last = start ?? 0
  const dueAt = (minutes: number): Due => {
    last = minutes
    return { dueTime: formatMinutesToTime(minutes), dueDay: Math.floor(minutes / DAY) }
  }
  return {
    after: (minutes) => (start === null ? { dueTime: '' } : dueAt(start + Math.round(minutes))),
    at(time) {
      const minutes = clockToMinutes(time ?? '')
      if (start === null || minutes === null) return { dueTime: '' }
      return dueAt(minutes + Math.max(0, Math.ceil((last - minutes) / DAY)) * DAY)
    },
  }
}
