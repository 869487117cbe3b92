import type { ProgramStore } from '..'
import type { ItineraryRow } from '@/types/itinerary'
import { hasItinerary, type RecalculationRequest } from './types'

/** The itinerary as it was last worked out. */
export function itineraryRows({ state }: ProgramStore): readonly ItineraryRow[] {
  return state.itinerary.itinerary
}

/** Asks for a recalculation that nobody waits for. */
export function recalculateItinerary(store: ProgramStore, request?: RecalculationRequest): void {
  store
    .dispatch('itinerary/recalculate', request)
    .catch((error) => console.error('[itinerary] recalculation failed', error))
}

/**
 * The rows of the roadbook as it is now, for whoever writes them into a document: the itinerary itself keeps still
 * while nobody sees it. Never fails. `immediate` works them out anew even if the route has not changed since.
 */
export async function ensureItineraryRows(
  store: ProgramStore,
  { immediate = false } = {},
): Promise<readonly ItineraryRow[]> {
  try {
    if (store.state.roadbook.roadbook.waypoints.length)
      await store.dispatch('itinerary/recalculate', { immediate: true, force: immediate })
  } catch (error) {
    console.warn('[itinerary] recalculation failed', error)
  }
  return itineraryRows(store)
}

/** Times and speeds that are typed for the itinerary show in it at once. */
const TYPED_TIMES: ReadonlySet<string> = new Set([
  'setStageStartTime',
  'setCarDueOffsetMinutes',
  'setStageSpeed',
  'setWaypointStageSpeed',
])

/** Whoever sees nothing happen presses again, and takes back too much. */
const STEPS: ReadonlySet<string> = new Set(['undoEdit', 'redoEdit', 'takeBackEdit'])

const PANE_TOGGLES: ReadonlySet<string> = new Set(['toggleItineraryPane', 'setShowItineraryPane'])

/** Has the itinerary follow a mutation; it keeps still while nobody sees it, unless it was typed in. */
export function followItinerary(store: ProgramStore, mutation: string, isEdit: boolean): void {
  const { view, itinerary } = store.state
  if (mutation === 'resetRoadbook') return void store.dispatch('itinerary/clear')
  // A pane that closes during an edit takes the edit with it.
  if (itinerary.isEditing && PANE_TOGGLES.has(mutation) && !view.showItineraryPane)
    return store.commit('itinerary/setIsEditing', false)
  if (TYPED_TIMES.has(mutation)) return recalculateItinerary(store, { immediate: true, force: true })
  if (mutation === 'updateWaypointHeader') return recalculateItinerary(store, { force: true })
  if (mutation === 'toggleOrganizerNotes' && view.showOrganizerNotes)
    return recalculateItinerary(store, { immediate: true })
  const isSeen = view.showItineraryPane || view.showOrganizerNotes
  if (isEdit ? isSeen || hasItinerary(itinerary) : isSeen && mutation === 'itinerary/clearItinerary')
    recalculateItinerary(store, { immediate: isSeen && STEPS.has(mutation) })
}
