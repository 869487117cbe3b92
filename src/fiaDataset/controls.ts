import { KM_PER_MILE } from '@/constants'
import type { ControlZone, ZoneType } from '@/model/icons/iconRecord'
import type { Route } from '@/model/types'
import { clockToMinutes } from '@/utils/itinerary/clockTexts'
import type { Control, ControlUsage } from './document'
import { audit, fiaId, pointAt, type ExportContext } from './identity'
import { deriveItinerary, type DerivedRow, type RowKind, type StageTiming } from './itinerary'
import { hasTag } from './tags'

/** Zones whose ends are controls of the schedule; no other zone is taken for one of these. */
const ZONE_CONTROL_TYPES: Partial<Record<ZoneType, Record<ControlZone['direction'], string>>> = {
  regroup: { in: 'regroupIn', out: 'regroupOut' },
  service: { in: 'serviceIn', out: 'serviceOut' },
  parc_ferme: { in: 'parcFermeIn', out: 'parcFermeOut' },
}

const ROW_CONTROL_TYPES: Partial<Record<RowKind, string>> = {
  TC: 'timeControl',
  DSS: 'stageStart',
  ASS: 'stageStop',
  PC: 'timeControl',
}

/** By the control's type, or by the kind of its row where several have the same type. */
const CODE_PREFIXES: ReadonlyMap<string, string> = new Map([
  ['PC', 'PC'],
  ['timeControl', 'TC'],
  ['stageStart', 'DSS'],
  ['stageStop', 'ASS'],
  ['stageCheckIn', 'CI'],
  ['flyingFinish', 'FF'],
  ['regroupIn', 'RG-IN'],
  ['regroupOut', 'RG-OUT'],
  ['serviceIn', 'SV-IN'],
  ['serviceOut', 'SV-OUT'],
  ['parcFermeIn', 'PF-IN'],
  ['parcFermeOut', 'PF-OUT'],
])

export interface ControlProblem {
  kind: 'no-time' | 'unmapped-zone'
  item: string
  message: string
}

/** Something that the format asks for and no roadbook states. */
export interface ControlAssumption {
  field: 'controlPenalties' | 'timingPrecision'
  value: string
  /** How many controls it was assumed for. */
  count: number
  message: string
}

export interface ControlOptions extends ExportContext {
  sectionId: string
  /** The day on which the stage starts, "YYYY-MM-DD". */
  legDate?: string
  /** How far the event's clocks are ahead of UTC when the stage starts. */
  utcOffsetMinutes: number | null
  derive?: StageTiming
}

export interface MappedControls {
  controls: Control[]
  usages: ControlUsage[]
  assumptions: ControlAssumption[]
  problems: ControlProblem[]
}

const round3 = (value: number): number => Math.round(value * 1000) / 1000

/** Gives each control a code of its own: the itinerary's number, unless another one has it already. */
class ControlCodes {
  private readonly given = new Set<string>()
  private readonly ordinals = new Map<string, number>()

  constructor(private readonly numbers: ReadonlySet<string | undefined>) {}

  next(kind: string, number: string | undefined): string {
    let ordinal = (this.ordinals.get(kind) ?? 0) + 1
    const counted = () => `${CODE_PREFIXES.get(kind) ?? 'CTRL'}${ordinal}`
    const isNumbered = number && !this.given.has(number)
    while (!isNumbered && (this.given.has(counted()) || this.numbers.has(counted()))) ordinal++
    const code = isNumbered ? number : counted()
    this.ordinals.set(kind, ordinal)
    this.given.add(code)
    return code
  }
}

/** The stage's controls, and when the first car is due at each. */
export function mapControls(route: Route, options: ControlOptions): MappedControls {
  const { sectionId, legDate, utcOffsetMinutes } = options
  const { rows, start } = deriveItinerary(route, options.derive)
  const kmPerUnit = route.settings.units === 'statute' ? KM_PER_MILE : 1
  const waypoints = new Map(route.waypoints.map((waypoint) => [waypoint.t_uuid, waypoint]))
  const atBoundary = new Set(
    rows.filter(({ zone }) => zone && ZONE_CONTROL_TYPES[zone.type]).map(({ waypointId }) => waypointId),
  )
  const mapped: MappedControls = { controls: [], usages: [], assumptions: [], problems: [] }
  const codes = new ControlCodes(new Set(rows.map(({ code }) => code)))
  let before: { liaisonKm: number; dueMinutes?: number } | undefined

  for (const row of rows) {
    // The ends of its zones stand for such a time control.
    if (row.kind === 'TC' && atBoundary.has(row.waypointId)) continue
    const waypoint = waypoints.get(row.waypointId ?? '')
    const types = row.zone ? zoneTypes(row, row.zone, mapped.problems) : [ROW_CONTROL_TYPES[row.kind]]
    if (!row.zone && waypoint && hasTag(waypoint, 'checkin')) types.push('stageCheckIn')

    for (const type of types) {
      if (!type) continue
      const order = mapped.usages.length + 1
      const code =
        type === 'stageCheckIn'
          ? codes.next(type, undefined)
          : codes.next(row.kind === 'PC' ? row.kind : type, row.code)
      const key = `${row.waypointId || `row-${order}`}/${type}`
      if (waypoint && Number.isFinite(waypoint.lat))
        mapped.controls.push({
          ...audit(`${key}/control`, options),
          name: row.label || code,
          location: pointAt(`${key}/at`, waypoint.lat, waypoint.lon, options),
        })

      const due = toIsoInstant(daysAfter(legDate, row.dueMinutes), row.dueTime, utcOffsetMinutes)
      if (!due && row.dueTime) mapped.problems.push(noTime(row))
      // From the start, where the first control isn't there.
      const minutes = before
        ? minutesBetween(before.dueMinutes, row.dueMinutes)
        : minutesBetween(start, row.dueMinutes) || null
      mapped.usages.push({
        ...audit(`${sectionId}/${key}`, options),
        sectionId,
        order,
        controlId: fiaId(`${key}/control`),
        code,
        type,
        liaisonDistance: before ? round3((row.liaisonKm - before.liaisonKm) * kmPerUnit) : null,
        targetDuration: minutes === null ? null : durationOf(minutes),
        targetDurationMs: minutes === null ? null : Math.round(minutes * 60_000),
        firstCarDueDateTime: due,
        timingPrecision: 'minute',
        controlPenalties: 'all',
      })
      before = { liaisonKm: row.liaisonKm, dueMinutes: row.dueMinutes ?? before?.dueMinutes }
    }
  }
  mapped.assumptions = assumptionsFor(mapped.usages.length)
  return mapped
}

function zoneTypes(
  { label }: DerivedRow,
  { type, direction }: ControlZone,
  problems: ControlProblem[],
): (string | undefined)[] {
  const known = ZONE_CONTROL_TYPES[type]
  if (known) return [known[direction]]
  const message = `"${type} ${direction}" at "${label}" has no FIA control type, so that boundary is not in the dataset.`
  problems.push({ kind: 'unmapped-zone', item: label, message })
  return []
}

const noTime = ({ label, dueTime }: DerivedRow): ControlProblem => ({
  kind: 'no-time',
  item: label,
  message: `"${label}" has a due time of ${dueTime} but no date or time zone to anchor it to, so it is exported without one.`,
})

function assumptionsFor(count: number): ControlAssumption[] {
  if (!count) return []
  return [
    {
      field: 'controlPenalties',
      value: 'all',
      count,
      message:
        'Penalty mode "all" was assumed for every control. The schema requires one and Velmora does not record it.',
    },
    {
      field: 'timingPrecision',
      value: 'minute',
      count,
      message:
        'Timing to the minute was assumed for every control. Road and cross-country controls are normally timed to the minute.',
    },
  ]
}

/** The day on which so many minutes have passed: a stage that is run through the night ends on the next one. */
function daysAfter(isoDate: string | undefined, minutes = 0): string | undefined {
  const days = Math.floor(minutes / (24 * 60))
  const date = new Date(`${isoDate}T00:00:00Z`)
  if (!days || Number.isNaN(date.getTime())) return isoDate
  date.setUTCDate(date.getUTCDate() + days)
  return date.toISOString().slice(0, 10)
}

/** "HH:MM:SS"; the hours go on past 24. */
export function durationOf(minutes: number): string {
  const seconds = Math.max(0, Math.round(minutes * 60))
  return [seconds / 3600, (seconds / 60) % 60, seconds % 60]
    .map((part) => String(Math.floor(part)).padStart(2, '0'))
    .join(':')
}

/** "2025-06-14T07:30:00+02:00"; null unless date, clock and offset are all known. */
export function toIsoInstant(
  legDate: string | undefined,
  clock: string | undefined,
  offsetMinutes: number | null,
): string | null {
  const minutes = clockToMinutes(clock)
  if (!legDate || minutes === null || offsetMinutes === null) return null
  const sign = offsetMinutes < 0 ? '-' : '+'
  return `${legDate}T${durationOf(minutes)}${sign}${durationOf(Math.abs(offsetMinutes)).slice(0, 5)}`
}

/** Nobody is due earlier than at the control before, whatever times have been typed. */
const minutesBetween = (from: number | null | undefined, to: number | null | undefined): number | null =>
  from == null || to == null ? null : Math.max(0, to - from)
