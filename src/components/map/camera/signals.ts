import { onScopeDispose } from 'vue'
import type { MapContext } from '../context'
import { panToRoute } from './frameRoute'

/** A roadbook that a start opens is there before the map; later maps take the place of one and keep its camera. */
let isFirstMap = true

/** Moves the camera after actions of the store that ask for it. */
export function signals(context: MapContext): void {
  const { map, store } = context
  const isAskedForPoint = store.state.view.scrollMapTo >= 0
  if (isFirstMap && !isAskedForPoint) panToRoute(context, false)
  isFirstMap = false
  const answers: Record<string, (payload: unknown) => void> = {
    panToRoute: () => panToRoute(context),
    northUp: () => map.easeTo({ bearing: 0 }),
    resetMap: () => map.easeTo({ bearing: 0, pitch: 0 }),
    setMapPitch: (pitch) => map.easeTo({ pitch: Number(pitch) }),
  }
  onScopeDispose(store.subscribeAction({ after: ({ type, payload }) => answers[type]?.(payload) }))
}
