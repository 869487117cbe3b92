/*
 * Keeps the choice of base map, the user's own tile layers, Street View and the requests to
 * scroll. A custom and a built-in tile layer exclude each other, so setting one clears the other.
 * Changes to the sources, layers and Street View end in a debounced write, while the position, the
 * scroll requests and the address pane change without one.
 */
import { DEFAULT_MAP_SOURCE_ID } from '@/configs/preferences'
import type { MutationTree } from '../store'
import { debouncedWriteState } from './persistence'
import type { MapMutations, ViewState } from './types'

export const mapMutations: MutationTree<ViewState, MapMutations> = {
  toggleMapSatellite(state) {
    state.mapSatellite = !state.mapSatellite
    // The style is derived from the flag, so the two have to change together.
    state.mapStyle = state.mapSatellite ? 'satellite' : 'streets'
    debouncedWriteState(state)
  },
  toggleMapSatelliteGoogle(state) {
    state.mapSatelliteGoogle = !state.mapSatelliteGoogle
    debouncedWriteState(state)
  },

  addCustomTileLayer(state, { name, url, tms = false }) {
    const taken = new Set(state.customTileLayers.map((layer) => layer.id))
    let time = Date.now()
    // Two layers added within one millisecond would otherwise share an id. At time 1000, with
    // custom-tile-1000 and custom-tile-1001 taken, the new layer becomes custom-tile-1002.
    while (taken.has(`custom-tile-${time}`)) time++
    state.customTileLayers = [...state.customTileLayers, { id: `custom-tile-${time}`, name, url, tms }]
    debouncedWriteState(state)
  },
  removeCustomTileLayer(state, id) {
    state.customTileLayers = state.customTileLayers.filter((layer) => layer.id !== id)
    // Falls back only when the removed layer was preferred or active; removing another one leaves
    // the map as it is.
    if (state.preferredMapSource === id || state.activeCustomTileLayerId === id) {
      state.activeCustomTileLayerId = ''
      state.activeBuiltinTileLayer = null
      state.preferredMapSource = DEFAULT_MAP_SOURCE_ID
      // The base imagery that the default source stands for.
      state.mapSatellite = true
      // Assigned directly, because the toggles would switch off a flag that is already true.
      state.mapSatelliteGoogle = true
      state.mapStyle = 'satellite'
    }
    debouncedWriteState(state)
  },
  setActiveCustomTileLayer(state, id) {
    state.activeCustomTileLayerId = id
    state.activeBuiltinTileLayer = null
    debouncedWriteState(state)
  },
  setActiveBuiltinTileLayer(state, layer) {
    state.activeBuiltinTileLayer = layer
    state.activeCustomTileLayerId = ''
    debouncedWriteState(state)
  },
  setPreferredMapSource(state, id) {
    state.preferredMapSource = id
    debouncedWriteState(state)
  },
  showCustomTileUrlPane: (state) => void (state.showCustomTileUrlPane = true),
  hideCustomTileUrlPane: (state) => void (state.showCustomTileUrlPane = false),
  updateMapPosition: (state, position) => void (state.mapPosition = position),

  toggleGoogleStreetView(state, open = !state.googleStreetView) {
    state.googleStreetView = open
    // Opening takes the place of the review, but closing does not bring the review back.
    if (open) state.autoTulipReview = false
    debouncedWriteState(state)
  },

  scrollRoadbookTo: (state, index) => void (state.scrollRoadbookTo = index),
  // -1 says that no request is waiting, since 0 is an index of its own.
  clearRoadbookScrollTo: (state) => void (state.scrollRoadbookTo = -1),
  scrollMapTo: (state, index) => void (state.scrollMapTo = index),
  scrollMapToWithZoom(state, index) {
    // Set before the index, so that whatever reacts to the index finds the zoom in place.
    state.scrollMapToZoom = 18
    state.scrollMapTo = index
  },
  clearMapScrollTo: (state) => void (state.scrollMapTo = -1),
  // Clearing the scroll target leaves the zoom standing, so it has to be cleared separately.
  clearScrollMapToZoom: (state) => void (state.scrollMapToZoom = null),
}
