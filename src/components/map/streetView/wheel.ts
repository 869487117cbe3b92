import { onScopeDispose, watch } from 'vue'
import type { MapContext } from '../context'

const PIXELS_A_ZOOM = 150
const DELTA_MODE_PIXELS = [1, 40, 800]

/** While Street View is open the wheel zooms about the map's centre, where its place is marked. */
export function streetViewWheel({ map, store }: MapContext): void {
  const { view } = store.state
  const container = map.getContainer()
  let collected = 0
  let timer: number | undefined

  function zoom(event: WheelEvent): void {
    event.preventDefault()
    collected -= (event.deltaY * (DELTA_MODE_PIXELS[event.deltaMode] ?? 1)) / PIXELS_A_ZOOM
    timer ??= window.setTimeout(() => {
      const zoom = Math.min(22, Math.max(0, map.getZoom() + collected))
      map.easeTo({ zoom, duration: 100, easing: (time) => 1 - (1 - time) ** 2 })
      collected = 0
      timer = undefined
    }, 16)
  }
  watch(
    () => view.googleStreetView,
    (isOpen) => {
      if (isOpen) {
        map.scrollZoom.disable()
        container.addEventListener('wheel', zoom, { passive: false })
      } else {
        map.scrollZoom.enable()
        container.removeEventListener('wheel', zoom)
      }
    },
    { immediate: true },
  )
  onScopeDispose(() => clearTimeout(timer))
}
