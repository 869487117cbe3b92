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

/** Has the itinerary worked out where nobody has asked for it yet. Ends when it is there, and never fails. */
export async function ensureItineraryRows(store: ProgramStore, { immediate = false } = {}): Promise<void> {
  const action = 'itinerary/recalculate'
  const isThere = !immediate && itineraryRows(store).length > 0
  if (isThere || !store.state.roadbook.roadbook.waypoints.length || !store.hasAction(action)) return
  const { dispatch } = store as { dispatch(type: string, payload?: object): Promise<unknown> }
  try {
    await dispatch.call(store, action, immediate ? { immediate, force: true } : undefined)
  } catch (error) {
    console.warn('[safety] itinerary recalculation failed', error)
  }
}

/** Times and speeds that are typed for the itinerary show in it at once. */
const TYPED_TIMES: ReadonlySet<string> = new Set([
  'setStageStartTime',
  'setCarDueOffsetMinutes',
  'setStageSpeed',
  'setWaypointStageSpeed',
])

/** Has the itinerary follow a mutation; it keeps still while nobody sees it, unless it was typed in. */
export function followItinerary(store: ProgramStore, mutation: string, isEdit: boolean): void {
  if (mutation === 'resetRoadbook') return tellItinerary(store, 'itinerary/clear')
  if (TYPED_TIMES.has(mutation))
    return tellItinerary(store, 'itinerary/recalculate', { immediate: true, force: true })
  if (mutation === 'updateWaypointHeader')
    return tellItinerary(store, 'itinerary/recalculate', { force: true })
  if (isEdit && (store.state.view.showOrganizerNotes || itineraryRows(store).length > 0))
    tellItinerary(store, 'itinerary/recalculate', {})
}
