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
