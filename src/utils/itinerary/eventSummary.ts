import { rowsByDay, totalDistance, type EventItineraryRow } from './eventProgramme'
import { longStageDate } from './itineraryDocument'

/** A day of the event's summary page. */
export interface EventSummaryDay {
  dayNumber: number
  /** Written out; empty until the event has a date. */
  date: string
  /** Special stages alone. */
  stageCount: number
  /** From where to where the day leads. */
  sectionRange: string
  ssDistanceKm: number
  liaisonDistanceKm: number
  totalDistanceKm: number
}

/** The programme's days in short; the event begins on `startDate`, "YYYY-MM-DD". */
export function eventSummaryDays(rows: readonly EventItineraryRow[], startDate?: string): EventSummaryDay[] {
  return [...rowsByDay(rows)]
    .sort(([a], [b]) => a - b)
    .map(([dayNumber, ofDay]) => {
      const stages = ofDay.filter(({ rowType }) => rowType === 'special_stage')
      const names = (stages.length ? stages : ofDay).map(({ locationName }) => locationName).filter(Boolean)
      const ends = new Set([names[0], names.at(-1)])
      const ssDistanceKm = totalDistance(stages)
      const totalDistanceKm = totalDistance(ofDay)
      return {
        dayNumber,
        date: startDate ? longStageDate(startDate, dayNumber - 1) : '',
        stageCount: stages.length,
        sectionRange: [...ends].filter(Boolean).join(' – '),
        ssDistanceKm,
        liaisonDistanceKm: totalDistanceKm - ssDistanceKm,
        totalDistanceKm,
      }
    })
}
