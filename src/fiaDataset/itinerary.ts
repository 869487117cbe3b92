import type { ControlZone } from '@/model/icons/iconRecord'
import type { Route, Waypoint } from '@/model/types'
import { controlOptions, zoneLabel } from '@/utils/controls/controlZones'
import { clockToMinutes, formatMinutesToTime } from '@/utils/itinerary/clockTexts'
import { getEventType } from '@/utils/itinerary/eventType'
import { fallbackPace } from '@/utils/itinerary/pace'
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

/** A control, or one end of a zone at a control. Distances are in the roadbook's own unit. */
export interface DerivedRow {
  kind: RowKind
  label: string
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
}

const isSpeed = (speed: number | undefined): speed is number => Number(speed) > 0

/** The zones that a waypoint's time control stands at. */
export const zonesOf = ({ tulip, notes }: Waypoint): readonly ControlZone[] =>
  controlOptions([...(tulip?.elements ?? []), ...(notes?.elements ?? [])]).zones

/** The stage's schedule as its signs tell it. */
export function deriveItinerary(
  route: Pick<Route, 'waypoints' | 'current_style'>,
  { startTime, averageSpeed }: StageTiming = {},
): DerivedItinerary {
  const shown = route.waypoints.filter(({ show }) => show)
  const pace = isSpeed(averageSpeed) ? averageSpeed : fallbackPace(getEventType(route.current_style), shown)
  const dueAt = startTime ? clock(startTime) : () => ({})
  const rows: DerivedRow[] = []
  let [ssKm, liaisonKm, printed] = [0, 0, 0]
  let inSection = false
  let minutes = 0
  /** Driven since the last row. */
  let leg = 0

  const add = (row: Pick<DerivedRow, 'kind' | 'label' | 'avgSpeed' | 'zone'>, waypoint: Waypoint) => {
    minutes += (leg / (row.avgSpeed ?? pace)) * 60
    leg = 0
    rows.push({ ...row, ssKm, liaisonKm, totalKm: printed, waypointId: waypoint.t_uuid, ...dueAt(minutes) })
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
    add({ kind, label, avgSpeed }, waypoint)
  }
  return { rows }
}

function clock(startTime: string): (minutes: number) => Pick<DerivedRow, 'dueTime' | 'dueDay'> {
  const start = clockToMinutes(startTime)
  if (start === null) return () => ({ dueTime: '' })
  return (minutes) => {
    const due = start + Math.round(minutes)
    return { dueTime: formatMinutesToTime(due), dueDay: Math.floor(due / (24 * 60)) }
  }
}
