import type { Waypoint } from '@/model/types'
import {
  actionToFIARowType,
  isStageFinish,
  isZoneEnd,
  isZoneStart,
  type ItineraryAction,
} from '@/utils/controls/actions'
import type { ControlNames } from '@/utils/controls/controlIdentifiers'
import { getWaypointActions } from '@/utils/controls/waypointActions'
import { getIconWithTimeOption } from '@/utils/controls/waypointIcons'
import type { Allowance } from './allowance'
import { isInformational } from './controlRows'
import { wholeMinutes } from './dueTimes'
import { START_BUFFER_MINUTES } from './stageRows'
import type { ItineraryEngineState } from './state'

/* How the clock moves on along the route. */

/**
 * Seconds raced since the last row. A stage with a stated duration takes that as a whole, whatever its
 * waypoints have charged on the way.
 */
export function chargeRacing(state: ItineraryEngineState, finishes: boolean): number {
  const uncharged = state.ssPartialAccumulator - state.ssDistanceChargedKm
  state.ssDistanceChargedKm = state.ssPartialAccumulator
  if (state.inTimedZone) state.ssNeutralisedKm += uncharged
  const left = (state.statedStageSeconds ?? Infinity) - state.ssRacingSecondsCharged
  if (finishes && state.statedStageSeconds !== null) return left
  return state.inTimedZone || !(state.stageSpeed > 0)
    ? 0
    : Math.min(left, (uncharged / state.stageSpeed) * 3600)
}

/**
 * Minutes from the row before to a stage start. The buffer is for the few metres from its control; a longer way
 * takes its own time, unless the author has typed another buffer or a time for the control beside the start.
 */
export function minutesToStart(
  { safetyData }: Waypoint,
  { seconds, paceSeconds }: Allowance,
  { others }: ControlNames,
  { isFirstItineraryRow }: ItineraryEngineState,
): number {
  const typed = safetyData?.dssBufferMinutes
  if (isFirstItineraryRow) return typed ?? 0
  const hasControl = others.some(({ action }) => actionToFIARowType(action) === 'control')
  const way = hasControl ? seconds : typed == null ? paceSeconds : 0
  return Math.max(typed ?? START_BUFFER_MINUTES, way / 60)
}

/** Moves the clock on by the way to a waypoint. */
export function charge(
  racingSeconds: number,
  allowedSeconds: number,
  { source }: Allowance,
  state: ItineraryEngineState,
): void {
  state.cumulativeAllotedTimeSeconds += racingSeconds + allowedSeconds
  state.ssRacingSecondsCharged += racingSeconds
  state.sectionSecondsCharged += racingSeconds + (source === 'hold' ? 0 : allowedSeconds)
}

/** Passes the ends of neutralisations and transfers; answers the seconds that one takes which starts here. */
export function passZones(
  waypoint: Waypoint,
  { primary, others, turn }: ControlNames,
  state: ItineraryEngineState,
): number {
  const opening = [primary, ...others.map(({ action }) => action)].find(isZoneStart)
  const seconds = (opening && getIconWithTimeOption(waypoint, opening)?.options.time) ?? 0
  state.cumulativeAllotedTimeSeconds += seconds
  state.printedMinutes += wholeMinutes(seconds)
  if (turn.isOpen && !turn.inserts) state.ssNeutralisedSeconds += seconds
  const endsZone = getWaypointActions(waypoint).some(isZoneEnd)
  // A zone that ends where it starts holds the crews in one place.
  if (seconds) state.inTimedZone ||= !endsZone
  else if (endsZone) state.inTimedZone = false
  return seconds
}

/** Minutes since the due time that was printed before, beside those of the zones printed since. */
export function minutesSinceDue(
  due: number,
  names: ControlNames,
  closesNeutralisation: boolean,
  state: ItineraryEngineState,
): number {
  const since = due - state.printedMinutes
  if (printsDue(names, closesNeutralisation, state)) state.printedMinutes = due
  return since
}

/** Whether one of the waypoint's rows says when crews are due. A road rally's finishes have no rows. */
function printsDue(
  { primary, others, turn }: ControlNames,
  closesNeutralisation: boolean,
  { eventType }: ItineraryEngineState,
): boolean {
  if (eventType === 'CrossCountry' && (turn.inserts || isStageFinish(primary))) return true
  const isDueAt = (action: ItineraryAction): boolean =>
    !isInformational(actionToFIARowType(action)) && !isZoneEnd(action) && !isStageFinish(action)
  return !closesNeutralisation && [primary, ...others.map(({ action }) => action)].some(isDueAt)
}
