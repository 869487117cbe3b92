/*
 * Builds the rows for stage starts and for finishes that have to be inserted, and moves the shared
 * engine state on with them. createDssRow only shapes a row, while the other builders take a
 * Visit, whose distances and due times are already fixed, and change the state for the waypoints
 * that follow. Each has to read and write that state in its own order. At one waypoint the
 * inserted finish comes first, because starting a part or a stage clears the distance and
 * neutralisation sums that its row shows.
 */
import type { Waypoint } from '@/model/types'
import type { ItineraryRow } from '@/types/itinerary'
import { ACTION_DEFAULT_LOCATIONS } from '@/utils/controls/actions'
import { getNextSsPart } from '@/utils/controls/controlIdentifiers'
import { addMinutesToClockTime, formatTimeString } from '../clockTexts'
import { createItineraryRow } from '../itineraryRow'
import { stageSpeedOf } from '../roadSpeed'
import { closeStage, measureLiaisonsFrom, openStage, startPart, type ItineraryEngineState } from './state'
import type { Visit } from './visit'

/** Minutes between a control and the stage start behind it, unless its author says otherwise. */
export const START_BUFFER_MINUTES = 5

/**
 * The first group has to be given by each caller; the partial one may be left out, and
 * targetTimeFixed is then false.
 */
type StartFields = Pick<
  ItineraryRow,
  | 'controlId'
  | 'location'
  | 'firstBikeDue'
  | 'firstCarDue'
  | 'maxTime'
  | 'cumulativeKm'
  | 'targetSpeedKmh'
  | 'ssPart'
  | 'isPrologue'
> &
  Partial<Pick<ItineraryRow, 'liaisonDistanceKm' | 'targetTimeFixed' | 'controlIdFixed'>> & {
    bufferMinutes: number
  }

/** Every stage start shows the buffer before it, and sets the speed of the stage. */
export function createDssRow(waypoint: Waypoint, { bufferMinutes, ...fields }: StartFields): ItineraryRow {
  // The fields are spread after targetTimeFixed, so a caller can override that default, but before
  // the rest, which holds for every start. A buffer of 5 minutes gives an idealTimeSeconds of 300.
  return createItineraryRow(crypto.randomUUID(), 'SS', 'dss', waypoint.t_uuid, {
    targetTimeFixed: false,
    ...fields,
    controlIdentifier: fields.controlId,
    locationName: fields.location,
    customAllotedTime: formatTimeString(bufferMinutes * 60) || null,
    idealTimeSeconds: bufferMinutes * 60,
    stageSpeedOverride: stageSpeedOf(waypoint),
    isSpeedEditable: true,
    allotedTimeIsManualOverride: false,
    isItalic: true,
    customAllotedTimeParenthesized: true,
    firstBikeDueParenthesized: true,
    firstCarDueParenthesized: true,
    estimatedTimeParenthesized: true,
  })
}

const startLocation = ({ safetyData }: Waypoint): string =>
  safetyData?.dssCustomLocation || ACTION_DEFAULT_LOCATIONS.OpenSS

/**
 * Reads the state at the moment of the call, so the part has to be advanced or the stage opened
 * before. Callers spread the result first and may override single fields after it.
 */
const startFields = ({ km, speed, maxTime }: Visit, state: ItineraryEngineState) => ({
  maxTime,
  cumulativeKm: km,
  targetSpeedKmh: speed,
  ssPart: state.currentSSPart,
  isPrologue: state.inPrologue,
})

/** The finish of a stage, or of a part, where the roadbook has no flag: crews arrive at a zone. */
export function insertFinish(visit: Visit, state: ItineraryEngineState): ItineraryRow {
  const { waypoint, km, names } = visit
  const endsPart = names.turn.inserts === 'part finish'
  const location = waypoint.safetyData?.postNameASS || ACTION_DEFAULT_LOCATIONS.CloseSS
  // Built before the state changes below, since it shows the sums of the part that ends here.
  const row = createItineraryRow(crypto.randomUUID(), 'SS', 'ass', waypoint.t_uuid, {
    controlId: names.insertedFinish,
    controlIdentifier: names.insertedFinish,
    controlIdFixed: true,
    location,
    locationName: location,
    ssDistanceKm: state.ssPartialAccumulator,
    ssNeutralisedKm: state.ssNeutralisedKm,
    ssNeutralisedSeconds: state.ssNeutralisedSeconds,
    totalDistanceKm: km,
    cumulativeKm: km,
    firstBikeDue: visit.firstBikeDue,
    firstCarDue: visit.firstCarDue,
    estimatedTime: visit.estimatedTime,
    maxTime: visit.maxTime,
    isItalic: true,
    isExpectedArrival: true,
    firstBikeDueParenthesized: true,
    firstCarDueParenthesized: true,
    estimatedTimeParenthesized: true,
    targetSpeedKmh: visit.speed,
    ssPart: state.currentSSPart || undefined,
    isPrologue: state.inPrologue,
    allotedTimeIsManualOverride: false,
  })
  // Parts add up: finishes after 30 and 20 km leave 50 in the total.
  state.totalSSDistance += state.ssPartialAccumulator
  // The control's own row still shows the way to it, as visit.liaison was worked out before this
  // reset.
  measureLiaisonsFrom(km, state)
  if (endsPart) {
    // The timed distance is a share of the driven one, so both return to zero together. Legs in
    // the gap count up again from here until startPart clears them.
    state.ssPartialAccumulator = 0
    state.ssDistanceChargedKm = 0
    state.inPartGap = true
  } else closeStage(state)
  return row
}

/** The next part of a stage starts a buffer after the neutralisation has ended. */
export function startNextPart(visit: Visit, state: ItineraryEngineState): ItineraryRow {
  const { waypoint, km, names } = visit
  const typed = waypoint.safetyData
  // A typed buffer of 0 is kept; only a missing one becomes 5.
  const bufferMinutes = typed?.dssBufferMinutes ?? START_BUFFER_MINUTES
  // An arrival due at 10:00 with a buffer of 5 gives 10:05; without a due time there is none for
  // the start either.
  const behind = (due: string | null) => due && addMinutesToClockTime(due, bufferMinutes)
  // Has to come before startFields, which would otherwise put the part that has ended on the row.
  state.currentSSPart = getNextSsPart(state.currentSSPart)
  const row = createDssRow(waypoint, {
    ...startFields(visit, state),
    controlId: names.partStart,
    location: startLocation(waypoint),
    firstBikeDue: typed?.customFirstBikeDue || behind(visit.firstBikeDue),
    firstCarDue: typed?.customFirstCarDue || behind(visit.firstCarDue),
    liaisonDistanceKm: km - state.prevItineraryRowDistance,
    bufferMinutes,
  })
  // Only after the row is built, as is measureLiaisonsFrom, which moves the point that the row's
  // liaison is measured from: 112 km less a last row at 100 gives 12.
  startPart(state)
  // Later waypoints are timed from this clock, so the buffer delays them too: 5 minutes add 300
  // seconds.
  state.cumulativeAllotedTimeSeconds += bufferMinutes * 60
  measureLiaisonsFrom(km, state)
  return row
}

/** A restart outside a stage opens one; its buffer is shown, not charged. */
export function restartStage(visit: Visit, state: ItineraryEngineState): ItineraryRow {
  const { waypoint, names, firstBikeDue, firstCarDue } = visit
  // Opened before startFields reads the state, so that the row shows part A. Null means that no
  // stated duration applies to this stage.
  openStage(state, null)
  return createDssRow(waypoint, {
    ...startFields(visit, state),
    controlId: names.restart,
    // Only the header of a special stage numbers one.
    controlIdFixed: state.eventType === 'StageRally',
    location: startLocation(waypoint),
    firstBikeDue,
    firstCarDue,
    isPrologue: false,
    bufferMinutes: waypoint.safetyData?.dssBufferMinutes ?? START_BUFFER_MINUTES,
  })
}
