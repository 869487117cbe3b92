import type { LngLat, Point } from 'maplibre-gl'
import type { MapContext } from './context'
import { CLICK_TOLERANCE, type MapPointerEvent } from './pointer'

interface Drag {
  move(place: LngLat, pixel: Point): void
  /** Only after a move. */
  drop(place: LngLat, heldMs: number): void
  /** Let go where it was pressed. */
  click?(): void
}

/**
 * Follows a pressed pointer until it is let go, also outside the map. Nothing else takes the press. What it
 * answers gives the drag up.
 */
export function followDrag(
  { map, fields }: MapContext,
  press: MapPointerEvent,
  { move, drop, click }: Drag,
): () => void {
  press.preventDefault()
  const { style } = map.getCanvas()
  const start = performance.now()
  const { clientX, clientY } = press.originalEvent
  let hasMoved = false
  // A tool has its own cursor all the time.
  const setCursor = (cursor: string) => void (fields.tool || (style.cursor = cursor))
  fields.cursorStateCaptured = true
  setCursor('grab')

  const pixelOf = (event: MouseEvent) => {
    const { left, top } = map.getCanvasContainer().getBoundingClientRect()
    const pixel = press.point.clone()
    pixel.x = event.clientX - left
    pixel.y = event.clientY - top
    return pixel
  }
  const follow = (event: MouseEvent) => {
    // The button came up where the page could not hear it.
    if (event.buttons === 0) return release(event)
    hasMoved ||= Math.hypot(event.clientX - clientX, event.clientY - clientY) >= CLICK_TOLERANCE
    if (!hasMoved) return
    setCursor('grabbing')
    const pixel = pixelOf(event)
    move(map.unproject(pixel), pixel)
  }
  const end = () => {
    removeEventListener('mousemove', follow, true)
    removeEventListener('mouseup', release, true)
    fields.cursorStateCaptured = fields.tool !== undefined
    setCursor('')
  }
  const release = (event: MouseEvent) => {
    end()
    if (hasMoved) drop(map.unproject(pixelOf(event)), performance.now() - start)
    else click?.()
  }
  addEventListener('mousemove', follow, true)
  addEventListener('mouseup', release, true)
  return end
}
