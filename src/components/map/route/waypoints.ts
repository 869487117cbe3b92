import { placeOf } from '@/utils/map/place'
import type { MapContext } from '../context'
import { followSmallSource } from './smallSource'

/** The entries of the roadbook. */
export function waypoints(context: MapContext): void {
  const { roadbook } = context.store.state
  const { revisions } = roadbook

  followSmallSource(context, 'routeWaypointSource', () => {
    void revisions.geometry
    return revisions.shown.map((index) => ({
      type: 'Feature',
      properties: {},
      geometry: { type: 'Point', coordinates: placeOf(roadbook.roadbook.waypoints[index]!) },
    }))
  })
  context.onStyle(() =>
    context.addLayer({
      id: 'routeWaypoint',
      type: 'symbol',
      source: 'routeWaypointSource',
      layout: {
        'icon-image': 'waypoint_circle',
        'icon-allow-overlap': true,
        'icon-ignore-placement': true,
        // From afar, discs of full size would hide the track.
        'icon-size': ['interpolate', ['linear'], ['zoom'], 7, 0.35, 11.5, 1],
      },
    }),
  )
}
