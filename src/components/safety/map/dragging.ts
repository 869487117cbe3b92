import type { MapMouseEvent } from 'maplibre-gl'
import type { MapContext } from '@/components/map/context'
import type { DrawnItems } from './items'
import type { SafetyTools } from './tools'

/** Icons and labels go where they are dragged; areas and tapes stay. */
export function dragItems(context: MapContext, items: DrawnItems, { select }: SafetyTools): void {
  const { map, store, pointer, fields } = context
  const { view } = store.state
  const { style } = map.getCanvas()

  map.on('mousemove', ({ point }) => {
    if (!view.geoSafetyModeActive || fields.cursorStateCaptured || map.isMoving()) return
    const isDrawing = ['polygon', 'tapeline'].includes(view.geoSafetyDrawingMode)
    if (isDrawing) style.cursor = 'crosshair'
    else if (items.itemAt(point)) style.cursor = 'pointer'
  })

  pointer.on('mousedown', 'safety', (event) => {
    const { geoSafetyModeActive, geoSafetyDrawingMode: mode, mapLocked } = view
    if (!geoSafetyModeActive || mapLocked || event.originalEvent.button !== 0) return false
    if (mode === 'polygon' || mode === 'tapeline') return false
    const eId = items.itemAt(event.point, ['label', 'icon'])
    if (!eId) return false
    event.preventDefault()
    select(eId, false)
    follow(eId)
    return true
  })

  function follow(eId: string): void {
    fields.cursorStateCaptured = true
    style.cursor = 'grabbing'
    const move = ({ lngLat: { lat, lng } }: MapMouseEvent) => (items.moved.value = { eId, lat, lng })
    map.on('mousemove', move)
    // The button may come up outside the map.
    const release = () => {
      map.off('mousemove', move)
      fields.cursorStateCaptured = false
      style.cursor = ''
      const { lat, lng } = items.moved.value ?? {}
      // A click alone moves nothing, and opens the popup by itself.
      if (lat === undefined || lng === undefined) return
      store.commit('moveGeoSafetyItem', { itemId: eId, lat, lng })
      items.moved.value = undefined
      select(eId)
    }
    addEventListener('mouseup', release, { once: true })
  }
}
