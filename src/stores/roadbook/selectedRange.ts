import type { Waypoint } from '@/model/types'
import type { ProgramStore } from '..'
import type { RoadbookState } from './types'

/** The selected waypoint, or all from it to the other end of a range. */
export function selectedRange({ roadbook, selectedWptId, multiSelectEnd }: RoadbookState): Waypoint[] {
  if (selectedWptId < 0) return []
  const end = multiSelectEnd < 0 ? selectedWptId : multiSelectEnd
  return roadbook.waypoints.slice(Math.min(selectedWptId, end), Math.max(selectedWptId, end) + 1)
}

/** Selects the route from its first point to its last. */
export function selectWholeRoute(store: ProgramStore): void {
  const last = store.state.roadbook.roadbook.waypoints.length - 1
  if (last < 0) return
  store.commit('waypointSelected', 0)
  store.commit('setState', { multiSelectEnd: last })
}

/** Deletes what the map's box has selected, or else the selected waypoint or range. */
export async function deleteSelection(store: ProgramStore): Promise<void> {
  const hasBox = store.state.roadbook.boundingBoxSelection.length > 0
  await store.dispatch(hasBox ? 'deleteBoundingBoxSelection' : 'deleteSelectedWaypoint')
}
