import { watch } from 'vue'
import type { MapContext } from '../context'
import { styleHost } from './hosted'

const SAFE_ZOOM = 15
const EXAGGERATION = 1.5
const SOURCE = 'mapbox-dem'

/** Set while the safety planner takes pictures of the map. */
type CapturedMap = { __vlCaptureActive?: boolean }

/** Hills and valleys, where the installation has their heights. */
export function terrain(context: MapContext): void {
  const { map, store } = context
  const { view } = store.state
  const { server, token } = styleHost()
  if (!server || !token) return
  let isOn = false

  function set(on: boolean): void {
    try {
      map.setTerrain(on ? { source: SOURCE, exaggeration: EXAGGERATION } : null)
      isOn = on
    } catch (error) {
      console.warn('[map] could not toggle terrain', error)
    }
  }

  /**
   * Close over ground at or below the sea, terrain can take the camera under the surface, where nothing
   * is drawn. The height is asked of the terrain itself, so that once off it stays off until one zooms out.
   */
  function applyTerrainForCamera(): void {
    if (!map.getSource(SOURCE) || (map as CapturedMap).__vlCaptureActive) return
    const isSafe = map.getZoom() <= SAFE_ZOOM
    const height = isOn && !isSafe ? map.queryTerrainElevation(map.getCenter()) : undefined
    const wanted = view.map3D && (isSafe || (isOn && (height ?? 1) > 0))
    if (wanted !== isOn) set(wanted)
  }

  context.onStyle(() => {
    const url = 'mapbox://mapbox.mapbox-terrain-dem-v1'
    context.addSource(SOURCE, { type: 'raster-dem', url, tileSize: 512, maxzoom: 15 })
    set(view.map3D)
    applyTerrainForCamera()
  })
  watch(() => view.map3D, applyTerrainForCamera)
  map.on('moveend', applyTerrainForCamera)
}
