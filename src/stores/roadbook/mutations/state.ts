import { markRaw } from 'vue'
import { emitter } from '@/emitter'
import type { MutationTree } from '@/stores/store'
import { noteFact } from '@/utils/usage/renderTiming'
import { getNewState } from '../state'
import type { RoadbookState, StateMutations } from '../types'

/** Milliseconds that a row takes to draw its cells anew, and the least to wait for all of them. */
const REDRAW_ROW_MS = 10
const REDRAW_LEAST_MS = 2000

export const stateMutations: MutationTree<RoadbookState, StateMutations> = {
  saveBegan(state) {
    state.saving = true
    state.revisionInSave = state.revisions.route
  },
  saveSuccessful(state) {
    state.revisions.follow(state.roadbook)
    const { revisionInSave, revisions } = state
    if (revisionInSave === undefined || revisionInSave === revisions.route) state.needsSave = false
    state.saving = false
    state.revisionInSave = undefined
  },
  saveFailed(state) {
    state.saving = false
    state.revisionInSave = undefined
  },
  restoreRecoveredFile(state, path = '') {
    state.filepath = path
    state.needsSave = true
  },
  setState(state, fields) {
    if (fields.roadbook) markRaw(fields.roadbook)
    Object.assign(state, fields)
    if ('waypoints' in fields) state.needsSave = true
  },
  resetRoadbook(state, view) {
    Object.assign(state, getNewState(view))
    state.commandHistory.reset(state, view)
    emitter.emit('update-wpm-layer')
  },
  initCommandHistory(state, view) {
    state.commandHistory.reset(state, view)
  },
  updateImportPrefs(state, prefs) {
    state.importPrefs = prefs
  },
  updateWaypointsComputedKey({ roadbook: { waypoints } }, callback) {
    emitter.emit('deselect-all')
    let shown = 0
    waypoints.forEach((waypoint, index) => {
      if (!waypoint.show) return
      shown++
      waypoints[index] = { ...waypoint, t_computedKey: (waypoint.t_computedKey ?? 0) + 1 }
    })
    const delay = Math.max(REDRAW_ROW_MS * shown, REDRAW_LEAST_MS)
    noteFact(`re-key of ${shown} shown waypoints; callback delayed ${delay} ms`)
    if (callback) setTimeout(callback, delay)
  },
}
