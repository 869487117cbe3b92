/*
 * Gathers the actions of the view: switching the full-screen map, the icon and overlay actions,
 * and four signals that change no state themselves.
 */
import type { ProgramStore } from '..'
import type { ActionTree } from '../store'
import { iconActions } from './icons/iconActions'
import { overlayActions } from './overlays/overlayActions'
import type { ViewActions } from './types'

const signal = () => undefined

export const viewActions: ActionTree<ProgramStore, ViewActions> = {
  toggleFullScreenMap({ state: { view } }, showRoadbook) {
    const wasFull = !view.roadbookVisible
    // The palette may have been called back meanwhile.
    view.toolsVisible = view.roadbookVisible = showRoadbook ?? wasFull
    if (view.roadbookVisible) {
      // Asking for a roadbook that is already visible leaves the layout as it is.
      if (wasFull) view.layout = view.toolsPosition === 'down' ? 'laptop' : 'large'
      return
    }
    // Remembers the layout before it is overwritten: 'laptop' is kept as 'down', which becomes
    // 'laptop' again when the roadbook returns.
    view.toolsPosition = view.layout === 'laptop' ? 'down' : 'side'
    view.layout = 'large'
  },

  panToRoute: signal,
  northUp: signal,
  resetMap: signal,
  setMapPitch: signal,

  ...iconActions,
  ...overlayActions,
}
