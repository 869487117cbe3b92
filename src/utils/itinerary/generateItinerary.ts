import type { Waypoint } from '../../model/types'
import type { ItineraryOptions, ItineraryRow } from '../../types/itinerary'

/** The rows of a roadbook's itinerary in print order, with new ids each time. */
export type GenerateItinerary = (
  waypoints: readonly Waypoint[] | undefined,
  options?: ItineraryOptions,
) => ItineraryRow[]

// The walk along the waypoints comes next; what reads the rows can be built on their type.
export const generateItinerary: GenerateItinerary = () => []
