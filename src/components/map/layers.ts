import type { AddLayerObject, Map as MapLibreMap, SourceSpecification } from 'maplibre-gl'

export type PlacedLayer = AddLayerObject
export type PlacedSource = SourceSpecification

/**
 * Everything that is drawn above the base map, from the bottom to the top. A layer finds its place here
 * by its id, or by the part before a number: "overlayTracksLayer-3". One that is not listed lies on top.
 */
const LAYER_ORDER = [
  'custom-tile-layer',
  'wpmOuterLayer',
  'wpmOuterLineLayer',
  'wpmInnerLineLayer',
  'wpmInnerLayer',
  'restrictedZonesFill',
  'restrictedZonesLine',
  'routeOrange',
  'routeYellow',
  'route',
  'routeTrackpoint',
  'routeWaypoint',
  'routeSelection',
  'lineDraggingLayer',
  'pointDraggingLayer',
  'mapillary',
  'waypointNumber',
  'overlayTracksLayer',
  'overlayWaypointHalo',
  'overlayWaypoint',
  'bboxOverlayFill',
  'bboxOverlayLayer',
  'rulerLine',
  'rulerPoints',
  'geoSafetyPolygonFill',
  'geoSafetyPolygonStroke',
  'geoSafetySelectionPolygon',
  'geoSafetySelectionTapeLine',
  'geoSafetyTapeLineSecondary',
  'geoSafetyTapeLine',
  'geoSafetySelectionIcon',
  'geoSafetyIcon',
  'geoSafetyPolygonLabel',
  'geoSafetySelectionLabel',
  'geoSafetyLabel',
  'geoSafetyPreviewPolygonFill',
  'geoSafetyPreviewPolygonStroke',
  'geoSafetyPreviewLineUnder',
  'geoSafetyPreviewLine',
]

const rankOf = (id: string): number => {
  const rank = LAYER_ORDER.indexOf(id.replace(/-\d+$/, ''))
  return rank < 0 ? LAYER_ORDER.length : rank
}

/** The layer above which a new one of this id would lie too high, in the order that is drawn now. */
export function layerAbove(id: string, drawn: readonly string[]): string | undefined {
  const rank = rankOf(id)
  return drawn.find((other) => LAYER_ORDER.includes(other.replace(/-\d+$/, '')) && rankOf(other) > rank)
}

export function placeLayer(map: MapLibreMap, layer: PlacedLayer): void {
  if (!map.getLayer(layer.id)) map.addLayer(layer, layerAbove(layer.id, map.getLayersOrder()))
}
