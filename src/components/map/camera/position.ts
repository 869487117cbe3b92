import type { MapContext } from '../context'

/** Keeps the camera in the preferences: the next map, and the next start, begin there. */
export function cameraPosition({ map, store }: MapContext): void {
  map.on('moveend', () => {
    const { lng: lon, lat } = map.getCenter()
    const camera = { lat, lon, zoom: map.getZoom(), pitch: map.getPitch(), bearing: map.getBearing() }
    store.commit('updateMapPosition', camera)
    // The same waypoint can be asked for again.
    store.commit('clearMapScrollTo')
  })
}
