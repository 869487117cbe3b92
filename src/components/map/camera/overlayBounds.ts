/*
 * Fits the camera to the bounds that an event carries, until the map's scope ends.
 */
import { onScopeDispose } from 'vue'
import { emitter, type PageEvents } from '@/emitter'
import type { MapContext } from '../context'

/** Shows what an overlay file covers. */
export function overlayBounds({ map }: MapContext): void {
  const show = ({ bounds, padding = 80, animate = true }: PageEvents['zoom-to-overlay-bounds'][0]) => {
    if (!bounds) return
    try {
      // The zoom limit keeps a tiny overlay from being magnified beyond 16.
      map.fitBounds(bounds, { padding, animate, maxZoom: 16 })
    } catch (error) {
      console.warn('[map] could not show the overlay', error)
    }
  }
  onScopeDispose(emitter.on('zoom-to-overlay-bounds', show))
}
