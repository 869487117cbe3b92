/*
 * Holds the state of drawing on the safety plan: the tool, the vertices placed so far, the chosen
 * icon, the selected item and what is shown. Toggling and setting the mode both go through open,
 * which needs the organizer suite. Closing there calls setGeoSafetyDrawingMode with 'none', so the
 * clean-up has one place.
 */
import { organizerSuite } from '@/configs/organizerSuite'
import type { MutationTree } from '../store'
import type { GeoSafetyMutations, ViewState } from './types'

/** A planner that closes drops its tool, the shape that was being drawn and the selection. */
function open(state: ViewState, active: boolean): void {
  // Without the organizer suite the mode stays off, whatever is asked for.
  state.geoSafetyModeActive = organizerSuite && active
  // The mutations are declared further down; this works because open is not called before the
  // module has loaded.
  if (!state.geoSafetyModeActive) geoSafetyMutations.setGeoSafetyDrawingMode(state, 'none')
}

/** What is being drawn on the safety plan. */
export const geoSafetyMutations: MutationTree<ViewState, GeoSafetyMutations> = {
  toggleGeoSafetyMode: (state) => open(state, !state.geoSafetyModeActive),
  setGeoSafetyModeActive: open,
  setGeoSafetyDrawingMode(state, mode) {
    state.geoSafetyDrawingMode = mode
    // Choosing a tool starts a new shape, even when it is the same tool again.
    state.geoSafetyDrawingVertices = []
    if (mode === 'none') state.geoSafetySelectedItemId = null
  },
  setGeoSafetyCurrentIconId(state, id) {
    state.geoSafetyCurrentIconId = id
    // Picking an icon also picks its tool, while clearing the icon leaves the tool as it is.
    if (id) state.geoSafetyDrawingMode = 'icon'
  },
  setGeoSafetyCurrentTapeVariant: (state, variant) => void (state.geoSafetyCurrentTapeVariant = variant),
  setGeoSafetyCurrentZoneKind: (state, kind) => void (state.geoSafetyCurrentZoneKind = kind),
  setGeoSafetySelectedItemId: (state, id) => void (state.geoSafetySelectedItemId = id),
  addGeoSafetyDrawingVertex: (state, vertex) => void state.geoSafetyDrawingVertices.push(vertex),
  removeLastGeoSafetyDrawingVertex: (state) => void state.geoSafetyDrawingVertices.pop(),
  clearGeoSafetyDrawingVertices: (state) => void (state.geoSafetyDrawingVertices = []),
  setGeoSafetyVisibleCategories: (state, categories) => void (state.geoSafetyVisibleCategories = categories),
  toggleGeoSafetyCategory(state, category) {
    const shown = state.geoSafetyVisibleCategories
    const others = shown.filter((one) => one !== category)
    // A shorter list means that the category was shown. With ['a', 'b'], toggling 'b' gives ['a']
    // and toggling 'c' gives ['a', 'b', 'c'].
    state.geoSafetyVisibleCategories = others.length < shown.length ? others : [...shown, category]
  },
  setGeoSafetyLayerPanelOpen: (state, open) => void (state.geoSafetyLayerPanelOpen = open),
  setGeoSafetySearchQuery: (state, query) => void (state.geoSafetySearchQuery = query),
  // The visible categories, the tape variant, the zone kind and the open layer panel outlast a
  // reset.
  resetGeoSafetyState(state) {
    state.geoSafetyModeActive = false
    state.geoSafetyDrawingMode = 'none'
    state.geoSafetySelectedItemId = null
    state.geoSafetyCurrentIconId = null
    state.geoSafetyDrawingVertices = []
    state.geoSafetySearchQuery = ''
  },
}
