import { waypointLabel } from '@/utils/map/waypointLabels'
import { placeOf } from '@/utils/map/place'
import type { MapContext } from '../context'
import { followSmallSource } from './smallSource'

/** Numbers, or distances, above the entries of the roadbook. */
export function waypointNumbers(context: MapContext): void {
  const { roadbook, view } = context.store.state
  const { revisions } = roadbook

  followSmallSource(context, 'waypointNumberSource', () => {
    if (!view.mapWaypointNumber) return []
    void revisions.route
    const route = roadbook.roadbook
    return revisions.shown
      .map((index) => route.waypoints[index]!)
      .filter(({ showNumber }) => showNumber !== false)
      .map((waypoint) => ({
        type: 'Feature',
        properties: { text: waypointLabel(waypoint, route) },
        geometry: { type: 'Point', coordinates: placeOf(waypoint) },
      }))
  })
  context.onStyle(() =>
    context.addLayer({
      id: 'waypointNumber',
      type: 'symbol',
      source: 'waypointNumberSource',
      minzoom: 10,
      layout: {
        'text-field': ['get', 'text'],
        'text-font': ['Open Sans Bold'],
        'text-size': 14,
        'text-anchor': 'top',
        'text-offset': [0, -2],
      },
      paint: { 'text-color': '#ffffff', 'text-halo-color': '#000000', 'text-halo-width': 2 },
    }),
  )
}
