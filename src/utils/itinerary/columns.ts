import type { DueColumn, EventType, ItineraryRow } from '@/types/itinerary'

const CROSS_COUNTRY: readonly DueColumn[] = [
  { id: 'first-bike', label: 'First bike', subLabel: 'Due', source: 'firstCompetitor' },
  { id: 'first-car', label: 'First car', subLabel: 'Due', source: 'carOffset' },
]
/** No bikes compete there, so the first competitor is the first car. */
const STAGE_RALLY: readonly DueColumn[] = [
  { id: 'first-car', label: 'First car', subLabel: 'Due', source: 'firstCompetitor' },
]

export function dueColumns(eventType: EventType): readonly DueColumn[] {
  return eventType === 'CrossCountry' ? CROSS_COUNTRY : STAGE_RALLY
}

export function standardDueTime(
  row: Pick<ItineraryRow, 'firstBikeDue' | 'firstCarDue'>,
  { source }: DueColumn,
): string | null {
  return source === 'carOffset' ? row.firstCarDue : row.firstBikeDue
}

/** The estimated and the maximum times of stages; road rallies state neither. */
export const showsStageTimeColumns = (eventType: EventType): boolean => eventType === 'CrossCountry'

/** The average speeds, which only cross-country authors set. */
export const showsSpeedColumns = (eventType: EventType): boolean => eventType === 'CrossCountry'
