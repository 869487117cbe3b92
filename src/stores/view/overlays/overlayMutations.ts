/*
 * Keeps the list of overlay files and the two arrays that the map draws from it. overlayFiles is
 * the source, and rebuildOverlayArrays derives overlayMarkers and overlayTracks from it anew. A
 * mutation that changes a file's visibility or colour, or removes a file, must therefore call it
 * afterwards.
 */
import { markRaw } from 'vue'
import type { MutationTree } from '@/stores/store'
import type { OverlayMutations, ViewState } from '../types'

/**
 * Lists the markers and tracks of the visible overlay files, for the map to draw. Their points, which are many, are
 * no reactive state.
 */
export function rebuildOverlayArrays(state: ViewState): void {
  const visible = state.overlayFiles.filter((file) => file.visible)
  // Each group carries the colour of its file: a visible red file with two marker groups gives two
  // red entries.
  state.overlayMarkers = markRaw(
    visible.flatMap(({ markers, color }) => markers.map((group) => ({ markers: group, color }))),
  )
  state.overlayTracks = markRaw(
    visible.flatMap(({ tracks, color }) => tracks.map((coordinates) => ({ coordinates, color }))),
  )
}

export const overlayMutations: MutationTree<ViewState, OverlayMutations> = {
  showOverlayManager: (state) => void (state.showOverlayManager = true),
  hideOverlayManager: (state) => void (state.showOverlayManager = false),
  setOverlayManagerPosition: (state, position) => void (state.overlayManagerPosition = position),
  toggleOverlayFileVisibility(state, id) {
    const file = state.overlayFiles.find((overlay) => overlay.id === id)
    // An unknown id changes nothing and saves the rebuild.
    if (!file) return
    file.visible = !file.visible
    rebuildOverlayArrays(state)
  },
  removeOverlayFile(state, id) {
    state.overlayFiles = state.overlayFiles.filter((file) => file.id !== id)
    rebuildOverlayArrays(state)
  },
  setOverlayFileColor(state, { fileId, color }) {
    const file = state.overlayFiles.find((overlay) => overlay.id === fileId)
    if (!file) return
    // The drawn entries hold copies of the colour, so only the rebuild brings the new one to the
    // map.
    file.color = color
    rebuildOverlayArrays(state)
  },
}
