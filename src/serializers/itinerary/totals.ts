/*
 * Turns the totals and limits of an itinerary into the texts that the printed sheet and the
 * workbook share.
 */
import type { ItineraryTotals } from '@/types/itinerary'
import type { ItineraryDocument } from '@/types/itineraryDocuments'
import { distanceUnitLabel } from '@/utils/itinerary/unitLabels'

/** "SATURDAY TOTALS": a date that is written out begins with its weekday. */
export const dayTotalsLabel = (stageDate: string): string =>
  [/^\w+day\b/.exec(stageDate)?.[0].toUpperCase(), 'TOTALS'].filter(Boolean).join(' ')

/**
 * Both writers place these texts by position, so the order must match that of the distance
 * columns.
 */
type Distances = readonly [ss: string, liaison: string, total: string]

export const totalDistances = (totals: ItineraryTotals): Distances => [
  totals.ssDistanceKm.toFixed(2),
  totals.liaisonDistanceKm.toFixed(2),
  totals.totalDistanceKm.toFixed(2),
]

/**
 * The liaison share is what remains of 100: a stage share of 62.5 gives 62.50%, 37.50% and 100%.
 * It isn't computed from the liaison distance.
 */
export const totalShares = ({ ssPercentage }: ItineraryTotals): Distances => [
  `${ssPercentage.toFixed(2)}%`,
  `${(100 - ssPercentage).toFixed(2)}%`,
  '100%',
]

/** Empty in cross country, which knows no such limit. */
export const latenessText = ({
  maxLatenessMinutes,
}: Pick<ItineraryDocument, 'maxLatenessMinutes'>): string =>
  maxLatenessMinutes === undefined ? '' : `MAX LATENESS: ${maxLatenessMinutes} min`

export const refuelLine = ({ units }: Pick<ItineraryDocument, 'units'>, distance: number): string =>
  `LONGEST DISTANCE BETWEEN REFUELING: ${distance.toFixed(2)} ${distanceUnitLabel(units).toLowerCase()}`
