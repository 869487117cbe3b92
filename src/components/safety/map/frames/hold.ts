import type { Map as MapLibreMap } from 'maplibre-gl'
import type { PrintSquare } from '@/model/safety/types'
import { settleCamera, type CameraView } from './camera'
import { measureScale, zoomsBetween } from './scale'

const PASSES = 4
const MATCHES = 0.003
const HOLDS = 0.005
const HOLD_MS = 15_000

/** Corrects the view's zoom until the screen shows this scale, in metres to a pixel. */
export async function matchScale(
  map: MapLibreMap,
  view: CameraView,
  scale: number,
  square: () => PrintSquare,
  isWanted?: () => boolean,
): Promise<void> {
  for (let pass = 0; pass < PASSES; pass++) {
    const zooms = zoomsBetween(measureScale(map, square()), scale)
    if (zooms === undefined || Math.abs(zooms) < MATCHES) return
    view.zoom += zooms
    await settleCamera(map, view, isWanted)
  }
}

/**
 * Keeps a frame that was just shown as it is for a while, since ground that comes late can change its scale.
 * Gives the way to let go.
 */
export function holdFrame(
  map: MapLibreMap,
  view: CameraView,
  scale: number,
  square: () => PrintSquare,
  isWanted: () => boolean,
): () => void {
  let isCorrecting = false

  async function correct(): Promise<void> {
    if (isCorrecting || map.isMoving()) return
    const zooms = zoomsBetween(measureScale(map, square()), scale)
    if (zooms === undefined || Math.abs(zooms) < HOLDS) return
    isCorrecting = true
    try {
      await settleCamera(map, view, isWanted)
      await matchScale(map, view, scale, square, isWanted)
    } finally {
      isCorrecting = false
    }
  }
  const onIdle = () => void correct()
  const timer = setTimeout(release, HOLD_MS)
  function release(): void {
    clearTimeout(timer)
    map.off('idle', onIdle)
  }
  map.on('idle', onIdle)
  return release
}
