/*
 * Keeps the selected waypoint, the end of a multiple selection and the box selection consistent,
 * with -1 for none.
 */
import type { MutationTree } from '@/stores/store'
import type { RoadbookState, SelectionMutations } from '../types'

export const selectionMutations: MutationTree<RoadbookState, SelectionMutations> = {
  waypointSelected(state, index) {
    state.selectedWptId = index
    // What was selected with others before would be deleted and cut with it.
    state.multiSelectEnd = -1
    // An empty list is left as it is, since another empty array would be a new value.
    if (state.boundingBoxSelection.length > 0) state.boundingBoxSelection = []
    const waypoint = state.roadbook.waypoints[index]
    // An index without a waypoint, such as -1, leaves the last identity in place.
    if (waypoint) state.selectedWptUuid = waypoint.t_uuid
  },
  setBoundingBoxSelection(state, indices) {
    state.boundingBoxSelection = indices
  },
  clearBoundingBoxSelection(state) {
    state.boundingBoxSelection = []
    state.selectedWptId = -1
    state.multiSelectEnd = -1
  },
}
