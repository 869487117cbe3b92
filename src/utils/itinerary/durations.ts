import type { ItineraryRow } from '@/types/itinerary'
import { clockToMinutes, formatTimeString, minutesBetween } from './clockTexts'

/** For a stage whose author has set no speed at all. */
const ASSUMED_STAGE_SPEED = 80

const speedOf = ({ stageSpeedOverride, targetSpeedKmh }: ItineraryRow): number =>
  stageSpeedOverride || targetSpeedKmh || 0

/** The finish of a stage; none for one that another stage follows unfinished. */
function finishOf(
  start: ItineraryRow,
  position: number,
  rows: readonly ItineraryRow[],
): ItineraryRow | undefined {
  const next = rows.find(
    ({ rowType, waypointId }, index) =>
      index > position && (rowType === 'dss' || (rowType === 'ass' && waypointId !== start.waypointId)),
  )
  return next?.rowType === 'ass' ? next : undefined
}

/** How long a stage takes: from due to due, or by its distance where nobody is due. */
function stageDuration(start: ItineraryRow, end: ItineraryRow): string | null {
  const distance = end.ssDistanceKm ?? 0
  if (!(distance > 0)) return null
  const { firstBikeDue: from } = start
  const { firstBikeDue: to } = end
  if (start !== end && from && to && clockToMinutes(from) !== null && clockToMinutes(to) !== null)
    return formatTimeString(minutesBetween(from, to) * 60)
  const speed = speedOf(start) || ASSUMED_STAGE_SPEED
  const raced = distance - Math.min(end.ssNeutralisedKm ?? 0, distance)
  return formatTimeString(Math.round((raced / speed) * 3600 + (end.ssNeutralisedSeconds ?? 0)))
}

export function calculateDssEstimatedTime(rows: readonly ItineraryRow[]): void {
  rows.forEach((row, position) => {
    if (row.rowType !== 'dss') return
    const end = row.t_mergedStage ? row : finishOf(row, position, rows)
    if (end) row.estimatedTime = stageDuration(row, end)
  })
}

const distanceAt = ({ totalDistanceKm, cumulativeKm }: ItineraryRow): number =>
  totalDistanceKm ?? cumulativeKm

/** The first control behind a row that sets the speed shows how long the way to it takes. */
export function calculateArrivalEstimatedTime(rows: readonly ItineraryRow[]): void {
  let from: ItineraryRow | null = null
  for (const row of rows) {
    if (row.isSpeedEditable && speedOf(row) > 0) from = row
    else if (row.rowType === 'control' && from) {
      const leg = distanceAt(row) - distanceAt(from)
      if (leg > 0) row.estimatedTime = formatTimeString(Math.round((leg / speedOf(from)) * 3600))
      if (!row.isSpeedEditable) from = null
    }
  }
}
