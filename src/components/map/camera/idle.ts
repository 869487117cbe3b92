import { onScopeDispose } from 'vue'
import { emitter } from '@/emitter'
import type { MapContext } from '../context'

/** Tells whoever waits for it when the map has settled: long edits keep their notice up until then. */
export function mapIdle({ map }: MapContext): void {
  const tell = () => {
    // A hidden window draws nothing, and so is never done with it.
    if (document.hidden || (map.loaded() && !map.isMoving())) return emitter.emit('map-idle')
    map.once('idle', () => emitter.emit('map-idle'))
  }
  // The map hears of an edit only after this tick.
  const answer = () => void setTimeout(tell)
  emitter.on('await-map-idle', answer)
  onScopeDispose(() => emitter.off('await-map-idle', answer))
}
