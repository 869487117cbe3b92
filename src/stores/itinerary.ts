import type { ItineraryRow } from '@/types/itinerary'
import type { ProgramStore } from '.'

/*
 * The itinerary's store module comes with the organiser suite: without it there are no rows, and nobody
 * to tell.
 */

/** The itinerary as it was last worked out. */
export function itineraryRows({ state }: ProgramStore): readonly ItineraryRow[] {
  return (state as { itinerary?: { itinerary?: ItineraryRow[] } }).itinerary?.itinerary ?? []
}

export function tellItinerary(
  store: ProgramStore,
  action: 'itinerary/recalculate' | 'itinerary/clear',
  options?: { immediate?: boolean; force?: boolean },
): void {
  const { dispatch } = store as { dispatch(type: string, payload?: object): Promise<unknown> }
  if (store.hasAction(action)) void dispatch.call(store, action, options)
}
