import type { LngLat } from 'maplibre-gl'
import type { MapContext } from '../context'
import { CLICK_TOLERANCE, type MapPointerEvent } from '../pointer'

interface Drag {
  move(place: LngLat): void
  /** Only after a move. */
  drop(place: LngLat, heldMs: number): void
}

/** Follows a pressed pointer until it is let go, also outside the map. Nothing else takes the press. */
export function followDrag({ map, fields }: MapContext, press: MapPointerEvent, { move, drop }: Drag): void {
  press.preventDefault()
  const { style } = map.getCanvas()
  const start = performance.now()
  const { clientX, clientY } = press.originalEvent
  let hasMoved = false
  fields.cursorStateCaptured = true
  style.cursor = 'grab'

  const placeOf = (event: MouseEvent) => {
    const { left, top } = map.getCanvasContainer().getBoundingClientRect()
    return map.unproject([event.clientX - left, event.clientY - top])
  }
  const follow = (event: MouseEvent) => {
    // The button came up where the page could not hear it.
    if (event.buttons === 0) return release(event)
    hasMoved ||= Math.hypot(event.clientX - clientX, event.clientY - clientY) >= CLICK_TOLERANCE
    if (!hasMoved) return
    style.cursor = 'grabbing'
    move(placeOf(event))
  }
  const release = (event: MouseEvent) => {
    removeEventListener('mousemove', follow, true)
    removeEventListener('mouseup', release, true)
    fields.cursorStateCaptured = false
    style.cursor = ''
    if (hasMoved) drop(placeOf(event), performance.now() - start)
  }
  addEventListener('mousemove', follow, true)
  addEventListener('mouseup', release, true)
}
