import type { ProgramStore } from '@/stores'
import { itineraryRows, tellItinerary } from '@/stores/itinerary'
import { recalculate } from '@/stores/roadbook/recalculate'
import type { Operation } from '@/stores/store'

/** Mutations after which the distances and all that follows from them are worked out again. */
const fireRecalculate = new Set([
  'insertWaypoint',
  'prependWaypoints',
  'insertWaypointsAt',
  'updateWaypoint',
  'deleteWaypoint',
  'unsetWaypointIcon',
  'resetTulip',
  'updateRoadbookMetadata',
  'appendWaypoints',
  'toggleRoadbookUnits',
  'toggleCoordFormat',
  'toggleRoadbookSetting',
  'reverseTrack',
  'toggleGravel',
  'setETDistanceCapIcons',
  'removeETDistanceCapIcons',
])

const itineraryInputMutations = new Set([
  'setStageStartTime',
  'setCarDueOffsetMinutes',
  'setStageSpeed',
  'setWaypointStageSpeed',
])

const DAY_FIELDS = new Set([
  'setStageDate',
  'setStageStartTime',
  'setStageSpeed',
  'setWaypointStageSpeed',
  'updateWaypointLight',
  'updateWaypointHeader',
])
const DAY_FIELD_PATHS = ['roadbook.safetyCutOffHour', 'roadbook.maxLatenessMinutes']

const changesDayFields = ({ type, payload }: Operation): boolean =>
  DAY_FIELDS.has(type) ||
  (type === 'updateField' && DAY_FIELD_PATHS.includes((payload as { path?: string } | undefined)?.path ?? ''))

/** How the itinerary is to be worked out again after a mutation; undefined when it is not. */
function itineraryUpdate(
  type: string,
  isShown: boolean,
): { immediate?: boolean; force?: boolean } | undefined {
  if (itineraryInputMutations.has(type)) return { immediate: true, force: true }
  if (type === 'updateWaypointHeader') return { force: true }
  return fireRecalculate.has(type) && isShown ? {} : undefined
}

/** The page's main loop: whatever is worked out from the route follows each change of it. */
export function followMutations(store: ProgramStore): () => void {
  return store.subscribe((mutation) => {
    if (fireRecalculate.has(mutation.type)) {
      recalculate(store)
    }
    const isShown = store.state.view.showOrganizerNotes || itineraryRows(store).length > 0
    const update = itineraryUpdate(mutation.type, isShown)
    if (update) tellItinerary(store, 'itinerary/recalculate', update)
    if (changesDayFields(mutation)) store.commit('refreshDayFieldWarnings')
    if (mutation.type === 'resetRoadbook') tellItinerary(store, 'itinerary/clear')
  })
}
