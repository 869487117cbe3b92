/*
 * Sets the flags and data by which the panes and dialogs show. Many mutations write a single flag;
 * those that open something for a certain file, folder or object store that as well. Closing the
 * release notes remembers their version, which updateReleaseNotes compares later. The GPS recorder
 * and validator are one panel with two modes, both switched by toggleGpsPanel.
 */
import type { MutationTree } from '../store'
import { debouncedWriteState } from './persistence'
import type { PaneMutations, ViewState } from './types'

/** What opens and closes the program's panes and dialogs. */
export const paneMutations: MutationTree<ViewState, PaneMutations> = {
  showLoader: (state) => void (state.loaderVisible = true),
  hideLoader: (state) => void (state.loaderVisible = false),
  setLoaderText: (state, text) => void (state.loaderText = text),

  showPdfPreview: (state) => void (state.showPdfPreview = true),
  hidePdfPreview: (state) => void (state.showPdfPreview = false),
  showCustomQR: (state) => void (state.showCustomQR = true),
  hideCustomQR: (state) => void (state.showCustomQR = false),
  showShortcuts: (state) => void (state.showShortcuts = true),
  hideShortcuts: (state) => void (state.showShortcuts = false),
  showImportFile(state, path) {
    state.importFilePath = path
    state.showImportFile = true
  },
  hideImportFile: (state) => void (state.showImportFile = false),
  hideImportWarning: (state) => void (state.showImportWarning = false),

  showPropertiesPane(state, data) {
    const { obj } = data
    state.showPropertiesPane = true
    // An object without options is copied and given an empty set, which leaves the caller's object
    // unchanged. The pane then holds that copy, not the original.
    state.propertyPaneData =
      obj && !obj.options ? { ...data, obj: { ...obj, options: {} } as typeof obj } : data
  },
  hidePropertiesPane: (state) => void (state.showPropertiesPane = false),

  // The target is also the open state: without one the text is empty, which means closed.
  openChangeFormatModal: (state, target) => void (state.changeFormatTarget = target ?? ''),
  closeChangeFormatModal: (state) => void (state.changeFormatTarget = ''),
  hideLanguagePane: (state) => void (state.showLanguagePane = false),

  showReleaseNotes: (state) => void (state.showReleaseNotes = true),
  updateReleaseNotes(state, notes) {
    state.releaseNotes = notes ?? {}
    // Notes without a version open the dialog. If '7.2' was skipped, notes for '7.2' leave the
    // flag as it is, while '7.3' raises it; the notes themselves are stored in both cases.
    if (!notes?.version || notes.version !== state.skippedUpdateVersion) state.showReleaseNotes = true
  },
  hideReleaseNotes(state) {
    state.showReleaseNotes = false
    // Notes without a version store null, which clears an earlier skip.
    state.skippedUpdateVersion = state.releaseNotes.version ?? null
    debouncedWriteState(state)
  },

  showRenameFolderPane(state, folderId) {
    state.showRenameFolderPane = true
    state.renameFolderId = folderId
  },
  hideRenameFolderPane: (state) => void (state.showRenameFolderPane = false),

  toggleGpsRecorder: (state) => toggleGpsPanel(state, 'record'),
  toggleGpsValidator: (state) => toggleGpsPanel(state, 'validate'),
}

function toggleGpsPanel(state: ViewState, mode: ViewState['gpsRecorderMode']): void {
  // Closes the panel only if it is open in the same mode: in 'record', the recorder's toggle
  // closes it, while the validator's keeps it open and changes the mode. The comparison needs the
  // old mode, so it comes before the assignment.
  state.gpsRecorderOpen = !(state.gpsRecorderOpen && state.gpsRecorderMode === mode)
  state.gpsRecorderMode = mode
}
