import type { Feature } from 'geojson'
import type { Waypoint } from '@/model/types'
import { etMarkersOnMap } from '@/utils/map/etMarkersOnMap'
import { selectedPoints } from '@/utils/map/selectedPoints'
import { placeOf } from '@/utils/map/place'
import type { MapContext } from '../context'
import { TRACK_POINT_ZOOM } from '../pointer'
import { followSmallSource } from './smallSource'

const symbols = (icon: string, points: Waypoint[]): Feature[] =>
  points.length
    ? [
        {
          type: 'Feature',
          properties: { icon },
          geometry: { type: 'MultiPoint', coordinates: points.map(placeOf) },
        },
      ]
    : []

/** Points that stand out, drawn above the others: those that distance markers measure to, and the selected. */
export function selection(context: MapContext): void {
  const { roadbook } = context.store.state
  const { revisions } = roadbook

  followSmallSource(context, 'routeSelectionSource', () => {
    void revisions.route
    const { waypoints } = roadbook.roadbook
    const measured = etMarkersOnMap(waypoints, revisions.shown, (uuid) => revisions.indexOf(uuid))
    const selected = selectedPoints(roadbook).flatMap((index) => waypoints[index] ?? [])
    return [
      ...symbols(
        'trackpoint_circle_ET',
        measured.map(({ point }) => point).filter(({ show }) => !show),
      ),
      ...symbols(
        'selected_trackpoint_circle',
        selected.filter(({ show }) => !show),
      ),
      ...symbols(
        'selected_waypoint_circle',
        selected.filter(({ show }) => show),
      ),
    ]
  })
  context.onStyle(() =>
    context.addLayer({
      id: 'routeSelection',
      type: 'symbol',
      source: 'routeSelectionSource',
      layout: {
        'icon-image': ['get', 'icon'],
        'icon-allow-overlap': true,
        'icon-ignore-placement': true,
      },
      paint: {
        'icon-opacity': [
          'interpolate',
          ['linear'],
          ['zoom'],
          TRACK_POINT_ZOOM,
          ['case', ['==', ['get', 'icon'], 'trackpoint_circle_ET'], 0, 1],
          13.5,
          1,
        ],
      },
    }),
  )
}
