import type { ProgramStore } from '..'
import type { ActionTree } from '../store'
import { iconActions } from './icons/iconActions'
import { overlayActions } from './overlays/overlayActions'
import type { ViewActions } from './types'

const signal = () => undefined

export const viewActions: ActionTree<ProgramStore, ViewActions> = {
  toggleFullScreenMap({ state: { view } }, showRoadbook) {
    const wasFull = !view.roadbookVisible
    view.roadbookVisible = showRoadbook ?? !view.roadbookVisible
    view.toolsVisible = showRoadbook ?? !view.toolsVisible
    if (view.roadbookVisible) {
      if (wasFull) view.layout = view.toolsPosition === 'down' ? 'laptop' : 'large'
      return
    }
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
