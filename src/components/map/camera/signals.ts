import { onScopeDispose } from 'vue'
import type { MapContext } from '../context'
import { panToRoute } from './frameRoute'

/** Moves the camera after actions of the store that ask for it, and after another roadbook has come. */
export function signals(context: MapContext): void {
  const { map, store } = context
  const answers: Record<string, (payload: unknown) => void> = {
    openFile: () => panToRoute(context),
    newFile: () => panToRoute(context),
    panToRoute: () => panToRoute(context),
    northUp: () => map.easeTo({ bearing: 0 }),
    resetMap: () => map.easeTo({ bearing: 0, pitch: 0 }),
    setMapPitch: (pitch) => map.easeTo({ pitch: Number(pitch) }),
  }
  onScopeDispose(store.subscribeAction({ after: ({ type, payload }) => answers[type]?.(payload) }))
}
