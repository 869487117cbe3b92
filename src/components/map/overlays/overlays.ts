/*
 * Draws the tracks and markers of the view state above the map and brings them into view when they
 * change. Two sources are filled from that state, and three layers refer to them by name, so the
 * names must agree. Colour and label travel as properties of each feature, where the layers'
 * expressions read them.
 */
import type { Feature } from 'geojson'
import type { SymbolLayerSpecification } from 'maplibre-gl'
import { watch } from 'vue'
import { placeOf } from '@/utils/map/place'
import { panToRoute } from '../camera/frameRoute'
import type { MapContext } from '../context'
import { followSmallSource } from '../route/smallSource'

/** The tip of the pin stands on its place. From afar, pins of full size would hide all below them. */
const pin = (size: number, offset: number): SymbolLayerSpecification['layout'] => ({
  'icon-image': 'vl_marker',
  'icon-size': ['interpolate', ['linear'], ['zoom'], 7, 0.4 * size, 11.5, size],
  'icon-offset': [0, offset],
  'icon-allow-overlap': true,
  'icon-ignore-placement': true,
})

/** The files shown beside the roadbook. However many lines they hold, the map has one layer for all of them. */
export function overlays(context: MapContext): void {
  const { view } = context.store.state

  followSmallSource(context, 'overlayTracks', () =>
    view.overlayTracks.map(({ coordinates, color }): Feature => ({
      type: 'Feature',
      properties: { color },
      geometry: { type: 'LineString', coordinates },
    })),
  )
  followSmallSource(context, 'overlayWaypointSource', () =>
    view.overlayMarkers.flatMap(({ markers, color }) =>
      markers.map(({ position: [lon, lat], label = '' }): Feature => ({
        type: 'Feature',
        properties: { label: String(label), color },
        geometry: { type: 'Point', coordinates: placeOf({ lon, lat }) },
      })),
    ),
  )
  context.onStyle(() => {
    context.addLayer({
      id: 'overlayTracksLayer',
      type: 'line',
      source: 'overlayTracks',
      layout: { 'line-cap': 'round', 'line-join': 'round' },
      paint: { 'line-color': ['get', 'color'], 'line-width': 3 },
    })
    // The same pin, 8 % larger and black, makes a rim around the coloured one above it. MapLibre
    // multiplies the offset by the icon size: 1.08 × -14.8 gives about -16, as 1 × -16 does for
    // the coloured pin, so both stay centred on each other at every zoom.
    context.addLayer({
      id: 'overlayWaypointHalo',
      type: 'symbol',
      source: 'overlayWaypointSource',
      layout: pin(1.08, -14.8),
      paint: { 'icon-color': '#000000' },
    })
    // A label that collides with others is left out, while its pin stays.
    context.addLayer({
      id: 'overlayWaypoint',
      type: 'symbol',
      source: 'overlayWaypointSource',
      layout: {
        ...pin(1, -16),
        'text-field': ['get', 'label'],
        'text-font': ['Open Sans Bold'],
        'text-size': 14,
        'text-anchor': 'top',
        'text-optional': true,
      },
      paint: {
        'icon-color': ['get', 'color'],
        'text-color': '#ffffff',
        'text-halo-color': '#000000',
        'text-halo-width': 1,
        'text-halo-blur': 1,
      },
    })
  })

  // What comes is there to be seen; another colour moves nothing.
  watch(
    () => [
      ...view.overlayTracks.map(({ coordinates }) => coordinates),
      ...view.overlayMarkers.map(({ markers }) => markers),
    ],
    (now, before) => {
      // The getter builds a new array each time, so this also runs after a mere change of colour.
      // Lists are compared by identity and position: a removed file or a copied list counts as a
      // change.
      const isSame = now.length === before.length && now.every((list, index) => list === before[index])
      if (!isSame) panToRoute(context, view.mapAnimations)
    },
  )
}
