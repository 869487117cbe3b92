import type { Waypoint } from '@/model/types'
import { collectWaypointIcons } from '@/utils/controls/waypointIcons'
import { addMinutesToClockTime } from '../clockTexts'
import type { ItineraryEngineState } from './state'

/** The clock times of a waypoint's rows; null leaves the cell empty. */
export interface DueTimes {
  firstBikeDue: string | null
  firstCarDue: string | null
  estimatedTime: string | null
  maxTime: string | null
}

/** Started minutes count whole, but not for the dust that divisions leave. */
export const wholeMinutes = (seconds: number): number => Math.ceil(Math.round(seconds * 1000) / 60_000)

/** Typed times hold for their own row; the clock runs on from the stage start. */
export function dueTimesOf(waypoint: Waypoint, state: ItineraryEngineState, seconds: number): DueTimes {
  const typed = waypoint.safetyData
  const isCrossCountry = state.eventType === 'CrossCountry'
  const typedBike = isCrossCountry && typed?.customFirstBikeDue
  const typedCar = isCrossCountry && typed?.customFirstCarDue
  const computed =
    state.stageStartTime &&
    (state.isFirstItineraryRow
      ? state.stageStartTime
      : addMinutesToClockTime(state.stageStartTime, wholeMinutes(seconds)))
  const firstBikeDue = typedBike || typedCar || computed || null
  const stated = collectWaypointIcons(waypoint).find(({ maximumTime }) => maximumTime)
  return {
    firstBikeDue,
    firstCarDue: firstBikeDue && (typedCar || addMinutesToClockTime(firstBikeDue, state.carDueOffsetMinutes)),
    estimatedTime: typed?.customEstimatedTime || firstBikeDue,
    maxTime: typed?.customMaxTime || stated?.maximumTime || null,
  }
}
