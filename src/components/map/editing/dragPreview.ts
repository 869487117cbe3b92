import type { Feature } from 'geojson'
import type { GeoJSONSource, LngLat } from 'maplibre-gl'
import type { Waypoint } from '@/model/types'
import { placeOf } from '@/utils/map/place'
import { longitudeNear } from '@/utils/route/track/greatCircle'
import type { MapContext } from '../context'

export interface DragPreview {
  /** Shows a point here, joined to those that come before and after it. */
  show(place: LngLat, before?: Waypoint, after?: Waypoint): void
  /** Shows points that are to follow one of the route, each joined to the one before it. */
  showLegs(from: Waypoint, places: readonly LngLat[]): void
  hide(): void
}

const feature = (geometry: Feature['geometry'], properties: Feature['properties'] = {}): Feature => ({
  type: 'Feature',
  properties,
  geometry,
})
const NOTHING = feature({ type: 'LineString', coordinates: [] })

/** What a drag would do to the route. The route's own sources are left alone until the drop. */
export function dragPreview(context: MapContext): DragPreview {
  const { map } = context
  const layers = ['lineDraggingLayer', 'pointDraggingLayer']
  let isShown = false

  context.onStyle(() => {
    isShown = false
    context.addSource('lineDraggingSource', { type: 'geojson', data: NOTHING })
    context.addSource('pointDraggingSource', { type: 'geojson', data: NOTHING })
    context.addLayer({
      id: 'lineDraggingLayer',
      type: 'line',
      source: 'lineDraggingSource',
      layout: { visibility: 'none', 'line-join': 'round', 'line-cap': 'round' },
      paint: { 'line-color': '#ffd400', 'line-width': 4 },
    })
    context.addLayer({
      id: 'pointDraggingLayer',
      type: 'symbol',
      source: 'pointDraggingSource',
      layout: {
        visibility: 'none',
        'icon-image': ['get', 'icon'],
        'icon-allow-overlap': true,
        'icon-ignore-placement': true,
      },
    })
  })

  function setShown(now: boolean): void {
    if (isShown === now) return
    isShown = now
    for (const id of layers)
      if (map.getLayer(id)) map.setLayoutProperty(id, 'visibility', now ? 'visible' : 'none')
  }
  const setData = (id: string, data: Feature) => void map.getSource<GeoJSONSource>(id)?.setData(data)

  /** A point of the route, drawn on the same side of the date line as the place beside it. */
  const beside = ({ lng }: LngLat, waypoint: Waypoint | undefined): [number, number][] => {
    if (!waypoint) return []
    const [lon, lat] = placeOf(waypoint)
    return [[longitudeNear(lng, lon), lat]]
  }
  function draw(line: [number, number][], points: [number, number][]): void {
    setData('lineDraggingSource', feature({ type: 'LineString', coordinates: line }))
    setData(
      'pointDraggingSource',
      feature({ type: 'MultiPoint', coordinates: points }, { icon: 'trackpoint_circle' }),
    )
    setShown(true)
  }

  return {
    show(place, before, after) {
      const point = place.toArray()
      draw([...beside(place, before), point, ...beside(place, after)], [point])
    },
    showLegs(from, places) {
      const points = places.map((place) => place.toArray())
      draw([...beside(places[0]!, from), ...points], points)
    },
    hide: () => setShown(false),
  }
}
