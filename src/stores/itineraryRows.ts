import type { ProgramStore } from '.'
import type { ItineraryRow } from '../types/itinerary'

/** The itinerary as it was last worked out; its store module comes with the organiser suite. */
export function itineraryRows({ state }: ProgramStore): readonly ItineraryRow[] {
  return (state as { itinerary?: { itinerary?: ItineraryRow[] } }).itinerary?.itinerary ?? []
}
