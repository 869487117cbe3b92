/*
 * Changes the GPS recorder, the crew arrival dialog, the street lines of Street View, the detail
 * of overlay tracks and the visibility of the safety layer.
 */
import { markRaw } from 'vue'
import { simplifyTracks } from '@/utils/map/overlayFile'
import type { MutationTree } from '../store'
import { rebuildOverlayArrays } from './overlays/overlayMutations'
import { debouncedWriteState } from './persistence'
import type { KeptViewMutations, ViewState } from './types'

/** Released names that the program itself does not call: callers outside find them here. */
export const keptMutations: MutationTree<ViewState, KeptViewMutations> = {
  hideGpsRecorder: (state) => void (state.gpsRecorderOpen = false),
  // A missing identity is kept as an empty string, so t_uuid is not undefined in the dialog's
  // data.
  openCrewArrivalModal(state, { t_uuid = '', currentTime }) {
    state.crewArrivalModalData = { t_uuid, currentTime }
    state.showCrewArrivalModal = true
  },
  // Only hides the dialog; its data stays until the next opening replaces it.
  closeCrewArrivalModal: (state) => void (state.showCrewArrivalModal = false),
  toggleGoogleStreetViewStreets(state) {
    state.googleStreetViewStreets = !state.googleStreetViewStreets
    debouncedWriteState(state)
  },
  setOverlaySimplification(state, tolerance) {
    // Starts from the original tracks each time, so tolerances do not add up and a smaller one
    // brings detail back.
    for (const file of state.overlayFiles)
      file.tracks = markRaw(simplifyTracks(file.originalTracks, file.markers.flat(), tolerance))
    // Comes after the loop, when every file has its new tracks.
    rebuildOverlayArrays(state)
  },
  setGeoSafetyLayerVisible: (state, visible) => void (state.geoSafetyLayerVisible = visible),
  toggleGeoSafetyLayerVisible: (state) => void (state.geoSafetyLayerVisible = !state.geoSafetyLayerVisible),
}
