import type { ClassTiming, EventInfo, EventInfoTiming, ParticipantClass } from '@/types/itinerary'
import { formatMinutesToTime, minutesBetween, parseClockTime } from './clockTexts'
import { DEFAULT_STAGE_START_TIME } from './eventInfo'

const DAY = 24 * 60

/** Minutes after the first start; a class may also have been given a time before it, or after midnight. */
export function minutesAfter(first: string, time: string): number {
  return ((parseClockTime(time) - parseClockTime(first) + 1.5 * DAY) % DAY) - DAY / 2
}

/** Minutes from the first start to the last. */
export function calculateUniformClassDuration(participantCount: number, gapMinutes: number): number {
  return participantCount > 1 ? (participantCount - 1) * gapMinutes : 0
}

/** The step from the first group to the rest already takes the second gap. */
export function calculateVariableClassDuration(
  participantCount: number,
  firstNParticipants: number,
  firstGapMinutes: number,
  remainingGapMinutes: number,
): number {
  if (participantCount <= 1) return 0
  const group = Math.min(firstNParticipants, participantCount)
  return Math.max(group - 1, 0) * firstGapMinutes + (participantCount - group) * remainingGapMinutes
}

export function calculateClassDuration(entrants: ParticipantClass): number {
  return entrants.useVariableGap
    ? calculateVariableClassDuration(
        entrants.participantCount,
        entrants.firstNParticipants,
        entrants.firstGapMinutes,
        entrants.remainingGapMinutes,
      )
    : calculateUniformClassDuration(entrants.participantCount, entrants.gapMinutes)
}

/** When each class starts, one after the other; a class with a time of its own moves those after it. */
export function calculateEventInfoTiming(
  eventInfo: EventInfo | undefined,
  stageStartTime: string | undefined,
): EventInfoTiming {
  const start = stageStartTime || DEFAULT_STAGE_START_TIME
  let clock = parseClockTime(start)
  const classes = (eventInfo?.classes ?? []).map((entrants): ClassTiming => {
    const begins = entrants.startTimeOverride ? parseClockTime(entrants.startTimeOverride) : clock
    const durationMinutes = calculateClassDuration(entrants)
    clock = begins + durationMinutes + (eventInfo?.gapBetweenClassesMinutes ?? 0)
    return {
      classId: entrants.id,
      className: entrants.name,
      startTime: formatMinutesToTime(begins),
      endTime: formatMinutesToTime(begins + durationMinutes),
      durationMinutes,
      participantCount: entrants.participantCount,
    }
  })
  return sequenceOf(classes, start)
}

function sequenceOf(classes: ClassTiming[], start: string): EventInfoTiming {
  const firstStartTime = classes[0]?.startTime ?? start
  const lastStartTime = classes.at(-1)?.endTime ?? start
  return {
    classes,
    totalSequenceMinutes: minutesBetween(firstStartTime, lastStartTime),
    firstStartTime,
    lastStartTime,
    lastEndTime: lastStartTime,
  }
}

/** The start sequence as it is printed: without the classes that its organiser keeps out of the itinerary. */
export function printedStartSequence(
  eventInfo: EventInfo,
  stageStartTime: string,
): { eventInfo: EventInfo; calculatedTiming: EventInfoTiming } {
  const classes = eventInfo.classes.filter(({ showInItinerary }) => showInItinerary !== false)
  const timings = calculateEventInfoTiming(eventInfo, stageStartTime).classes.filter(({ classId }) =>
    classes.some(({ id }) => id === classId),
  )
  return { eventInfo: { ...eventInfo, classes }, calculatedTiming: sequenceOf(timings, stageStartTime) }
}
