import type { ProgramStore } from '@/stores'
import { hasEtMarkers } from '@/utils/drawing/etMarkers/etMarkers'
import { collectProtectedTrackPointIds } from '@/utils/drawing/etMarkers/protectedTrackPoints'
import { selectedRange } from '../selectedRange'
import { requestEtMarkerConfirm, waitForMapIdle } from './questions'

/** Deletes the selected waypoint or range; asks first when distance markers would go with it. */
export async function deleteSelectedWaypoint(store: ProgramStore): Promise<void> {
  const { roadbook: state } = store.state
  if (state.selectedWptId < 0) return
  const range = selectedRange(state)
  const measured = collectProtectedTrackPointIds(state.roadbook.waypoints)
  if (range.some(hasEtMarkers)) {
    if (!(await requestEtMarkerConfirm('delete'))) return
  } else if (range.some(({ t_uuid }) => measured.has(t_uuid))) {
    if (!(await requestEtMarkerConfirm('deletePoint'))) return
  }

  // The selection as it is now: the question took its time.
  store.commit('deleteWaypoint', { index: state.selectedWptId, selection: state.multiSelectEnd })
}

/** Deletes what the map's box has selected. */
export async function deleteBoundingBoxSelection(store: ProgramStore): Promise<void> {
  if (store.state.roadbook.boundingBoxSelection.length === 0) return
  store.commit('deleteBoundingBoxSelection')
  await waitForMapIdle()
}
