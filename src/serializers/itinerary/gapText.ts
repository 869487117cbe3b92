import type { ParticipantClass } from '@/types/itinerary'

/** Minutes between the starts of a class: the first and the remaining gap where they differ. */
export const gapText = (entrants: ParticipantClass): string =>
  entrants.useVariableGap
    ? `${entrants.firstGapMinutes}/${entrants.remainingGapMinutes}`
    : String(entrants.gapMinutes || 1)
