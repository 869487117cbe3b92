import type { WaypointSafetyData } from '@/model/safety/types'
import type { SectionHeader, Waypoint } from '@/model/types'
import type { EventType, FIARowType, ItineraryRow } from '@/types/itinerary'
import { waypointControlOptions } from '../controls/controlIdentifiers'
import { controlZonesLabel } from '../controls/controlZones'
import { getControlIcon } from '../controls/waypointIcons'
import { parseAllotedTimeToSeconds } from './clockTexts'
import { stageNameFromWaypoint } from './stageMerging'
import { typedDuration } from './typedTime'

/** The cells that an organiser types in. Rows are derived, so each text is stored where its row reads it. */
export type EditedColumn = 'control' | 'location' | 'speed' | 'target' | 'max'

export type CellEdit =
  /** `itinerary`: what changes in the waypoint's safety record. */
  | { waypoint: Waypoint; itinerary: WaypointSafetyData }
  | { speed: number | null }
  /** Of the waypoint's own section header, or else of the nearest one before it. */
  | { header: keyof SectionHeader; value: string | number | undefined }

const WITH_HEADER: ReadonlySet<FIARowType> = new Set(['control', 'dss', 'ass'])

/** Whether a road rally's section header names what the cell shows. */
function isFromHeader(
  { rowType }: ItineraryRow,
  column: EditedColumn,
  waypoint: Waypoint,
  eventType: EventType,
): boolean {
  if (eventType === 'CrossCountry' || !WITH_HEADER.has(rowType)) return false
  const hasHeader = Boolean(waypoint.sectionHeader ?? waypoint.t_sectionHeader)
  // Controls within a section are numbered by themselves.
  if (column === 'control') return rowType === 'control' ? Boolean(waypoint.sectionHeader) : hasHeader
  // A stage's finish has a name of its own, which no header holds.
  return column === 'location' && rowType !== 'ass' && hasHeader && !waypoint.t_onTheWay
}

/** The speed in force at a row. One that was set in the other unit has no end of decimals. */
export function speedText({ stageSpeedOverride, targetSpeedKmh }: ItineraryRow): string {
  const speed = stageSpeedOverride || targetSpeedKmh
  return speed ? String(Math.round(speed * 10) / 10) : ''
}

/** The text that the editor of a cell begins with; undefined where nothing can be typed. */
export function editedText(
  row: ItineraryRow,
  column: EditedColumn,
  waypoint: Waypoint | undefined,
  eventType: EventType,
): string | undefined {
  const { rowType, customAllotedTime } = row
  if (!waypoint) return undefined
  // What an author has written on the drawing of a stage's start is changed there.
  const drawn = eventType !== 'CrossCountry' && rowType === 'dss' ? stageNameFromWaypoint(waypoint) : null
  switch (column) {
    case 'control':
      if (row.controlIdFixed || drawn) return undefined
      return eventType === 'CrossCountry' || waypoint.sectionHeader
        ? row.controlId.replace(/\*$/, '')
        : undefined
    case 'location':
      if (drawn?.name) return undefined
      if (rowType === 'service-location') return getControlIcon(waypoint)?.location ?? ''
      return row.locationFixed && !isFromHeader(row, column, waypoint, eventType)
        ? undefined
        : withoutZones(row, waypoint)
    case 'speed':
      return row.isSpeedEditable ? speedText(row) || '60' : undefined
    case 'target':
      if (row.targetTimeFixed) return undefined
      return rowType === 'dss' || rowType === 'control' ? (customAllotedTime ?? '') : undefined
    case 'max':
      return rowType === 'dss' ? (row.maxTime ?? '') : undefined
  }
}

/** The zones that a control stands at follow its name by themselves. */
export function withoutZones({ rowType, location }: ItineraryRow, waypoint: Waypoint): string {
  const zones = rowType === 'control' && controlZonesLabel(waypointControlOptions(waypoint).zones)
  return zones && location.endsWith(zones) ? location.slice(0, -zones.length).trim() : location
}

const LOCATION_FIELDS: Partial<Record<FIARowType, keyof WaypointSafetyData>> = {
  refuel: 'postNameRefuel',
  'remote-service': 'postNameRemoteService',
  dss: 'dssCustomLocation',
  ass: 'postNameASS',
  neutralization: 'postNameNZ',
  'depart-transfer': 'postNameDT',
}

/** What a typed text changes; an empty one gives the cell back to the itinerary. */
export function cellEdit(
  row: ItineraryRow,
  column: EditedColumn,
  typed: string,
  waypoint: Waypoint,
  eventType: EventType,
): CellEdit {
  const text = typed.trim()
  const { rowType } = row
  if (isFromHeader(row, column, waypoint, eventType)) return headerEdit(rowType, column, text, waypoint)
  const changed = (itinerary: WaypointSafetyData): CellEdit => ({ waypoint, itinerary })
  switch (column) {
    case 'control': {
      const field = rowType === 'dss' ? 'dssCustomControlId' : 'customControlId'
      return changed({ [field]: text.replace(/\*$/, '') || undefined })
    }
    case 'location':
      return rowType === 'service-location'
        ? { waypoint: withVenue(waypoint, text), itinerary: { postName: text } }
        : changed({ [LOCATION_FIELDS[rowType] ?? 'customLocation']: text || undefined })
    case 'speed': {
      const speed = Number.parseFloat(text.replace(',', '.'))
      return { speed: speed > 0 ? speed : null }
    }
    case 'target': {
      const time = typedDuration(text) || undefined
      return rowType === 'dss'
        ? changed({ dssBufferMinutes: parseAllotedTimeToSeconds(time) / 60 })
        : changed({ customAllotedTime: time })
    }
    case 'max':
      return changed({ customMaxTime: text || undefined })
  }
}

function headerEdit(
  rowType: FIARowType,
  column: EditedColumn,
  text: string,
  { sectionHeader }: Waypoint,
): CellEdit {
  if (column === 'location') {
    // A stage has a name of its own; the header's other names are those of the controls around it.
    const own = rowType === 'dss' ? 'sSName' : 'tcStart'
    return { header: sectionHeader ? own : 'tcEnd', value: text }
  }
  if (rowType === 'control') return { header: 'tcStartNumber', value: text.replace(/^TC\s*/i, '') }
  const [number] = /^\d\S*/.exec(text.replace(/^[DA]?SS\s*/i, '')) ?? ['']
  return {
    header: 'sSOrdinal',
    value: Number.parseInt(number, 10) > 0 ? Number(number) || number : undefined,
  }
}

/** The waypoint with another place on the icon of its control. */
function withVenue(waypoint: Waypoint, location: string): Waypoint {
  const control = getControlIcon(waypoint)
  const named = <T extends object>(element: T): T =>
    element === control ? { ...element, location } : element
  const { tulip, notes, waypointIcon } = waypoint
  return {
    ...waypoint,
    tulip: tulip && { ...tulip, elements: tulip.elements.map(named) },
    notes: notes && { ...notes, elements: notes.elements.map(named) },
    waypointIcon: waypointIcon && named(waypointIcon),
  }
}
