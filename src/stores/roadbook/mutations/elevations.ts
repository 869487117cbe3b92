import type { MutationTree } from '@/stores/store'
import { changeWaypoint } from '../changeWaypoint'
import type { ElevationMutations, ElevationUpdate, RoadbookState } from '../types'

function setElevation(state: RoadbookState, { wpId, ele }: ElevationUpdate): void {
  if (state.roadbook.waypoints[wpId]?.ele !== ele) changeWaypoint(state, wpId, { ele })
}

/** Elevations that were looked up: no work of the author, and nothing to save for. */
export const elevationMutations: MutationTree<RoadbookState, ElevationMutations> = {
  updateWaypointElevation: setElevation,
  updateWaypointElevations(state, updates) {
    if (Array.isArray(updates)) for (const update of updates) setElevation(state, update)
  },
}
