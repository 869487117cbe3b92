import type { Waypoint } from '@/model/types'
import type { EventType, ItineraryOptions } from '@/types/itinerary'
import { ControlNaming } from '@/utils/controls/controlIdentifiers'
import { USUAL_CAR_OFFSET } from '../carOffset'
import { mapSectionTimes } from './sectionTimes'

/** What the rows behind a waypoint have left to those after it. One walk along the route owns it. */
export interface ItineraryEngineState {
  readonly eventType: EventType
  /** "HH:MM"; empty works out no due times. */
  readonly stageStartTime: string
  readonly carDueOffsetMinutes: number
  readonly naming: ControlNaming
  /** Stated durations of stages in seconds, by the `t_uuid` of their start. */
  readonly sectionTimes: ReadonlyMap<string, number>
  /** The speed in force, in the roadbook's unit per hour. */
  stageSpeed: number

  cumulativeTotalDistance: number
  /** Where the last row stands that liaisons are measured from. */
  prevItineraryRowDistance: number
  /** Driven since then in zones that state their time. */
  zoneDistance: number
  /** Of all stages and parts that have finished. */
  totalSSDistance: number

  inPrologue: boolean
  hasEnteredSS: boolean
  /** Between two parts of a stage. */
  inPartGap: boolean
  /** In a neutralisation or transfer that states its time, which the way through it is part of. */
  inTimedZone: boolean
  /** A stage has closed and no row has followed yet. */
  startsTransitStage: boolean
  isFirstItineraryRow: boolean
  currentSSPart: string

  /** Driven in the current stage or part, and how much of that has been timed. */
  ssPartialAccumulator: number
  ssDistanceChargedKm: number
  ssNeutralisedKm: number
  ssNeutralisedSeconds: number
  ssRacingSecondsCharged: number
  statedStageSeconds: number | null

  /** The clock: seconds since the stage start time. */
  cumulativeAllotedTimeSeconds: number
  /** The last printed due time, and the times of the zones printed since, in minutes. */
  printedMinutes: number
  /** Since the last section header. */
  sectionSecondsCharged: number
}

export function createInitialState(
  waypoints: readonly Waypoint[],
  {
    eventType = 'CrossCountry',
    stageStartTime = '',
    stageSpeed = 60,
    carDueOffsetMinutes = USUAL_CAR_OFFSET,
  }: ItineraryOptions,
): ItineraryEngineState {
  return {
    eventType,
    stageStartTime,
    carDueOffsetMinutes,
    naming: new ControlNaming(waypoints, eventType),
    sectionTimes: mapSectionTimes(waypoints),
    stageSpeed,
    cumulativeTotalDistance: 0,
    prevItineraryRowDistance: 0,
    zoneDistance: 0,
    totalSSDistance: 0,
    inPrologue: false,
    hasEnteredSS: false,
    inPartGap: false,
    inTimedZone: false,
    startsTransitStage: false,
    isFirstItineraryRow: true,
    currentSSPart: '',
    ssPartialAccumulator: 0,
    ssDistanceChargedKm: 0,
    ssNeutralisedKm: 0,
    ssNeutralisedSeconds: 0,
    ssRacingSecondsCharged: 0,
    statedStageSeconds: null,
    cumulativeAllotedTimeSeconds: 0,
    printedMinutes: 0,
    sectionSecondsCharged: 0,
  }
}

export function measureLiaisonsFrom(km: number, state: ItineraryEngineState): void {
  state.prevItineraryRowDistance = km
  state.zoneDistance = 0
}

/** A stage starts from zero, whatever opens it. */
export function openStage(state: ItineraryEngineState, statedSeconds: number | null): void {
  startPart(state)
  state.hasEnteredSS = true
  state.ssRacingSecondsCharged = 0
  state.statedStageSeconds = statedSeconds
  state.currentSSPart = 'A'
}

/** The time charged so far and the stated one stay with the stage as a whole. */
export function startPart(state: ItineraryEngineState): void {
  state.inPartGap = false
  state.ssPartialAccumulator = 0
  state.ssDistanceChargedKm = 0
  state.ssNeutralisedKm = 0
  state.ssNeutralisedSeconds = 0
}

export function closeStage(state: ItineraryEngineState): void {
  state.inPrologue = false
  state.inPartGap = false
  state.startsTransitStage = true
}
