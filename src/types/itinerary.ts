/** The discipline that controls, stages and times are computed for; derived from the roadbook's format. */
export type EventType = 'CrossCountry' | 'StageRally'

/** One class of the start sequence. */
export interface ParticipantClass {
  id: string
  name: string
  participantCount: number
  /** Minutes between starters when the gap is uniform. */
  gapMinutes: number
  useVariableGap: boolean
  firstNParticipants: number
  firstGapMinutes: number
  remainingGapMinutes: number
  showInItinerary: boolean
  /** "HH:MM": the class starts then, not after the class before it. */
  startTimeOverride?: string
}

/** The start sequence of a stage, stored with the roadbook. */
export interface EventInfo {
  eventName: string
  classes: ParticipantClass[]
  gapBetweenClassesMinutes: number
  showTimeline: boolean
  isExpanded: boolean
}

/** The kind of section that a row of the itinerary belongs to. */
export type ItinerarySectionType =
  | 'SS'
  | 'Prologue'
  | 'Liaison'
  | 'Service'
  | 'RemoteService'
  | 'Regroup'
  | 'Neutralization'
  | 'Control'
  | 'TransferZone'
  | 'DepartTransfer'
  | 'RefuelZone'
  | 'TechnicalZone'
  | 'ParcFerme'

/** The kind of a row, which decides how it is printed and edited. */
export type FIARowType =
  | 'control'
  | 'dss'
  | 'ass'
  | 'refuel'
  | 'service'
  | 'depart-transfer'
  | 'neutralization'
  | 'techzone'
  | 'remote-service'
  | 'pc'
  | 'service-location'
  | 'refuel-info'

/**
 * One line of the event itinerary. Distances are in the roadbook's own unit whatever the names say,
 * clock times are "HH:MM" and durations "h:mm"; null leaves the cell empty.
 */
export interface ItineraryRow {
  id: string
  /** As printed in the first column: TC3, DSS1, or SS 2 on a stage of a road rally. */
  controlId: string
  location: string
  ssDistanceKm: number | null
  /** Of the leg into the row. */
  liaisonDistanceKm: number | null
  totalDistanceKm: number | null
  /** The leg's time at the pace in force. */
  allotedTime: string | null
  /** What stands in place of `allotedTime`; on a stage start the buffer before the start. */
  customAllotedTime: string | null
  firstBikeDue: string | null
  firstCarDue: string | null
  /** Shown on stage starts only: the stage's estimated duration. */
  estimatedTime: string | null
  maxTime: string | null
  rowType: FIARowType
  sectionType: ItinerarySectionType
  sectionNumber: number
  highlightColor: 'yellow' | 'blue' | null
  isItalic: boolean
  isExpectedArrival: boolean
  ssDistanceParenthesized: boolean
  liaisonDistanceParenthesized: boolean
  totalDistanceParenthesized: boolean
  allotedTimeParenthesized: boolean
  customAllotedTimeParenthesized: boolean
  firstBikeDueParenthesized: boolean
  firstCarDueParenthesized: boolean
  estimatedTimeParenthesized: boolean
  maxTimeParenthesized: boolean
  /** `t_uuid` of the waypoint that made the row. */
  waypointId: string
  fromWpId: string
  toWpId: string | null
  distanceKm: number
  cumulativeKm: number
  /** Average speed in force, in the roadbook's unit per hour. */
  targetSpeedKmh: number
  /** Time charged for the row. */
  idealTimeSeconds: number
  openingTime: string | null
  closingTime: string | null
  notes: string
  /** The identifier as first derived, which a stage's label may replace in `controlId`. */
  controlIdentifier: string
  locationName: string

  /** The identifier is derived and cannot be typed. */
  controlIdFixed?: boolean
  /** The target time is set elsewhere and cannot be edited here. */
  targetTimeFixed?: boolean
  targetTimeSource?: 'header' | 'hold' | 'typed' | 'pace' | 'none'
  targetIsHold?: boolean
  locationFixed?: boolean
  isSpeedEditable?: boolean
  stageSpeedOverride?: number | null
  timeAllowedSeconds?: number
  ssNeutralisedKm?: number
  ssNeutralisedSeconds?: number
  /** The letter of a selective section that is run in parts. */
  ssPart?: string
  isPrologue?: boolean
  allotedTimeIsManualOverride?: boolean
  distanceToNextRefuel?: number
  t_ssSoFarKm?: number
  /** What leads from the due time printed before to that of a control; absent where nobody is due. */
  t_targetTime?: string
  /** Since the stage's start as worked out, also where another due time is typed. */
  t_elapsedMinutes?: number
  /** A stage start that its finish row was folded into. */
  t_mergedStage?: boolean
  /** The waypoint of that finish, and when the first competitor is due there. */
  t_finishWpId?: string
  t_finishDue?: string | null
  t_eventType?: EventType
}

/** What the itinerary is worked out with, beside the waypoints. */
export interface ItineraryOptions {
  /** Cross country when absent. */
  eventType?: EventType
  /** "HH:MM", when the first row is due; without it no due time is worked out. */
  stageStartTime?: string
  /** In force at the start, in the roadbook's unit per hour; 60 when absent, 0 times nothing. */
  stageSpeed?: number
  /** From the first bike to the first car; 30 when absent. */
  carDueOffsetMinutes?: number
  /** The route's length, in the roadbook's unit. */
  totalRoadbookDistance?: number
}

export interface ItineraryTotals {
  ssDistanceKm: number
  liaisonDistanceKm: number
  totalDistanceKm: number
  ssTimeSeconds: number
  liaisonTimeSeconds: number
  totalTimeSeconds: number
  /** From 0 to 100. */
  ssPercentage: number
}

/** A stage without its start or its finish, and the row that shows it. */
export interface ItineraryWarning {
  message: string
  rowId?: string
  waypointId?: string
  controlId?: string
}

export interface ItineraryValidation {
  isComplete: boolean
  hasSSStart: boolean
  hasSSEnd: boolean
  hasTC: boolean
  warnings: string[]
  warningDetails?: ItineraryWarning[]
}

/** A due-time column of the itinerary. */
export interface DueColumn {
  id: 'first-bike' | 'first-car'
  label: 'First bike' | 'First car'
  subLabel: 'Due'
  source: 'firstCompetitor' | 'carOffset'
}

/** Rows of one section that follow each other; both indexes belong to it. */
export interface SectionBand {
  sectionNumber: number
  startIndex: number
  endIndex: number
  rowCount: number
  label: string
}

/** When a class of the start sequence starts; both times are starts, "HH:MM". */
export interface ClassTiming {
  classId: string
  className: string
  startTime: string
  endTime: string
  durationMinutes: number
  participantCount: number
}

export interface EventInfoTiming {
  classes: ClassTiming[]
  totalSequenceMinutes: number
  firstStartTime: string
  lastStartTime: string
  lastEndTime: string
}
