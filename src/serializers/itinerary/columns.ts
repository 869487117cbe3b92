import type { Units } from '@/model/types'
import type { DueColumn, EventType, ItineraryRow } from '@/types/itinerary'
import { dueColumns, showsStageTimeColumns, standardDueTime } from '@/utils/itinerary/columns'
import { distanceUnitLabel } from '@/utils/itinerary/unitLabels'

/** A column of the itinerary's documents. */
export interface PrintedColumn {
  name:
    | 'control'
    | 'location'
    | 'ssDistance'
    | 'liaisonDistance'
    | 'totalDistance'
    | 'target'
    | DueColumn['id']
    | 'estimated'
    | 'max'
  /** Two lines, in capitals. */
  heading: readonly [string, string]
  text(row: ItineraryRow): string
}

export const EXPECTED_ARRIVAL = 'expected time of arrival'

const bracketed = (text: string | null | undefined, isBracketed: boolean): string =>
  text ? (isBracketed ? `(${text})` : text) : ''

/** What rounds to nothing is left out too: a leg in a stage leaves a trace of a liaison. */
function distance(value: number | null, isBracketed: boolean): string {
  const text = value?.toFixed(2)
  return bracketed(Number(text) ? text : '', isBracketed)
}

/** Whether the target time stands in brackets: it is then none that crews have to keep. */
export const isTargetBracketed = (row: ItineraryRow): boolean =>
  row.customAllotedTime ? row.customAllotedTimeParenthesized : row.allotedTimeParenthesized

const dueColumn = (column: DueColumn): PrintedColumn => ({
  name: column.id,
  heading: [column.label.toUpperCase(), column.subLabel.toUpperCase()],
  text: (row) =>
    bracketed(
      standardDueTime(row, column),
      column.source === 'carOffset' ? row.firstCarDueParenthesized : row.firstBikeDueParenthesized,
    ),
})

const stageTimes: readonly PrintedColumn[] = [
  {
    name: 'estimated',
    heading: ['ESTIMATED', 'TIME'],
    text: (row) => (row.rowType === 'dss' && row.estimatedTime) || '',
  },
  {
    name: 'max',
    heading: ['MAX', 'TIME'],
    text: (row) => (row.rowType === 'dss' ? bracketed(row.maxTime, row.maxTimeParenthesized) : ''),
  },
]

/** The columns that a discipline has, from left to right. */
export function printedColumns(eventType: EventType, units: Units | undefined): PrintedColumn[] {
  const unit = distanceUnitLabel(units)
  return [
    { name: 'control', heading: ['TC', 'SS'], text: (row) => row.controlId },
    { name: 'location', heading: ['LOCATION', ''], text: (row) => row.location },
    {
      name: 'ssDistance',
      heading: ['SS', unit],
      text: (row) => distance(row.ssDistanceKm, row.ssDistanceParenthesized),
    },
    {
      name: 'liaisonDistance',
      heading: ['LIAISON', unit],
      text: (row) => distance(row.liaisonDistanceKm, row.liaisonDistanceParenthesized),
    },
    {
      name: 'totalDistance',
      heading: ['TOTAL', unit],
      text: (row) =>
        row.rowType === 'ass' ? '' : distance(row.totalDistanceKm, row.totalDistanceParenthesized),
    },
    {
      name: 'target',
      heading: ['TARGET', 'TIME'],
      text: (row) =>
        row.rowType === 'ass'
          ? EXPECTED_ARRIVAL
          : bracketed(row.t_targetTime ?? (row.customAllotedTime || row.allotedTime), isTargetBracketed(row)),
    },
    ...dueColumns(eventType).map(dueColumn),
    ...(showsStageTimeColumns(eventType) ? stageTimes : []),
  ]
}

/** The target with a star where the organiser has typed it. */
export const markedTarget = (text: string, row: ItineraryRow): string =>
  text && row.rowType !== 'ass' && row.allotedTimeIsManualOverride ? `${text}*` : text

/** The discipline of a whole document. */
export const eventTypeOf = (rows: readonly ItineraryRow[]): EventType => rows[0]?.t_eventType ?? 'StageRally'
