import type { LngLat, Point } from 'maplibre-gl'
import { holdKeys } from '@/components/shell/layers'
import type { MapContext } from './context'
import { nearestPlaceAt } from './ground'
import { CLICK_TOLERANCE, type MapPointerEvent } from './pointer'

interface Drag {
  move(place: LngLat, pixel: Point): void
  /** Only after a move. */
  drop(place: LngLat, heldMs: number): void
  /** Let go where it was pressed. */
  click?(): void
  /** Given up with Escape: everything is to be as it was before the press. */
  takeBack(): void
}

/** What is still held down must not end as a click on the map. */
function ignoreRelease(): void {
  const ignore = (event: Event) => event.stopPropagation()
  addEventListener('click', ignore, { capture: true, once: true })
  // A release outside the map, or after a move, is no click of the map's.
  addEventListener('mousedown', () => removeEventListener('click', ignore, true), {
    capture: true,
    once: true,
  })
}

/**
 * Follows a pressed pointer until it is let go, also outside the map. Nothing else takes the press. What it
 * answers gives the drag up.
 */
export function followDrag(
  { map, fields }: MapContext,
  press: MapPointerEvent,
  { move, drop, click, takeBack }: Drag,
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
    move(nearestPlaceAt(map, pixel), pixel)
  }
  const releaseKeys = holdKeys({
    escape() {
      end()
      ignoreRelease()
      takeBack()
    },
  })
  const end = () => {
    releaseKeys()
    removeEventListener('mousemove', follow, true)
    removeEventListener('mouseup', release, true)
    fields.cursorStateCaptured = fields.tool !== undefined
    setCursor('')
  }
  const release = (event: MouseEvent) => {
    end()
    if (hasMoved) drop(nearestPlaceAt(map, pixelOf(event)), performance.now() - start)
    else click?.()
  }
  addEventListener('mousemove', follow, true)
  addEventListener('mouseup', release, true)
  return end
}
