/*
 * Opens and closes the organiser panes and dialogs that the view state holds. The panes are single
 * flags, combined with organizerSuite at each write, so that without the suite they end up false.
 * A dialog pairs a flag with a data field: its opener stores the data before it raises the flag,
 * and its closer lowers only the flag, so the last data stays in the state.
 */
import { organizerSuite } from '@/configs/organizerSuite'
import type { MutationTree } from '../store'
import type { OrganizerMutations, ViewState } from './types'

/** The organiser suite's panes and dialogs; without the suite its entry points do nothing. */
export const organizerMutations: MutationTree<ViewState, OrganizerMutations> = {
  toggleItineraryPane: (state) => void (state.showItineraryPane = organizerSuite && !state.showItineraryPane),
  setShowItineraryPane: (state, show) => void (state.showItineraryPane = organizerSuite && show),
  toggleOrganizerNotes: (state) =>
    void (state.showOrganizerNotes = organizerSuite && !state.showOrganizerNotes),
  // Acts on showOrganizerPlanOnly and leaves showOrganizerNotes as it is, so both flags can be
  // true at once.
  toggleOrganizerNotesOnly: (state) =>
    void (state.showOrganizerPlanOnly = organizerSuite && !state.showOrganizerPlanOnly),

  openOrgNotesSpeedModal(state, data) {
    state.orgNotesSpeedModalData = data
    state.showOrgNotesSpeedModal = true
  },
  closeOrgNotesSpeedModal: (state) => void (state.showOrgNotesSpeedModal = false),

  // Called without data, the dialog starts with an empty time.
  openStageStartTimeModal(state, data = { currentTime: '' }) {
    state.stageStartTimeModalData = data
    state.showStageStartTimeModal = true
  },
  closeStageStartTimeModal: (state) => void (state.showStageStartTimeModal = false),

  openFiaExportModal(state, details) {
    // Leaves before the first write, so neither the data nor the flag changes without the suite.
    if (!organizerSuite) return
    state.fiaExportModalData = details
    state.showFiaExportModal = true
  },
  closeFiaExportModal: (state) => void (state.showFiaExportModal = false),

  openSafetyPublishModal(state, seed) {
    if (!organizerSuite) return
    state.safetyPublishModalData = seed
    state.showSafetyPublishModal = true
  },
  closeSafetyPublishModal: (state) => void (state.showSafetyPublishModal = false),

  openSafetyPublishedModal(state, data = {}) {
    state.safetyPublishedModalData = data
    state.showSafetyPublishedModal = true
  },
  closeSafetyPublishedModal: (state) => void (state.showSafetyPublishedModal = false),
}
