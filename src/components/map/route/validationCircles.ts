import type { Feature } from 'geojson'
import type { FillLayerSpecification, LineLayerSpecification } from 'maplibre-gl'
import { validationCircles as circlesOf } from '@/utils/map/validationCircles'
import type { MapContext } from '../context'
import { followSmallSource } from './smallSource'

/** The circles in which controls open and validate. */
export function validationCircles(context: MapContext): void {
  const { roadbook } = context.store.state
  const { revisions } = roadbook

  const rings = (which: 'outer' | 'inner') => (): Feature[] => {
    void revisions.route
    return revisions.shown.flatMap((index) => {
      const ring = circlesOf(roadbook.roadbook.waypoints[index]!)[which]
      return ring ? [{ type: 'Feature', properties: { color: ring.color }, geometry: ring.circle }] : []
    })
  }
  followSmallSource(context, 'wpmOuterSource', rings('outer'))
  followSmallSource(context, 'wpmInnerSource', rings('inner'))

  const shade = (opacity: number): FillLayerSpecification['paint'] => ({
    'fill-color': '#000000',
    'fill-opacity': ['interpolate', ['linear'], ['zoom'], 15, opacity, 20, 0],
  })
  const outline: LineLayerSpecification['paint'] = { 'line-color': ['get', 'color'], 'line-width': 3 }
  context.onStyle(() => {
    context.addLayer({
      id: 'wpmOuterLayer',
      type: 'fill',
      source: 'wpmOuterSource',
      minzoom: 9,
      paint: shade(0.2),
    })
    context.addLayer({ id: 'wpmOuterLineLayer', type: 'line', source: 'wpmOuterSource', paint: outline })
    context.addLayer({ id: 'wpmInnerLineLayer', type: 'line', source: 'wpmInnerSource', paint: outline })
    context.addLayer({
      id: 'wpmInnerLayer',
      type: 'fill',
      source: 'wpmInnerSource',
      minzoom: 9,
      paint: shade(0.4),
    })
  })
}
