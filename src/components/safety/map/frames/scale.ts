import type { Map as MapLibreMap } from 'maplibre-gl'
import type { PrintSquare } from '@/model/safety/types'
import { greatCircleDistance } from '@/utils/route/track/greatCircle'

/** Of the earth that the renderer draws: on another one, a frame would shrink each time that it is stored. */
const EARTH_CIRCUMFERENCE = 40075016.686
const EARTH_RADIUS = EARTH_CIRCUMFERENCE / (2 * Math.PI)
const TILE_SIZE = 512
/** Beyond this many zooms apart, a measurement has met something else than the ground. */
export const PLAUSIBLE_ZOOMS = 3

/** Metres to a pixel as the zoom says; over hills the screen shows another scale. */
export function reportedScale(map: MapLibreMap): number {
  const { lat } = map.getCenter()
  return (EARTH_CIRCUMFERENCE * Math.cos((lat * Math.PI) / 180)) / (TILE_SIZE * 2 ** map.getZoom())
}

/** Metres to a pixel as they are seen in the square's middle; null where nothing can be measured. */
export function measureScale(map: MapLibreMap, { left, top, side }: PrintSquare): number | null {
  if (!(side > 0)) return null
  const span = Math.min(100, side / 4)
  const [x, y] = [left + side / 2, top + side / 2]
  try {
    const [west, east] = [x - span / 2, x + span / 2].map((at) => map.unproject([at, y]))
    const scale = greatCircleDistance(west!.lat, west!.lng, east!.lat, east!.lng, EARTH_RADIUS) / span
    return Number.isFinite(scale) && scale > 0 ? scale : null
  } catch (error) {
    console.warn('[safety-frame] scale measurement failed', error)
    return null
  }
}

/** By how many zooms a shown scale is coarser than another; undefined where the two cannot belong together. */
export function zoomsBetween(shown: number | null, wanted: number): number | undefined {
  const zooms = shown === null ? NaN : Math.log2(shown / wanted)
  return Math.abs(zooms) < PLAUSIBLE_ZOOMS ? zooms : undefined
}
