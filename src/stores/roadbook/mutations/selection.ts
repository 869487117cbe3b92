import type { MutationTree } from '@/stores/store'
import type { RoadbookState, SelectionMutations } from '../types'

export const selectionMutations: MutationTree<RoadbookState, SelectionMutations> = {
  waypointSelected(state, index) {
    state.selectedWptId = index
    const waypoint = state.roadbook.waypoints[index]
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
