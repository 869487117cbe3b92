import type { Waypoint } from '@/model/types'
import type { ItineraryRow } from '@/types/itinerary'
import {
  actionToFIARowType,
  isStageFinish,
  isStageStart,
  isZoneEnd,
  type ItineraryAction,
} from '@/utils/controls/actions'
import type { ControlNames } from '@/utils/controls/controlIdentifiers'
import type { StageTurn } from '@/utils/controls/stageWalk'
import { getWaypointActions } from '@/utils/controls/waypointActions'
import { legDistanceOf } from '../legs'
import { getLocationName } from '../locationNames'
import { ownStageSpeed } from '../roadSpeed'
import { allowanceOf } from './allowance'
import { charge, chargeRacing, minutesSinceDue, minutesToStart, passZones } from './clock'
import { createServiceLocationRow, isInformational, otherRows, primaryRow } from './controlRows'
import { dueTimesOf, wholeMinutes } from './dueTimes'
import { createDssRow, insertFinish, restartStage, startNextPart } from './stageRows'
import { closeStage, measureLiaisonsFrom, openStage, type ItineraryEngineState } from './state'
import type { Visit } from './visit'

/** The distance of the liaison that ends at a waypoint; null where none does. */
function liaisonTo(
  primary: ItineraryAction,
  { wasOpen, startsPart }: StageTurn,
  state: ItineraryEngineState,
): number | null {
  const isRaced = wasOpen && (!state.inPartGap || startsPart)
  const isPassedBy = isRaced || isInformational(actionToFIARowType(primary)) || isStageFinish(primary)
  if (isPassedBy && !isStageStart(primary)) return null
  return Math.max(0, state.cumulativeTotalDistance - state.prevItineraryRowDistance) || null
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

function stageStartRow(visit: Visit, bufferMinutes: number, state: ItineraryEngineState): ItineraryRow {
  const { waypoint, position, names, firstBikeDue, firstCarDue, maxTime } = visit
  return createDssRow(waypoint, {
    controlId: names.own,
    location: getLocationName(waypoint, position, names.primary),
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
  state.ssPartialAccumulator += leg
  if (state.inTimedZone) state.zoneDistance += leg
  const rows = state.naming
    .pass(waypoint)
    .flatMap((names) => passControls(waypoint, position, names, leg, state))
  if (waypoint.sectionHeader) state.sectionSecondsCharged = 0
  return rows
}

function passControls(
  waypoint: Waypoint,
  position: number,
  names: ControlNames,
  leg: number,
  state: ItineraryEngineState,
): ItineraryRow[] {
  const { primary, turn } = names

  // The leg into a waypoint belongs to the stage that was open before it.
  const finishes = isStageFinish(primary) || turn.inserts === 'stage finish'
  const racingSeconds = turn.wasOpen ? chargeRacing(state, finishes) : 0
  const liaison = liaisonTo(primary, turn, state)
  const ssDistance = turnStage(waypoint, primary, turn.wasOpen, state)

  const isStart = isStageStart(primary)
  const way = turn.wasOpen ? 0 : (liaison ?? 0) - (isStart ? state.zoneDistance : 0)
  const allowance = allowanceOf(waypoint, way, state.stageSpeed, state.sectionSecondsCharged)
  const startMinutes = isStart ? minutesToStart(waypoint, allowance, names, state) : 0
  // A stage's finish is due when it has been driven.
  const allowedSeconds = isStart ? startMinutes * 60 : isStageFinish(primary) ? 0 : allowance.seconds
  state.stageSpeed = ownStageSpeed(waypoint) ?? state.stageSpeed

  const due = state.cumulativeAllotedTimeSeconds + racingSeconds + allowedSeconds
  const dueTimes = dueTimesOf(waypoint, state, due)
  const t_elapsedMinutes = state.isFirstItineraryRow ? 0 : wholeMinutes(due)
  // The way to a zone's end is charged at the next control, whose liaison takes it in.
  const isCharged =
    !state.isFirstItineraryRow &&
    !isInformational(actionToFIARowType(primary)) &&
    (!isZoneEnd(primary) || turn.restarts)
  charge(racingSeconds, isCharged ? allowedSeconds : 0, allowance, state)

  const closesNeutralisation =
    state.inTimedZone && getWaypointActions(waypoint).includes('CloseNeutralization')
  const sinceDue = minutesSinceDue(t_elapsedMinutes, names, closesNeutralisation, state)
  const zoneSeconds = passZones(waypoint, names, state)
  const visit: Visit = {
    waypoint,
    position,
    names,
    allowance,
    leg,
    km: state.cumulativeTotalDistance,
    ssDistance,
    liaison,
    speed: state.stageSpeed,
    closesNeutralisation,
    minutesSinceDue: sinceDue,
    zoneSeconds,
    // Ahead of so many fields it would take most of the time of an itinerary.
    ...dueTimes,
  }
  return rowsOf(visit, startMinutes, state).map((row) => Object.assign(row, { t_elapsedMinutes }))
}

function rowsOf(visit: Visit, minutesToStart: number, state: ItineraryEngineState): ItineraryRow[] {
  const { primary, turn } = visit.names
  const rows: ItineraryRow[] = []
  if (turn.inserts) rows.push(insertFinish(visit, state))
  const partStart = turn.startsPart ? [startNextPart(visit, state)] : []
  // A zone's end has no row of its own.
  if (!isZoneEnd(primary))
    rows.push(isStageStart(primary) ? stageStartRow(visit, minutesToStart, state) : primaryRow(visit, state))
  rows.push(...partStart)
  if (turn.restarts) rows.push(restartStage(visit, state))
  if (!rows.length) return rows

  state.isFirstItineraryRow = false
  state.startsTransitStage = false
  if (primary === 'Service') rows.push(createServiceLocationRow(visit, state))
  rows.push(...otherRows(visit, state))
  if (turn.restarts || !(isInformational(actionToFIARowType(primary)) || isZoneEnd(primary)))
    measureLiaisonsFrom(visit.km, state)
  return rows
}
