import './ruler.css'
import type { Feature } from 'geojson'
import { Marker, type GeoJSONSource, type LngLat } from 'maplibre-gl'
import { onScopeDispose, watch } from 'vue'
import { cmdOrCtrl } from '@/utils/keyTarget'
import { rulerFigures, type RulerFigures } from '@/utils/map/rulerFigures'
import type { MapContext } from '../context'
import { nearestPlaceAt } from '../ground'
import { holdPointer } from './holdPointer'

function partsOf({ total, leg, bearing }: RulerFigures): HTMLElement[] {
  const texts = [
    ['b', total],
    ['small', leg],
    ['span', bearing],
  ] as const
  return texts.map(([tag, text]) => {
    const part = document.createElement(tag)
    part.textContent = text
    return part
  })
}

function newLabel(): Marker {
  const element = document.createElement('div')
  element.className = 'ruler-label'
  return new Marker({ element, anchor: 'left' })
}

const LABEL_HEIGHT = 22
/** From a point to its label, in pixels. */
const GAP = 10

/** Measures along clicked points, and from the last of them to the pointer. */
export function ruler(context: MapContext): void {
  const { map, store, pointer, fields } = context
  const { roadbook, view } = store.state
  /** Frozen, it takes no clicks; finished, it follows the pointer no more. */
  let state: 'measuring' | 'frozen' | 'finished' = 'measuring'
  let points: LngLat[] = []
  let preview: LngLat | undefined
  const labels: Marker[] = []
  const isOn = () => fields.tool === 'ruler'

  const shape = (): Feature => ({
    type: 'Feature',
    properties: {},
    geometry: {
      type: 'LineString',
      coordinates: (preview ? [...points, preview] : points).map(({ lng, lat }) => [lng, lat]),
    },
  })

  /** Pixels by which the preview's label makes room for that of the last point. */
  const awayFromLast = () =>
    map.project(preview!).y < map.project(points.at(-1)!).y ? -LABEL_HEIGHT : LABEL_HEIGHT

  /** Beside its place, on the other side where the map ends. */
  function put(label: Marker, place: LngLat): void {
    const element = label.getElement()
    label.setLngLat(place)
    if (!element.isConnected) label.addTo(map)
    const { clientWidth, clientHeight } = map.getContainer()
    const { x, y } = map.project(place)
    const { offsetWidth: width } = element
    const toTop = LABEL_HEIGHT / 2 - y
    const toBottom = clientHeight - LABEL_HEIGHT / 2 - y
    const down = Math.max(toTop, Math.min(toBottom, place === preview ? awayFromLast() : 0))
    label.setOffset([x + GAP + width < clientWidth ? GAP : -GAP - width, down])
  }

  function draw(): void {
    const shown = preview ? [...points, preview] : points
    const figures = rulerFigures(shown, roadbook.roadbook.settings.units)
    for (const label of labels.splice(figures.length)) label.remove()
    figures.forEach((figure, index) => {
      const place = shown[index + 1]!
      const label = (labels[index] ??= newLabel())
      label.getElement().replaceChildren(...partsOf(figure))
      put(label, place)
    })
    void map.getSource<GeoJSONSource>('rulerSource')?.setData(shape())
  }

  function setState(now: typeof state): void {
    state = now
    map.getCanvas().style.cursor = now === 'measuring' ? 'crosshair' : ''
    if (now === 'finished') preview = undefined
  }
  const off = () => void (fields.tool = undefined)

  context.onStyle(() => {
    context.addSource('rulerSource', { type: 'geojson', data: shape() })
    context.addLayer({
      id: 'rulerLine',
      type: 'line',
      source: 'rulerSource',
      layout: { 'line-join': 'round', 'line-cap': 'round' },
      paint: { 'line-color': '#c2185b', 'line-width': 3 },
    })
    context.addLayer({
      id: 'rulerPoints',
      type: 'circle',
      source: 'rulerSource',
      paint: {
        'circle-radius': 4,
        'circle-color': '#ffffff',
        'circle-stroke-color': '#c2185b',
        'circle-stroke-width': 2,
      },
    })
  })

  holdPointer(context, 'ruler', {
    start() {
      setState('measuring')
      if (view.showOverlayManager) store.commit('hideOverlayManager')
    },
    end() {
      points = []
      preview = undefined
      draw()
    },
    key({ key }) {
      if (key === 'Escape') off()
      else if (key === 'Enter' && state === 'measuring') setState('frozen')
      else return false
      return true
    },
  })

  pointer.on('click', 'tools', ({ lngLat, originalEvent, hit }) => {
    if (!isOn()) return false
    if (state === 'measuring') {
      preview = undefined
      if (cmdOrCtrl(originalEvent)) points.pop()
      // The second click of two is no place of its own.
      else if (originalEvent.detail < 2) points.push(lngLat)
      draw()
    }
    // A point of the route is selected all the same.
    return hit?.kind !== 'point'
  })
  pointer.on('contextmenu', 'tools', ({ lngLat }) => {
    if (!isOn()) return false
    if (state === 'finished') points.pop()
    else {
      points.push(lngLat)
      setState('finished')
    }
    if (points.length) draw()
    else off()
    return true
  })
  // Measuring along the track neither moves its points nor adds any.
  for (const name of ['mousedown', 'dblclick'] as const) pointer.on(name, 'tools', isOn)

  map.on('mousemove', ({ point }) => {
    if (!isOn() || state === 'finished' || !points.length) return
    preview = nearestPlaceAt(map, point)
    draw()
  })
  watch(
    () => view.showOverlayManager,
    (isOpen) => isOpen && isOn() && off(),
  )
  watch(() => roadbook.revisions.settings, draw)
  map.on('moveend', () => isOn() && draw())
  onScopeDispose(() => labels.forEach((label) => label.remove()))
}
