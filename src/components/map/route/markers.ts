import { Marker, type MarkerOptions } from 'maplibre-gl'
import { onScopeDispose, watch } from 'vue'
import { inView } from '../camera/inView'
import type { MapContext } from '../context'
import './markers.css'

/** An element that stands on the map above its layers. */
export interface MarkerWish {
  /** Lasts while the element looks the same. */
  key: string
  place: [lon: number, lat: number]
  options: Omit<MarkerOptions, 'element'>
  /** Made when the marker comes into view. */
  element(): HTMLElement
}

/** Above it, markers show. */
const MARKER_ZOOM = 13

/**
 * Keeps elements on the map in step with the wishes. Only those in view exist: hundreds cost a panned
 * frame more than everything else on the map.
 */
export function followMarkers({ map, store }: MapContext, wishes: () => MarkerWish[]): void {
  const shown = new Map<string, Marker>()
  let wanted: MarkerWish[] = []

  function update(): void {
    const isSeen = inView(map)
    const seen = map.getZoom() > MARKER_ZOOM ? wanted.filter(({ place }) => isSeen(place)) : []
    const gone = new Set(shown.keys())
    for (const { key, place, options, element } of seen) {
      gone.delete(key)
      const marker = shown.get(key)
      if (!marker) shown.set(key, new Marker({ ...options, element: element() }).setLngLat(place).addTo(map))
      else if (marker.getLngLat().lng !== place[0] || marker.getLngLat().lat !== place[1])
        marker.setLngLat(place)
    }
    for (const key of gone) {
      shown.get(key)!.remove()
      shown.delete(key)
    }
  }

  const { view } = store.state
  watch(
    () => (view.mapShowControlIcons ? wishes() : []),
    (now) => {
      wanted = now
      update()
    },
    { immediate: true },
  )
  map.on('moveend', update)
  map.on('resize', update)
  onScopeDispose(() => shown.forEach((marker) => marker.remove()))
}
