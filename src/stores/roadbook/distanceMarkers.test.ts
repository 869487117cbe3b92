/*
 * Checks that a distance marker keeps telling the way from the row it stands on to its track point
 * while the route around it changes. Each case makes one edit and compares the readings, then
 * undoes it and expects the serialized route as before, then redoes it and expects the edited
 * readings again.
 */
import { expect, test } from 'vitest'
import type { Waypoint } from '@/model/types'
import { serialize } from '@/serializers/json/serialize'
import { routeNorth } from '../../../test/fixtures/routeNorth'
import { createProgramStore } from '../createProgramStore'

/** Entries at 0 and 1 km; the first one's marker measures to the track point at 400 m. */
function withMarker() {
  const store = createProgramStore()
  const { roadbook: state } = store.state
  const point = { show: false }
  const roadbook = routeNorth('cross_country', [[0], [0.2, point], [0.4, point], [0.6, point], [1]])
  store.commit('setState', { roadbook })
  store.commit('setETDistanceCapIcons', {
    trackPointId: state.roadbook.waypoints[2]!.t_uuid,
    type: 'distance',
  })
  // One text per marker, made of distance, heading and the number of elements in the row's notes,
  // as in "400m 0° 1".
  const readings = () =>
    state.roadbook.waypoints.flatMap(({ etDistanceMarkers = [], notes }) =>
      etDistanceMarkers.map(({ distance, heading }) => `${distance} ${heading}° ${notes.elements.length}`),
    )
  return { store, state, readings, at: (index: number): Waypoint => state.roadbook.waypoints[index]! }
}

type Route = ReturnType<typeof withMarker>

// The copies show the rule: one placed at 200 m lies before the point at 400 m and reads 200 m,
// while one at 600 m has the point behind it and gets no marker. Deleting the point leaves no
// reading.
test.each<[string, (route: Route) => void, string[]]>([
  [
    'with another entry on it',
    ({ store, at }) => store.commit('updateWaypoint', { ...at(1), show: true }),
    ['400m 0° 1'],
  ],
  [
    'also from a copy that stands before the point',
    ({ store, at }) =>
      store.commit('insertWaypointsAt', { index: 2, waypoints: [{ ...at(0), lat: at(1).lat }] }),
    ['400m 0° 1', '200m 0° 1'],
  ],
  [
    'but not from a copy behind the point',
    ({ store, at }) =>
      store.commit('insertWaypointsAt', { index: 4, waypoints: [{ ...at(0), lat: at(3).lat }] }),
    ['400m 0° 1'],
  ],
  ['and goes with its point', ({ store }) => store.commit('deleteWaypoint', { index: 2, selection: -1 }), []],
])('a distance marker tells the way from its own row, %s', (_, edit, expected) => {
  const route = withMarker()
  const { store, state, readings } = route
  const before = serialize(state.roadbook)
  expect(readings()).toEqual(['400m 0° 1'])
  edit(route)
  expect(readings()).toEqual(expected)
  store.commit('undoEdit')
  expect(serialize(state.roadbook)).toBe(before)
  store.commit('redoEdit')
  expect(readings()).toEqual(expected)
})
