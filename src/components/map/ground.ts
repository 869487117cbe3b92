import type { LngLat, Map as MapLibreMap } from 'maplibre-gl'

/** So much of the way up to the true horizon is drawn as ground. */
const GROUND_SHARE = 0.85

interface Pixel {
  x: number
  y: number
}

/** Where the ground of a tilted map ends, in pixels from its top; negative while there is no sky. */
function horizonOf(map: MapLibreMap): number {
  const { clientHeight: height } = map.getContainer()
  const tan = (degrees: number) => Math.tan((degrees * Math.PI) / 180)
  const toCamera = height / 2 / tan(map.getVerticalFieldOfView() / 2)
  return height / 2 - toCamera * tan(90 - map.getPitch()) * GROUND_SHARE
}

/** The place at a pixel of the map; none in the sky, where the renderer names one behind the viewer. */
export function placeAt(map: MapLibreMap, { x, y }: Pixel): LngLat | undefined {
  return y > horizonOf(map) ? map.unproject([x, y]) : undefined
}

/** The place at a pixel, or below it at the horizon: there end drags and lines that are led into the sky. */
export function nearestPlaceAt(map: MapLibreMap, { x, y }: Pixel): LngLat {
  return map.unproject([x, Math.max(y, horizonOf(map) + 1)])
}
