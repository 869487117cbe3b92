/*
 * Turns one visit to a waypoint into the rows that the itinerary prints for it. The action that
 * leads the waypoint gets the full row with distances, due times and the allowed time; the other
 * actions get slimmer rows built on the same common fields. The running totals are read from the
 * engine state and never changed here, so the rows have to be built while the state still stands
 * at this waypoint. Each row gets a fresh random id and keeps the waypoint's own id, which ties
 * rows of one waypoint together.
 */
import type { FIARowType, ItineraryRow, ItinerarySectionType } from '@/types/itinerary'
import {
  actionToFIARowType,
  isStageFinish,
  isZoneStart,
  type ItineraryAction,
} from '@/utils/controls/actions'
import { letters } from '@/utils/controls/controlIdentifiers'
import { getControlIcon } from '@/utils/controls/waypointIcons'
import { formatTimeString } from '../clockTexts'
import { createItineraryRow } from '../itineraryRow'
import { getLocationName, isNamedByHeader } from '../locationNames'
import { roadSpeedOf } from '../roadSpeed'
import type { ItineraryEngineState } from './state'
import type { Visit } from './visit'

/** Rows of every other action belong to a control. */
const SECTION_TYPES: Readonly<Partial<Record<ItineraryAction, ItinerarySectionType>>> = {
  OpenSS: 'SS',
  CloseSS: 'SS',
  OpenPrologue: 'Prologue',
  ClosePrologue: 'Prologue',
  Service: 'Service',
  ServiceOut: 'Service',
  RemoteService: 'RemoteService',
  Refuel: 'RefuelZone',
  OpenTransfer: 'DepartTransfer',
  OpenNeutralization: 'Neutralization',
  TechnicalZone: 'TechnicalZone',
}

export const actionToSectionType = (action: ItineraryAction): ItinerarySectionType =>
  SECTION_TYPES[action] ?? 'Control'

const HIGHLIGHTS: Readonly<Partial<Record<FIARowType, ItineraryRow['highlightColor']>>> = {
  refuel: 'yellow',
  'remote-service': 'blue',
}

/** They tell where something lies; nobody is due there, and liaisons run past them. */
export const isInformational = (rowType: FIARowType): boolean =>
  rowType === 'neutralization' ||
  rowType === 'depart-transfer' ||
  rowType === 'remote-service' ||
  rowType === 'refuel'

/** Driven in stages up to here. */
function ssSoFar({ names: { turn } }: Visit, state: ItineraryEngineState): number {
  // The open stage's kilometres count only until its finish, and not in a gap between parts. With
  // 120 km of finished stages and 35 km into the next, a row says 155 within the stage but 120 in
  // a gap.
  const isInStage = turn.isOpen && turn.inserts !== 'stage finish' && !state.inPartGap
  return state.totalSSDistance + (isInStage ? state.ssPartialAccumulator : 0)
}

/** What all rows of a waypoint say alike. */
function commonFields(visit: Visit, state: ItineraryEngineState): Partial<ItineraryRow> {
  // Callers apply these fields first and their own afterwards, so a row can still replace one, as
  // a transfer does with its total distance.
  return {
    totalDistanceKm: visit.km,
    cumulativeKm: visit.km,
    targetSpeedKmh: visit.speed,
    t_ssSoFarKm: ssSoFar(visit, state),
    ssPart: state.currentSSPart || undefined,
    isPrologue: state.inPrologue,
    firstBikeDueParenthesized: state.hasEnteredSS,
    firstCarDueParenthesized: state.hasEnteredSS,
    estimatedTimeParenthesized: state.hasEnteredSS,
  }
}

/** The time allowed for the way to a control, and whether it can be typed in its row. */
function targetTime(
  { allowance, closesNeutralisation, minutesSinceDue, names }: Visit,
  { eventType, isFirstItineraryRow, stageStartTime }: ItineraryEngineState,
): Partial<ItineraryRow> {
  // Text is what the source in force says, while paceText is the time at the current speed. Both
  // are needed, because a typed time is stored beside the pace time that it replaces.
  const { source, text, paceText, isTyped } = allowance
  const isSetElsewhere = source === 'header' || source === 'hold'
  // Crews start at the first control, and race to one in a stage.
  const isTimed = source !== 'none' || !(isFirstItineraryRow || names.turn.wasOpen)
  // Once the stage has a start time, the target is the difference between printed due times and
  // not the allowance, so that the printed column adds up: 12 minutes become 720 seconds and print
  // "0:12". A control that closes a neutralisation passes 0, which prints as an empty text.
  return {
    allotedTime: isSetElsewhere ? null : paceText || null,
    customAllotedTime: closesNeutralisation || source === 'pace' ? null : text || null,
    t_targetTime:
      stageStartTime && source !== 'none'
        ? formatTimeString(closesNeutralisation ? 0 : minutesSinceDue * 60)
        : undefined,
    targetTimeSource: closesNeutralisation ? undefined : source,
    targetTimeFixed: closesNeutralisation || isSetElsewhere || !isTimed || eventType === 'StageRally',
    allotedTimeIsManualOverride: isTyped,
  }
}

/** What a neutralisation or transfer takes. */
const zoneTime = ({ zoneSeconds }: Visit): Partial<ItineraryRow> => ({
  customAllotedTime: formatTimeString(zoneSeconds) || null,
  targetTimeFixed: true,
})

/** The row of the action that leads a waypoint, unless that is a stage start. */
export function primaryRow(visit: Visit, state: ItineraryEngineState): ItineraryRow {
  const { waypoint, position, names, allowance, closesNeutralisation } = visit
  const { primary } = names
  const rowType = actionToFIARowType(primary)
  const isInfo = isInformational(rowType)
  const isFinish = rowType === 'ass'
  const isSetElsewhere = allowance.source === 'header' || allowance.source === 'hold'
  const location = getLocationName(waypoint, position, primary)
  // A stage finish keeps its due time even where it closes a neutralisation; any other row there
  // loses it, and informational rows have none in either case.
  const isDue = !isInfo && (isFinish || !closesNeutralisation)
  const row = createItineraryRow(crypto.randomUUID(), actionToSectionType(primary), rowType, waypoint.t_uuid)
  // Later sources win, and a condition that is false adds nothing. The zone's time therefore has
  // to follow the control's target time, and the literal at the end has the last word on the
  // fields it names. A transfer's row, for example, loses its total distance there but keeps
  // cumulativeKm from the common fields.
  return Object.assign(
    row,
    commonFields(visit, state),
    rowType === 'control' && targetTime(visit, state),
    isZoneStart(primary) && zoneTime(visit),
    {
      controlId: names.own,
      controlIdentifier: names.own,
      controlIdFixed: primary !== names.typed,
      location,
      locationName: location,
      locationFixed: isNamedByHeader(waypoint, primary),
      ssDistanceKm: visit.ssDistance,
      liaisonDistanceKm: isInfo ? null : visit.liaison,
      totalDistanceKm: rowType === 'depart-transfer' ? null : visit.km,
      totalDistanceParenthesized: rowType === 'remote-service' || rowType === 'neutralization',
      firstBikeDue: isDue ? visit.firstBikeDue : null,
      firstCarDue: isDue ? visit.firstCarDue : null,
      estimatedTime: isInfo ? null : visit.estimatedTime,
      maxTime: isZoneStart(primary) ? null : visit.maxTime,
      highlightColor: HIGHLIGHTS[rowType] ?? null,
      isItalic: isFinish,
      ssNeutralisedKm: state.ssNeutralisedKm,
      ssNeutralisedSeconds: state.ssNeutralisedSeconds,
      isSpeedEditable: !closesNeutralisation && (state.isFirstItineraryRow || state.startsTransitStage),
      stageSpeedOverride: roadSpeedOf(waypoint),
      distanceKm: visit.leg,
      idealTimeSeconds: rowType === 'refuel' ? 0 : visit.zoneSeconds || allowance.seconds,
      targetIsHold: isSetElsewhere,
      timeAllowedSeconds: allowance.source === 'hold' ? allowance.seconds : undefined,
      allotedTimeIsManualOverride: allowance.isTyped,
    },
  )
}

/** The rows of the waypoint's other controls, which change neither distances nor the clock. */
export function otherRows(visit: Visit, state: ItineraryEngineState): ItineraryRow[] {
  const { waypoint, position, names } = visit
  const { turn, primary } = names
  // The way to a stage start or a service is the way to the control beside it.
  const control = names.others.find(({ action }) => actionToFIARowType(action) === 'control')
  // The target time moves to a control beside the leading action only if that action is neither a
  // control, whose own row already shows the time, nor a stage finish.
  const isTimed = !isStageFinish(primary) && actionToFIARowType(primary) !== 'control'
  return names.others.map(({ action, name }) => {
    const rowType = actionToFIARowType(action)
    const location = getLocationName(waypoint, position, action)
    const isInfo = isInformational(rowType)
    // A transfer's start shows due times here although it is informational; when it leads the
    // waypoint, its row shows none.
    const isDue = !isInfo || rowType === 'depart-transfer'
    // A stage that restarts at this waypoint counts as running, so a refuel beside the restart can
    // show its distance into the stage.
    const isInStage = turn.restarts || (turn.isOpen && turn.inserts !== 'stage finish')
    // The order of the spreads matters: the row starts as fixed, the target time may then open it
    // for typing on the one control that carries it, and a zone's start fixes it again with the
    // zone's own duration.
    return createItineraryRow(crypto.randomUUID(), actionToSectionType(action), rowType, waypoint.t_uuid, {
      ...commonFields(visit, state),
      targetTimeFixed: true,
      allotedTimeIsManualOverride: false,
      ...(action === control?.action && isTimed && targetTime(visit, state)),
      ...(isZoneStart(action) && zoneTime(visit)),
      controlId: name,
      controlIdentifier: name,
      controlIdFixed: action !== names.typed,
      location,
      locationName: location,
      ssDistanceKm: rowType === 'refuel' && isInStage && !state.inPartGap ? state.ssPartialAccumulator : null,
      ssDistanceParenthesized: isInfo,
      totalDistanceParenthesized: isInfo,
      firstBikeDue: isDue ? visit.firstBikeDue : null,
      firstCarDue: isDue ? visit.firstCarDue : null,
      estimatedTime: isDue ? visit.estimatedTime : null,
      highlightColor: HIGHLIGHTS[rowType] ?? null,
    })
  })
}

/** Names a road rally's service park between its entrance and its exit. */
export function createServiceLocationRow({ waypoint }: Visit, state: ItineraryEngineState): ItineraryRow {
  const place = getControlIcon(waypoint)?.location
  // The count must already include this service park, since one is taken off to get the letter's
  // index: the first park asks for index 0.
  const letter = letters(state.naming.context.serviceCount - 1)
  // Parts without text drop out before joining, so a park whose icon has no location leaves no
  // trailing blank.
  const location = ['Service', letter, place].filter(Boolean).join(' ')
  return createItineraryRow(crypto.randomUUID(), 'Service', 'service-location', waypoint.t_uuid, {
    location,
    locationName: location,
    controlIdFixed: true,
    highlightColor: 'blue',
    isItalic: true,
  })
}
