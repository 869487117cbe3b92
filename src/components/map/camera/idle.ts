import { onScopeDispose } from 'vue'
import { emitter } from '@/emitter'
import type { MapContext } from '../context'

/** What shows an edit. Tiles of the base map are not waited for: their server may be away. */
const SOURCES = ['routeSource', 'routeTrackpointSource', 'routeWaypointSource', 'waypointNumberSource']

/** Tells whoever waits for it when the map shows the route as it is: long edits keep their notice up until then. */
export function mapIdle({ map }: MapContext): void {
  const isDrawn = () => SOURCES.every((id) => !map.getSource(id) || map.isSourceLoaded(id))
  const tell = () => {
    // A hidden window draws nothing, and so would never be done with it.
    if (document.hidden || isDrawn()) emitter.emit('map-idle')
    else map.once('render', tell)
  }
  // The map hears of an edit only after this tick.
  const answer = () => void setTimeout(tell)
  onScopeDispose(emitter.on('await-map-idle', answer))
}
