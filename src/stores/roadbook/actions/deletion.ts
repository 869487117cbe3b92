import { emitter } from '@/emitter'
import type { ProgramStore } from '@/stores'
import { deleteBboxSelectionCommand } from '@/utils/route/commands/deleteBboxSelection'
import { hasEtMarkers } from '@/utils/drawing/etMarkers/etMarkers'
import { recalculate } from '../recalculate'
import { selectedRange } from '../selectedRange'
import { requestEtMarkerConfirm, waitForMapIdle } from './questions'

/** Deletes the selected waypoint or range; asks first when distance markers would go with it. */
export async function deleteSelectedWaypoint(store: ProgramStore): Promise<void> {
  const { roadbook: state } = store.state
  if (state.selectedWptId < 0) return
  if (selectedRange(state).some(hasEtMarkers) && !(await requestEtMarkerConfirm('delete'))) return

  // The selection as it is now: the question took its time.
  store.commit('deleteWaypoint', { index: state.selectedWptId, selection: state.multiSelectEnd })
  emitter.emit('update-wpm-layer')
}

/** Deletes what the map's box has selected. */
export async function deleteBoundingBoxSelection(store: ProgramStore): Promise<void> {
  const { roadbook: state } = store.state
  if (state.boundingBoxSelection.length === 0) return
  state.commandHistory.executeCommand(deleteBboxSelectionCommand(state.boundingBoxSelection))
  recalculate(store)
  emitter.emit('update-wpm-layer')
  await waitForMapIdle()
}
