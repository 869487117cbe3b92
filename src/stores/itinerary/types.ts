import type { ItineraryRow, ItineraryTotals, ItineraryValidation } from '@/types/itinerary'

export interface ItineraryState {
  /** The rows in print order: another list after every recalculation. */
  itinerary: readonly ItineraryRow[]
  /** Milliseconds since 1970; 0 while there is no itinerary. */
  lastRecalculatedAt: number
  isRecalculating: boolean
  /** A cell of the itinerary is being edited: its rows stay as they are until that ends. */
  isEditing: boolean
  /** Why the last recalculation failed; the rows are then those of the one before. */
  lastError: string | null
  totals: ItineraryTotals
  validation: ItineraryValidation
}

/** As the module itself names them. */
export interface OwnMutations {
  setItinerary(rows: readonly ItineraryRow[]): void
  setIsRecalculating(isRecalculating: boolean): void
  setIsEditing(isEditing: boolean): void
  setLastError(message: string | null): void
  setTotals(totals: ItineraryTotals): void
  setValidation(validation: ItineraryValidation): void
  clearItinerary(): void
}

export interface RecalculationRequest {
  /** At the end of this turn, rather than when the edits pause. */
  immediate?: boolean
  /** Even if the route is as it was at the last one. */
  force?: boolean
}

export interface OwnActions {
  /** Ends when the rows are those of the open roadbook; at once without the organiser suite. */
  recalculate(request?: RecalculationRequest): void
  clear(): void
}

export type ItineraryMutations = { [K in keyof OwnMutations as `itinerary/${K}`]: OwnMutations[K] }
export type ItineraryActions = { [K in keyof OwnActions as `itinerary/${K}`]: OwnActions[K] }

export const hasItinerary = ({ itinerary }: ItineraryState): boolean => itinerary.length > 0

export const controlPointCount = ({ itinerary }: ItineraryState): number => itinerary.length
