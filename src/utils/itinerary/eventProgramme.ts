import type { ParticipantClass } from '@/types/itinerary'
import { formatMinutesToTime, parseClockTime } from './clockTexts'

/** One row of the programme of an event of several days. */
export interface EventItineraryRow {
  id: string
  eventId: string
  /** The stage that the row stands for; null for an entry of the programme alone. */
  stageInstanceId: string | null
  /** "special_stage", "liaison", "rest_day", or the kind of an entry of the programme alone. */
  rowType: string
  /** From 1, over all days. */
  sequenceNumber: number
  dayNumber: number
  /** "HH:MM" or empty. */
  timeDue: string
  distanceKm: number
  /** To the next row. */
  allotedTimeMinutes: number
  targetTimeMinutes: number
  maxTimeMinutes: number
  locationName: string
  notes: string
}

interface ProgrammeStage {
  id: string
  name: string
  type: string
  distance?: number
  /** Minutes. */
  estimatedTime?: number
}

export interface ProgrammeDay {
  name?: string
  isRestDay?: boolean
  sections?: { stages: ProgrammeStage[] }[]
  stages?: ProgrammeStage[]
}

export interface StartListEntry {
  carNumber: number
  className: string
  startTime: string
}

const clockText = (minutes: number): string => (minutes > 0 ? formatMinutesToTime(minutes) : '')

export function createEventItineraryRow(
  eventId: string,
  rowType: string,
  dayNumber: number,
  sequenceNumber: number,
  overrides: Partial<EventItineraryRow> = {},
): EventItineraryRow {
  return {
    id: `eitr-${Date.now().toString(36)}${Math.random().toString(36).slice(2, 11)}`,
    eventId,
    stageInstanceId: null,
    rowType,
    sequenceNumber,
    dayNumber,
    timeDue: '',
    distanceKm: 0,
    allotedTimeMinutes: 0,
    targetTimeMinutes: 0,
    maxTimeMinutes: 0,
    locationName: '',
    notes: '',
    ...overrides,
  }
}

export const renumbered = (rows: readonly EventItineraryRow[]): EventItineraryRow[] =>
  rows.map((row, index) => ({ ...row, sequenceNumber: index + 1 }))

const isStage = ({ rowType }: EventItineraryRow): boolean =>
  rowType === 'special_stage' || rowType === 'liaison'

/** Rows that come from the stages of the event; all others are the organiser's own. */
const comesFromStages = (row: EventItineraryRow): boolean => isStage(row) || row.rowType === 'rest_day'

export const stageRowsOnly = (rows: readonly EventItineraryRow[]): EventItineraryRow[] => rows.filter(isStage)

export const itineraryOnlyRows = (rows: readonly EventItineraryRow[]): EventItineraryRow[] =>
  rows.filter((row) => !isStage(row))

export const totalDistance = (rows: readonly EventItineraryRow[]): number =>
  rows.reduce((sum, { distanceKm }) => sum + (distanceKm || 0), 0)

/** By `dayNumber`, each day in the programme's order. */
export function rowsByDay(rows: readonly EventItineraryRow[]): Map<number, EventItineraryRow[]> {
  const days = new Map<number, EventItineraryRow[]>()
  for (const row of [...rows].sort((a, b) => a.sequenceNumber - b.sequenceNumber))
    days.set(row.dayNumber, [...(days.get(row.dayNumber) ?? []), row])
  return days
}

/** Renews the rows of the stages, with what was typed for them, around the organiser's own entries. */
export function syncProgramme(
  rows: readonly EventItineraryRow[],
  days: readonly ProgrammeDay[],
  eventId: string,
): EventItineraryRow[] {
  const own = rows.filter((row) => !comesFromStages(row))
  const renewed = days.flatMap((day, index) => {
    const dayNumber = index + 1
    const create = (rowType: string, fields: Partial<EventItineraryRow>) =>
      createEventItineraryRow(eventId, rowType, dayNumber, 0, fields)
    const ofDay = own.filter((row) => row.dayNumber === dayNumber)
    if (day.isRestDay)
      return [create('rest_day', { locationName: day.name || `Rest Day ${dayNumber}` }), ...ofDay]
    const stages = day.sections?.length
      ? day.sections.flatMap((section) => section.stages)
      : (day.stages ?? [])
    const ofStages = stages.map((stage) => {
      const before = rows.find(({ stageInstanceId }) => stageInstanceId === stage.id)
      return create(stage.type === 'Liaison' ? 'liaison' : 'special_stage', {
        stageInstanceId: stage.id,
        locationName: stage.name,
        distanceKm: before?.distanceKm || stage.distance || 0,
        allotedTimeMinutes: before?.allotedTimeMinutes || stage.estimatedTime || 0,
        timeDue: before?.timeDue ?? '',
        targetTimeMinutes: before?.targetTimeMinutes ?? 0,
        maxTimeMinutes: before?.maxTimeMinutes ?? 0,
        notes: before?.notes ?? '',
      })
    })
    // A day without rows of its own keeps its entries at the end of the programme.
    return ofStages.length ? [...ofStages, ...ofDay] : []
  })
  return renumbered([...renewed, ...own.filter((row) => !renewed.includes(row))])
}

/** Carries the due times on behind a row, as far as rows state the time to the next one. */
export function withDueTimesAfter(rows: readonly EventItineraryRow[], from: number): EventItineraryRow[] {
  const timed = [...rows]
  for (let index = from + 1; index < timed.length; index++) {
    const { timeDue, allotedTimeMinutes } = timed[index - 1]!
    const due = parseClockTime(timeDue)
    if (due > 0 && allotedTimeMinutes > 0)
      timed[index] = { ...timed[index]!, timeDue: clockText(due + allotedTimeMinutes) }
  }
  return timed
}

/** Every starter with a number and a time; a class begins a gap of the class before it later. */
export function startListOf(
  classes: readonly ParticipantClass[],
  firstStartTime: string | undefined,
  gapBetweenClassesMinutes: number,
): StartListEntry[] {
  const starters: StartListEntry[] = []
  let clock = parseClockTime(firstStartTime || '08:00')
  for (const entrants of classes) {
    if (entrants.startTimeOverride) clock = parseClockTime(entrants.startTimeOverride)
    for (let n = 0; n < entrants.participantCount; n++) {
      starters.push({ carNumber: starters.length + 1, className: entrants.name, startTime: clockText(clock) })
      if (!entrants.useVariableGap) clock += entrants.gapMinutes
      else clock += n < entrants.firstNParticipants ? entrants.firstGapMinutes : entrants.remainingGapMinutes
    }
    clock += gapBetweenClassesMinutes
  }
  return starters
}
