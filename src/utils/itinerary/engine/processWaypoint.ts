import type { Waypoint } from '@/model/types'
import type { ItineraryRow } from '@/types/itinerary'
import {
  actionToFIARowType,
  closesStage,
  isStageFinish,
  isStageStart,
  type ItineraryAction,
} from '@/utils/controls/actions'
import { getWaypointActions, itineraryRowActions } from '@/utils/controls/waypointActions'
import { getIconWithTimeOption } from '@/utils/controls/waypointIcons'
import { legDistanceOf } from '../legs'
import { getLocationName } from '../locationNames'
import { ownStageSpeed } from '../roadSpeed'
import { allowanceOf, type Allowance } from './allowance'
import { createServiceLocationRow, isInformational, otherRows, primaryRow } from './controlRows'
import { dueTimesOf } from './dueTimes'
import { createDssRow, insertFinish, restartStage, START_BUFFER_MINUTES, startNextPart } from './stageRows'
import { closeStage, openStage, type ItineraryEngineState } from './state'
import type { Visit } from './visit'

/**
 * Seconds raced since the last row. A stage with a stated duration takes that as a whole, whatever its
 * waypoints have charged on the way.
 */
function chargeRacing(state: ItineraryEngineState, finishes: boolean): number {
  const uncharged = state.ssPartialAccumulator - state.ssDistanceChargedKm
  if (!(state.stageSpeed > 0) || !(uncharged > 0)) return 0
  state.ssDistanceChargedKm = state.ssPartialAccumulator
  if (state.inNeutralisation) state.ssNeutralisedKm += uncharged
  if (finishes && state.statedStageSeconds !== null)
    return Math.max(0, state.statedStageSeconds - state.ssRacingSecondsCharged)
  return state.inNeutralisation ? 0 : (uncharged / state.stageSpeed) * 3600
}

/** The distance of the liaison that ends at a waypoint; null where none does. */
function liaisonTo(
  primary: ItineraryAction,
  wasInStage: boolean,
  state: ItineraryEngineState,
): number | null {
  const isPassedBy = wasInStage || isInformational(actionToFIARowType(primary)) || isStageFinish(primary)
  if (isPassedBy && !isStageStart(primary)) return null
  return Math.max(0, state.cumulativeTotalDistance - state.prevItineraryRowDistance) || null
}

/** Moves the clock on by the way to a waypoint. */
function charge(
  racingSeconds: number,
  allowedSeconds: number,
  { source }: Allowance,
  state: ItineraryEngineState,
): void {
  state.cumulativeAllotedTimeSeconds += racingSeconds + allowedSeconds
  state.ssRacingSecondsCharged += racingSeconds
  if (source !== 'hold') state.sectionSecondsCharged += allowedSeconds
}

/** Opens or closes the stage of a waypoint's own icon; answers the stage distance to show. */
function turnStage(
  { t_uuid }: Waypoint,
  primary: ItineraryAction,
  wasOpen: boolean,
  state: ItineraryEngineState,
): number | null {
  if (isStageStart(primary)) {
    openStage(state, state.sectionTimes.get(t_uuid) ?? null)
    if (primary === 'OpenPrologue') state.inPrologue = true
    return null
  }
  const driven = wasOpen ? state.ssPartialAccumulator : null
  if (isStageFinish(primary)) {
    state.totalSSDistance += driven ?? 0
    closeStage(state)
    return driven
  }
  return primary === 'Refuel' && !state.inPartGap ? driven : null
}

/** What a neutralisation or a transfer that opens here takes, in seconds. */
function zoneSecondsOf(waypoint: Waypoint, actions: readonly ItineraryAction[]): number {
  const opening = actions.find((action) => action === 'OpenNeutralization' || action === 'OpenTransfer')
  return (opening && getIconWithTimeOption(waypoint, opening)?.options.time) ?? 0
}

function neutralise(seconds: number, isInStage: boolean, state: ItineraryEngineState): void {
  state.openNeutralisationSeconds = seconds
  if (isInStage) state.ssNeutralisedSeconds += seconds
  state.inNeutralisation = true
}

function stageStartRow(visit: Visit, bufferMinutes: number, state: ItineraryEngineState): ItineraryRow {
  const { waypoint, position, primary, names, firstBikeDue, firstCarDue, maxTime } = visit
  return createDssRow(waypoint, {
    controlId: names.own,
    location: getLocationName(waypoint, position, primary),
    firstBikeDue,
    firstCarDue,
    maxTime,
    cumulativeKm: visit.km,
    liaisonDistanceKm: visit.liaison,
    targetSpeedKmh: visit.speed,
    targetTimeFixed: state.isFirstItineraryRow,
    ssPart: state.currentSSPart,
    isPrologue: state.inPrologue,
    bufferMinutes,
  })
}

const NO_ROWS: readonly ItineraryRow[] = []

/**
 * The rows that one roadbook entry adds, in print order. The order of the steps matters: a leg is timed at the
 * speed before its waypoint, and a row is due before the zone that opens there takes its time.
 */
export function processWaypoint(
  waypoint: Waypoint,
  position: number,
  state: ItineraryEngineState,
): readonly ItineraryRow[] {
  const leg = legDistanceOf(waypoint)
  state.cumulativeTotalDistance += leg
  const [primary, ...others] = itineraryRowActions(waypoint, state.eventType)
  if (!primary) {
    state.ssPartialAccumulator += leg
    if (waypoint.sectionHeader) state.sectionSecondsCharged = 0
    return NO_ROWS
  }

  const km = state.cumulativeTotalDistance
  const actions = getWaypointActions(waypoint)
  const names = state.naming.pass(waypoint, primary, others)
  const { turn } = names

  // The leg into a waypoint belongs to the stage that was open before it.
  if (turn.wasOpen) state.ssPartialAccumulator += leg
  const racingSeconds = turn.wasOpen ? chargeRacing(state, closesStage(actions)) : 0
  const ssDistance = turnStage(waypoint, primary, turn.wasOpen, state)

  const liaison = liaisonTo(primary, turn.wasOpen, state)
  const allowance = allowanceOf(waypoint, liaison, state.stageSpeed, state.sectionSecondsCharged)
  state.stageSpeed = ownStageSpeed(waypoint) ?? state.stageSpeed

  const closesNeutralisation = actions.includes('CloseNeutralization') && state.openNeutralisationSeconds > 0
  if (closesNeutralisation) state.inNeutralisation = false

  const buffer =
    waypoint.safetyData?.dssBufferMinutes ?? (state.isFirstItineraryRow ? 0 : START_BUFFER_MINUTES)
  const allowedSeconds = isStageStart(primary) ? buffer * 60 : allowance.seconds

  const due = state.cumulativeAllotedTimeSeconds + racingSeconds + allowedSeconds
  const dueTimes = dueTimesOf(waypoint, state, due)
  // The way to a zone's end is charged at the next control, whose liaison takes it in.
  const isCharged =
    !state.isFirstItineraryRow &&
    !isInformational(actionToFIARowType(primary)) &&
    (!isSuppressed(primary) || turn.restarts)
  charge(racingSeconds, isCharged ? allowedSeconds : 0, allowance, state)
  if (waypoint.sectionHeader) state.sectionSecondsCharged = 0

  const zoneSeconds = zoneSecondsOf(waypoint, actions)
  state.cumulativeAllotedTimeSeconds += zoneSeconds
  if (zoneSeconds && actions.includes('OpenNeutralization')) neutralise(zoneSeconds, turn.isOpen, state)

  const visit: Visit = {
    ...dueTimes,
    waypoint,
    position,
    primary,
    others,
    names,
    allowance,
    leg,
    km,
    ssDistance,
    liaison,
    speed: state.stageSpeed,
    closesNeutralisation,
    zoneSeconds,
  }
  return rowsOf(visit, buffer, state)
}

/** A zone's end has no row of its own. */
const isSuppressed = (primary: ItineraryAction): boolean =>
  primary === 'CloseNeutralization' || primary === 'CloseTransfer'

function rowsOf(visit: Visit, buffer: number, state: ItineraryEngineState): ItineraryRow[] {
  const { primary, km } = visit
  const { turn } = visit.names
  const rows: ItineraryRow[] = []
  if (turn.inserts) rows.push(insertFinish(visit, state))
  const partStart = turn.startsPart ? [startNextPart(visit, state)] : []
  if (!isSuppressed(primary))
    rows.push(isStageStart(primary) ? stageStartRow(visit, buffer, state) : primaryRow(visit, state))
  rows.push(...partStart)
  if (turn.restarts) rows.push(restartStage(visit, state))
  if (!rows.length) return rows

  state.isFirstItineraryRow = false
  state.startsTransitStage = false
  if (isSuppressed(primary)) {
    if (turn.restarts) state.prevItineraryRowDistance = km
    return rows
  }
  if (primary === 'Service') rows.push(createServiceLocationRow(visit, state))
  rows.push(...otherRows(visit, state))
  if (!isInformational(actionToFIARowType(primary))) state.prevItineraryRowDistance = km
  return rows
}
