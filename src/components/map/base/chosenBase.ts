import type { ViewState } from '@/stores/view/types'
import type { BuiltinTileLayer, CustomTileLayer } from '@/types/map'

export type TileLayer = CustomTileLayer | BuiltinTileLayer

/** The sources that stand for a hosted style, with their names in the menu. */
const HOSTED_SOURCES: Partial<Record<string, string>> = {
  'map-src-google-sat': 'Google Satellite',
  'map-src-mapbox-sat': 'Mapbox Satellite',
  'map-src-mapbox-streets': 'Mapbox Streets',
}

/** The name of the hosted style that is chosen, if one is. */
export const hostedName = (view: ViewState): string | undefined => HOSTED_SOURCES[view.preferredMapSource]

export function activeTileLayer(view: ViewState): TileLayer | undefined {
  const { activeBuiltinTileLayer, activeCustomTileLayerId, customTileLayers } = view
  return activeBuiltinTileLayer ?? customTileLayers.find(({ id }) => id === activeCustomTileLayerId)
}

/** Two equal keys mean the same base map. */
export function baseKey(view: ViewState): string {
  const tiles = activeTileLayer(view)
  return JSON.stringify([
    hostedName(view) && [
      view.preferredMapSource,
      view.mapSatellite,
      view.mapSatelliteGoogle,
      view.showDigitalRoads,
      view.showDigitalRoadsOnFullZoom,
      view.mapAndRoadBookLanguage,
    ],
    tiles && [tiles.url, tiles.tms],
  ])
}
