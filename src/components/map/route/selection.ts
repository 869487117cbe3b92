import type { Feature } from 'geojson'
import { Marker, type ExpressionSpecification } from 'maplibre-gl'
import { computed, onScopeDispose, watch } from 'vue'
import type { Waypoint } from '@/model/types'
import { etMarkersOnMap } from '@/utils/map/etMarkersOnMap'
import { selectedPoints } from '@/utils/map/selectedPoints'
import { placeOf } from '@/utils/map/place'
import type { MapContext } from '../context'
import { followSmallSource } from './smallSource'
import { TRACK_POINT_FADE } from './trackPoints'

/** A disc in an edge, in pixels. From afar, where the track's points lie on each other, it can look otherwise. */
interface Disc {
  colour: string
  radius: number
  edge: string
  width: number
  farWidth: number
  farOpacity: number
}

const MEASURED: Disc = {
  colour: '#3fcf72',
  radius: 5,
  edge: '#14532d',
  width: 1.5,
  farWidth: 0,
  farOpacity: 0,
}
/** From afar they make one yellow band. */
const SELECTED_POINT: Disc = {
  colour: '#ffd400',
  radius: 6.2,
  edge: '#111',
  width: 1.3,
  farWidth: 0,
  farOpacity: 1,
}
const SELECTED_ENTRY: Disc = { ...SELECTED_POINT, radius: 6.8, width: 1.2, farWidth: 1.2 }
const ENTRY_DOT: Disc = { ...SELECTED_ENTRY, colour: '#111', radius: 3, width: 0, farWidth: 0 }

const discs = (disc: Disc, points: Waypoint[]): Feature[] =>
  points.length
    ? [
        {
          type: 'Feature',
          properties: disc,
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
  followSmallSource(context, 'routeSelectionSource', () => {
    const entries = others.value.filter(({ show }) => show)
    return [
      ...discs(MEASURED, measured.value),
      ...discs(
        SELECTED_POINT,
        others.value.filter(({ show }) => !show),
      ),
      ...discs(SELECTED_ENTRY, entries),
      ...discs(ENTRY_DOT, entries),
    ]
  })
  const byZoom = (far: string, near: ExpressionSpecification | number): ExpressionSpecification => [
    'interpolate',
    ['linear'],
    ['zoom'],
    TRACK_POINT_FADE[0],
    ['get', far],
    TRACK_POINT_FADE[1],
    near,
  ]
  context.onStyle(() =>
    // Not symbols, of which the map places some thousands at most: a whole route may be selected.
    context.addLayer({
      id: 'routeSelection',
      type: 'circle',
      source: 'routeSelectionSource',
      paint: {
        'circle-color': ['get', 'colour'],
        'circle-radius': ['get', 'radius'],
        'circle-opacity': byZoom('farOpacity', 1),
        'circle-stroke-color': ['get', 'edge'],
        'circle-stroke-width': byZoom('farWidth', ['get', 'width']),
        'circle-stroke-opacity': byZoom('farOpacity', 1),
        'circle-pitch-scale': 'viewport',
      },
    }),
  )
}
