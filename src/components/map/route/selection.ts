import type { Feature } from 'geojson'
import { watch } from 'vue'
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

/**
 * Marks the selected entries by a state of what is drawn anyway: nothing has to be sent for the step from one
 * to the next.
 */
function selectedEntries(context: MapContext): void {
  const { map, store } = context
  const { roadbook } = store.state
  const source = 'routeWaypointSource'
  let marked = new Set<number>()

  const mark = (id: number, selected: boolean) =>
    map.getSource(source) && map.setFeatureState({ source, id }, { selected })
  watch(
    () => {
      const selected = new Set(selectedPoints(roadbook))
      return new Set(roadbook.revisions.shown.flatMap((index, id) => (selected.has(index) ? id : [])))
    },
    (now) => {
      for (const id of marked) if (!now.has(id)) mark(id, false)
      for (const id of now) if (!marked.has(id)) mark(id, true)
      marked = now
    },
    { immediate: true },
  )
  context.onStyle(() => {
    context.addLayer({
      id: 'routeWaypointSelected',
      type: 'circle',
      source,
      // A ring of colour between the rim and the middle of the entry's symbol.
      paint: {
        'circle-radius': 3,
        'circle-opacity': 0,
        'circle-stroke-width': 3.8,
        'circle-stroke-color': '#ffd400',
        'circle-stroke-opacity': ['case', ['boolean', ['feature-state', 'selected'], false], 1, 0],
      },
    })
    for (const id of marked) mark(id, true)
  })
}

/** Points that stand out, drawn above the others: those that distance markers measure to, and the selected. */
export function selection(context: MapContext): void {
  selectedEntries(context)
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
