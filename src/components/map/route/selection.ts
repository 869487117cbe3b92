import type { Feature } from 'geojson'
import { Marker } from 'maplibre-gl'
import { computed, onScopeDispose, watch } from 'vue'
import type { Waypoint } from '@/model/types'
import { etMarkersOnMap } from '@/utils/map/etMarkersOnMap'
import { selectedPoints } from '@/utils/map/selectedPoints'
import { placeOf } from '@/utils/map/place'
import type { MapContext } from '../context'
import { followSmallSource } from './smallSource'
import { TRACK_POINT_FADE } from './trackPoints'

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

/** An element above the map: whoever steps from point to point has nothing of the map drawn again. */
function selectedPoint({ map, store }: MapContext): void {
  const { roadbook } = store.state
  const element = document.createElement('div')
  const marker = new Marker({ element, subpixelPositioning: true })
  watch(
    () => {
      void roadbook.revisions.waypoints
      return roadbook.roadbook.waypoints[roadbook.selectedWptId]
    },
    (waypoint) => {
      if (!waypoint) return void marker.remove()
      element.classList.toggle('selected-entry', waypoint.show)
      element.classList.toggle('selected-trackpoint', !waypoint.show)
      marker.setLngLat(placeOf(waypoint))
      if (!element.isConnected) marker.addTo(map)
    },
    { immediate: true },
  )
  onScopeDispose(() => marker.remove())
}

/** Points that stand out, drawn above the others: those that distance markers measure to, and the selected. */
export function selection(context: MapContext): void {
  selectedPoint(context)
  const { roadbook } = context.store.state
  const { revisions } = roadbook

  const measured = computed(() => {
    void revisions.route
    const { waypoints } = roadbook.roadbook
    const markers = etMarkersOnMap(waypoints, revisions.shown, (uuid) => revisions.indexOf(uuid))
    return markers.map(({ point }) => point).filter(({ show }) => !show)
  })
  /** Those that a range or a box adds to the selected point. */
  const others = computed(() => {
    void revisions.waypoints
    const { roadbook: route, selectedWptId } = roadbook
    return selectedPoints(roadbook).flatMap((index) =>
      index === selectedWptId ? [] : (route.waypoints[index] ?? []),
    )
  })
  followSmallSource(context, 'routeSelectionSource', () => [
    ...symbols('trackpoint_circle_ET', measured.value),
    ...symbols(
      'selected_trackpoint_circle',
      others.value.filter(({ show }) => !show),
    ),
    ...symbols(
      'selected_waypoint_circle',
      others.value.filter(({ show }) => show),
    ),
  ])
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
          TRACK_POINT_FADE[0],
          ['case', ['==', ['get', 'icon'], 'trackpoint_circle_ET'], 0, 1],
          TRACK_POINT_FADE[1],
          1,
        ],
      },
    }),
  )
}
