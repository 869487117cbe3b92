import type { EventInfo, EventType, ParticipantClass } from '@/types/itinerary'

/** The start time that readers assume where the roadbook states none. */
export const DEFAULT_STAGE_START_TIME = '07:00'

/** In start order. */
export const DEFAULT_CLASS_NAMES: Readonly<Record<EventType, readonly string[]>> = {
  CrossCountry: ['Bikes', 'ATV', 'SSV', 'Cars', 'Trucks'],
  StageRally: ['WRC', 'WRC2', 'WRC3', 'Junior WRC'],
}

const DEFAULT_CLASS: Omit<ParticipantClass, 'id' | 'name'> = {
  participantCount: 10,
  gapMinutes: 1,
  useVariableGap: false,
  firstNParticipants: 5,
  firstGapMinutes: 2,
  remainingGapMinutes: 1,
  showInItinerary: true,
}

export function createParticipantClass(name: string): ParticipantClass {
  return { id: crypto.randomUUID(), name, ...DEFAULT_CLASS }
}

export function createDefaultEventInfo(eventType: EventType = 'CrossCountry'): EventInfo {
  return {
    eventName: '',
    classes: DEFAULT_CLASS_NAMES[eventType].map(createParticipantClass),
    gapBetweenClassesMinutes: 10,
    showTimeline: false,
    isExpanded: true,
  }
}

/** Whether the classes are those that a new roadbook of that discipline starts with, in every figure. */
export function classesAreUntouchedDefaultOf(
  eventInfo: EventInfo | undefined,
  discipline: EventType,
): boolean {
  const names = DEFAULT_CLASS_NAMES[discipline]
  const classes = eventInfo?.classes
  return (
    classes?.length === names.length &&
    classes.every(
      ({ showInItinerary, ...entrants }, position) =>
        entrants.name === names[position] &&
        showInItinerary !== false &&
        entrants.participantCount === DEFAULT_CLASS.participantCount &&
        entrants.gapMinutes === DEFAULT_CLASS.gapMinutes &&
        entrants.useVariableGap === DEFAULT_CLASS.useVariableGap &&
        entrants.firstNParticipants === DEFAULT_CLASS.firstNParticipants &&
        entrants.firstGapMinutes === DEFAULT_CLASS.firstGapMinutes &&
        entrants.remainingGapMinutes === DEFAULT_CLASS.remainingGapMinutes,
    )
  )
}

/**
 * Roadbooks were once given the cross-country classes whatever their discipline. Corrects such a list in the
 * record itself and leaves alone whatever its author touched; true when it has changed something.
 */
export function migrateDefaultClassesToDiscipline(
  eventInfo: EventInfo | undefined,
  eventType: EventType,
): boolean {
  const other = eventType === 'CrossCountry' ? 'StageRally' : 'CrossCountry'
  if (!eventInfo || !classesAreUntouchedDefaultOf(eventInfo, other)) return false
  eventInfo.classes = DEFAULT_CLASS_NAMES[eventType].map(createParticipantClass)
  return true
}
