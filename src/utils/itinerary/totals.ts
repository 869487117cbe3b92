/*
 * Adds up an itinerary's rows into stage and liaison figures for distance and time. Rows that tell
 * of other rows are dropped first, so their figures count nowhere. Liaison distance is what the
 * stages leave of the total, while times are summed from the rows of each section type.
 */
import type { ItineraryRow, ItineraryTotals } from '@/types/itinerary'

export const NO_TOTALS: Readonly<ItineraryTotals> = {
  ssDistanceKm: 0,
  liaisonDistanceKm: 0,
  totalDistanceKm: 0,
  ssTimeSeconds: 0,
  liaisonTimeSeconds: 0,
  totalTimeSeconds: 0,
  ssPercentage: 0,
}

/** They tell of other rows. */
const isNote = ({ rowType }: ItineraryRow): boolean =>
  rowType === 'refuel-info' || rowType === 'service-location'

/** Whether the row carries the distance of a whole stage, or of a part of one. */
const endsStage = ({ rowType, t_mergedStage }: ItineraryRow): boolean =>
  rowType === 'ass' || (rowType === 'dss' && t_mergedStage === true)

const sum = (figures: readonly number[]): number => figures.reduce((total, figure) => total + figure, 0)

export function calculateItineraryTotals(
  rows: readonly ItineraryRow[],
  routeTotalKm?: number,
): ItineraryTotals {
  const counted = rows.filter((row) => !isNote(row))
  // The rows' totals run on from the start, so the largest counts, not their sum. A missing or NaN
  // route length becomes 0, as one NaN would turn the whole maximum into NaN.
  const totalDistanceKm = Math.max(0, routeTotalKm || 0, ...counted.map((row) => row.totalDistanceKm ?? 0))
  // Other rows inside a stage can carry a stage distance too: a refuel 20 km into a part of 40 km
  // must not make it 60.
  const ssDistanceKm = sum(counted.filter(endsStage).map((row) => Math.max(row.ssDistanceKm ?? 0, 0)))
  const seconds = (isStage: boolean): number =>
    sum(
      counted
        .filter(({ sectionType }) => (sectionType === 'SS') === isStage)
        .map((row) => row.idealTimeSeconds),
    )
  const ssTimeSeconds = seconds(true)
  const liaisonTimeSeconds = seconds(false)
  return {
    ssDistanceKm,
    liaisonDistanceKm: Math.max(0, totalDistanceKm - ssDistanceKm),
    totalDistanceKm,
    ssTimeSeconds,
    liaisonTimeSeconds,
    totalTimeSeconds: ssTimeSeconds + liaisonTimeSeconds,
    ssPercentage: totalDistanceKm > 0 ? (ssDistanceKm / totalDistanceKm) * 100 : 0,
  }
}
