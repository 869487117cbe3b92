/*
 * Replaces or resets the whole state and tracks whether the route needs saving. A save starts with
 * saveBegan, which notes the route's revision, and ends with one of the other save mutations,
 * which clear that note.
 */
import { markRaw } from 'vue'
import { withdrawQuestions } from '@/stores/questions'
import type { MutationTree } from '@/stores/store'
import { getNewState } from '../state'
import type { RoadbookState, StateMutations } from '../types'

function endSave(state: RoadbookState): void {
  state.saving = false
  state.revisionInSave = undefined
}

/** The life of the whole state, and whether it is saved. */
export const stateMutations: MutationTree<RoadbookState, StateMutations> = {
  saveBegan(state) {
    state.saving = true
    state.revisionInSave = state.revisions.route
  },
  saveSuccessful(state) {
    state.revisions.follow(state.roadbook)
    const { revisionInSave, revisions } = state
    // If the route's revision went from 7 to 8 during the save, needsSave stays set for the later
    // edit. Without a noted revision the save counts as complete.
    if (revisionInSave === undefined || revisionInSave === revisions.route) state.needsSave = false
    endSave(state)
  },
  saveFailed: endSave,
  saveEnded: endSave,
  restoreRecoveredFile(state, path = '') {
    state.filepath = path
    state.needsSave = true
  },
  setState(state, fields) {
    // Must come before the assignment: markRaw keeps Vue from wrapping the route in a deep
    // reactive proxy.
    if (fields.roadbook) markRaw(fields.roadbook)
    Object.assign(state, fields)
    if ('waypoints' in fields) state.needsSave = true
  },
  resetRoadbook(state, view) {
    withdrawQuestions()
    Object.assign(state, getNewState(view))
    // Comes after the assignment, so that the history starts from the new state.
    state.commandHistory.reset(state, view)
  },
  initCommandHistory(state, view) {
    state.commandHistory.reset(state, view)
  },
  updateImportPrefs(state, prefs) {
    state.importPrefs = prefs
  },
}
