import { Marker, type MapMouseEvent } from 'maplibre-gl'
import type { MapContext } from '@/components/map/context'
import { nearestPlaceAt } from '@/components/map/ground'
import { findGeoSafetyItem } from '@/model/safety/items'
import { findSafetyIconById } from '@/model/safety/safetyIcons'
import type { GeoSafetyItem } from '@/model/safety/types'
import type { DrawnItems } from './items'
import type { SafetyTools } from './tools'
import './dragging.css'

/** The item as an element above the map: to move it costs nothing, while the map would be drawn anew. */
function elementOf(item: GeoSafetyItem): HTMLElement {
  const element = document.createElement('div')
  element.className = 'safety-dragged'
  if (item.type === 'label') element.textContent = item.text
  else if (item.type === 'icon') {
    const picture = document.createElement('img')
    picture.src = findSafetyIconById(item.iconId)?.src ?? ''
    picture.alt = ''
    picture.style.transform = `rotate(${Number(item.rotation) || 0}deg) scale(${Number(item.scale) || 1})`
    element.append(picture)
  }
  return element
}

/** Icons and labels go where they are dragged; areas and tapes stay. */
export function dragItems(context: MapContext, items: DrawnItems, { select }: SafetyTools): void {
  const { map, store, pointer, fields } = context
  const { view, roadbook } = store.state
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
    const item = eId && findGeoSafetyItem(roadbook.roadbook, eId)?.item
    if (!item) return false
    event.preventDefault()
    select(item.eId, false)
    follow(item)
    return true
  })

  function follow(item: GeoSafetyItem): void {
    const { eId } = item
    let dragged: Marker | undefined
    fields.cursorStateCaptured = true
    style.cursor = 'grabbing'
    const move = ({ point }: MapMouseEvent) => {
      const place = nearestPlaceAt(map, point)
      items.lifted.value = eId
      if (dragged) dragged.setLngLat(place)
      else dragged = new Marker({ element: elementOf(item) }).setLngLat(place).addTo(map)
    }
    map.on('mousemove', move)
    // The button may come up outside the map.
    const release = () => {
      map.off('mousemove', move)
      fields.cursorStateCaptured = false
      style.cursor = ''
      // A click alone moves nothing, and opens the popup by itself.
      if (!dragged) return
      const { lat, lng } = dragged.getLngLat()
      store.commit('moveGeoSafetyItem', { itemId: eId, lat, lng })
      items.lifted.value = undefined
      // Until the map shows the item at its new place.
      map.once('idle', () => dragged!.remove())
      select(eId)
    }
    addEventListener('mouseup', release, { once: true })
  }
}
