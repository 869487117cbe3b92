import type { MapSourceRequest } from '@/api/channels'
import { platform } from '@/api/platformAPI'
import type { ProgramStore } from '@/stores'

/** Whether the base imagery beneath a source is a satellite's, and whose. */
const IMAGERY: Record<MapSourceRequest['source'], { satellite: boolean; google: boolean }> = {
  'google-satellite-roads': { satellite: true, google: true },
  'mapbox-satellite-roads': { satellite: true, google: false },
  'mapbox-streets': { satellite: false, google: false },
  'custom-tile': { satellite: false, google: false },
}

function showTiles(store: ProgramStore, request: MapSourceRequest): void {
  const { menuId, name = '', url = '', tms = false, maxzoom, saveAndRebuildMenu } = request
  const { view } = store.state
  let own = view.customTileLayers.find((layer) => layer.id === menuId)
  if (!own && saveAndRebuildMenu) {
    // Removed in another window, whose news has not come yet.
    store.commit('addCustomTileLayer', { name, url, tms })
    own = view.customTileLayers.at(-1)
  }
  if (own) {
    store.commit('setActiveCustomTileLayer', own.id)
    store.commit('setPreferredMapSource', own.id)
  } else store.commit('setActiveBuiltinTileLayer', { name, url, tms, maxzoom })
  if (saveAndRebuildMenu) platform.ipc.send('rebuild-menu', [...view.customTileLayers])
}

/** Shows another base map: the one road for the menu, the map's button and the dialog of a new address. */
export function showMapSource(store: ProgramStore, request: MapSourceRequest): void {
  const { menuId, source, url } = request
  const { view } = store.state
  const fallback = source === 'custom-tile' ? `custom-tile:${url}` : source
  store.commit('setPreferredMapSource', menuId ?? fallback)

  store.commit('setActiveCustomTileLayer', '')
  store.commit('setActiveBuiltinTileLayer', null)
  const imagery = IMAGERY[source]
  if (view.mapSatellite !== imagery.satellite) store.commit('toggleMapSatellite')
  if (view.mapSatelliteGoogle !== imagery.google) store.commit('toggleMapSatelliteGoogle')
  if (source === 'custom-tile') showTiles(store, request)
  platform.ipc.send('force-map-style-reload')
}
