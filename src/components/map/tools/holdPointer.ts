import { onScopeDispose, watch } from 'vue'
import type { MapContext, MapFields } from '../context'

interface Tool {
  start?(): void
  end(): void
  /** While the map has the focus; answers whether the key was meant for the tool. */
  key(event: KeyboardEvent): boolean
}

/** Gives a tool the map's cursor and keys for as long as it is on. */
export function holdPointer(
  { map, fields }: MapContext,
  name: NonNullable<MapFields['tool']>,
  { start, end, key }: Tool,
): void {
  const canvas = map.getCanvas()
  watch(
    () => fields.tool === name,
    (isOn) => {
      fields.cursorStateCaptured = fields.tool !== undefined
      canvas.style.cursor = fields.tool ? 'crosshair' : ''
      if (!isOn) return end()
      // A button has the focus now, or the menu.
      canvas.focus({ preventScroll: true })
      start?.()
    },
    { flush: 'sync' },
  )
  const listen = (event: KeyboardEvent) => {
    if (fields.tool === name && key(event)) event.preventDefault()
  }
  canvas.addEventListener('keydown', listen, true)
  onScopeDispose(() => canvas.removeEventListener('keydown', listen, true))
}
