import type { Feature } from 'geojson'
import type { GeoJSONSource, LngLat, Point } from 'maplibre-gl'
import { onScopeDispose } from 'vue'
import { emitter } from '@/emitter'
import type { MapContext } from '../context'
import { followDrag } from '../followDrag'
import { nearestPlaceAt } from '../ground'
import { holdPointer } from './holdPointer'

const COLOUR = '#1d5fcb'
const SOURCE = 'bboxOverlaySource'

const polygon = (ring: LngLat[]): Feature => ({
  type: 'Feature',
  properties: {},
  geometry: { type: 'Polygon', coordinates: [[...ring, ring[0]!].map(({ lng, lat }) => [lng, lat])] },
})

/** Selects all points in a box that is drawn over the map; every box ends the mode. */
export function boxSelection(context: MapContext): void {
  const { map, store, pointer, fields, track } = context
  const isOn = () => fields.tool === 'box'
  let giveUp: (() => void) | undefined

  /** On a turned or tilted map the box covers no upright rectangle of the ground. */
  function cornersOf(from: Point, to: Point): LngLat[] {
    const [left, right] = [Math.min(from.x, to.x), Math.max(from.x, to.x)]
    const [top, bottom] = [Math.min(from.y, to.y), Math.max(from.y, to.y)]
    const corners = [
      { x: left, y: top },
      { x: right, y: top },
      { x: right, y: bottom },
      { x: left, y: bottom },
    ]
    return corners.map((corner) => nearestPlaceAt(map, corner))
  }

  function drawBox(corners: LngLat[]): void {
    const data = polygon(corners)
    const source = map.getSource<GeoJSONSource>(SOURCE)
    if (source) return void source.setData(data)
    context.addSource(SOURCE, { type: 'geojson', data })
    context.addLayer({
      id: 'bboxOverlayFill',
      type: 'fill',
      source: SOURCE,
      paint: { 'fill-color': COLOUR, 'fill-opacity': 0.1 },
    })
    context.addLayer({
      id: 'bboxOverlayLayer',
      type: 'line',
      source: SOURCE,
      paint: { 'line-color': COLOUR, 'line-width': 2, 'line-dasharray': [2, 2] },
    })
  }

  function removeBox(): void {
    for (const id of ['bboxOverlayFill', 'bboxOverlayLayer']) if (map.getLayer(id)) map.removeLayer(id)
    if (map.getSource(SOURCE)) map.removeSource(SOURCE)
  }

  function leave(): void {
    fields.tool = undefined
    store.commit('clearBoundingBoxSelection')
  }

  holdPointer(context, 'box', {
    end() {
      giveUp?.()
      removeBox()
    },
    key({ key }) {
      if (key !== 'Escape') return false
      leave()
      return true
    },
  })

  pointer.on('mousedown', 'tools', (press) => {
    if (!isOn()) return false
    if (press.originalEvent.button !== 0) return true
    store.commit('clearBoundingBoxSelection')
    let corners: LngLat[] = []
    const select = () => {
      giveUp = undefined
      store.commit('setBoundingBoxSelection', track.pointsInside(corners))
      fields.tool = undefined
    }
    giveUp = followDrag(context, press, {
      move(_, pixel) {
        corners = cornersOf(press.point, pixel)
        drawBox(corners)
      },
      drop: select,
      // The renderer reports the click only now, and it must not make a point.
      click: () => void setTimeout(select),
      takeBack: leave,
    })
    return true
  })
  for (const name of ['click', 'dblclick', 'contextmenu'] as const) pointer.on(name, 'tools', isOn)

  onScopeDispose(emitter.on('toggle-bbox-mode', () => void (fields.tool = isOn() ? undefined : 'box')))
}
