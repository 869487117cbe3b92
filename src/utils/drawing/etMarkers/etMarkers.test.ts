/*
 * Checks that distance markers get the right text and heading from a settled route, and that slots
 * of the older form are still found. The first two tests place markers on a built route, settle it
 * and then read the waypoints again; the last calls the lookups on a bare object.
 */
import { expect, test } from 'vitest'
import { makeRoute } from '../../../../test/fixtures/makeRoute'
import { routeNorth } from '../../../../test/fixtures/routeNorth'
import { settle } from '../../../../test/fixtures/settle'
import type { EtMarker, EtMarkerType } from '@/model/elements'
import { computeEtDistanceForPosition } from './etDistances'
import { etMarkerLabel, findEtMarkerByTrackpoint, getEtMarker } from './etMarkers'

test.each(['metric', 'statute'] as const)(
  'a marker reads the same while its point is held as after it was let go (%s)',
  (units) => {
    const route = makeRoute({ points: 60, waypoints: 3, units })
    const point = route.waypoints[12]!
    const marker = { index: 1, type: 'cap', trackPointId: point.t_uuid } as const
    route.waypoints[0] = { ...route.waypoints[0]!, etDistanceMarkers: [marker] }
    settle(route)
    // Read only after settling: measuring copies each marker and puts a new list on the waypoint,
    // so `marker` itself never receives a reading.
    const { distance, heading } = route.waypoints[0].etDistanceMarkers![0]!
    const unit = units === 'metric' ? 'kilometers' : 'miles'
    const live = (lat: number) =>
      computeEtDistanceForPosition(
        route.waypoints,
        0,
        point.t_uuid,
        { lat, lon: point.lon },
        { unit, isCap: true },
      )
    expect(live(point.lat)).toEqual({ distance, heading })
    expect(live(point.lat + 0.01).distance).not.toBe(distance)
  },
)

test('a marker looks on along the track, or at the next entry', () => {
  const marker = (trackPointId: string | undefined, type: EtMarkerType, index = 1): EtMarker => ({
    index,
    type,
    trackPointId,
  })
  const all = [marker('near', 'capA', 1), marker('far', 'cap', 2), marker('gone', 'cap', 3)]
  const route = routeNorth('cross_country', [
    [0, { etDistanceMarkers: all }],
    [0.1219, { show: false, t_uuid: 'near' }],
    [0.1234, { show: false, t_uuid: 'far' }],
    [1, { etFirstDistanceCapIcon: { type: 'cap' }, etSecondDistanceCapIcon: { type: 'cap' } }],
    [1.5],
    [2.1, { etDistanceMarkers: [marker('last', 'distance'), marker('last', 'cap', 2)] }],
    [2.2, { show: false, t_uuid: 'last' }],
  ])
  settle(route)
  const readings = route.waypoints.flatMap(({ etDistanceMarkers = [] }) =>
    etDistanceMarkers.map(({ distance, heading }) => `${distance} ${heading}`),
  )
  // 121.9 m leaves 1.9 over 120 and goes down; 123.4 m leaves 3.4 and goes up to 125. No point
  // bears the third id, so that marker keeps its unset fields.
  expect(readings.slice(0, 3)).toEqual(['120m 0', '125m 0', 'undefined undefined'])
  // Without a track point, number 1 spans one hop (1 to 1.5) and number 2 two hops (1 to 2.1). The
  // second finds no entry beyond and borrows the running heading, 0.
  expect(readings.slice(3, 5)).toEqual(['500m 0', '1100m 0'])
  // No entry follows 2.1, so the plain type cannot be told, while a cap still measures its 100 m.
  expect(readings.slice(5)).toEqual(['--- undefined', '100m undefined'])
})

test('markers of the older form are found by number and by track point', () => {
  const waypoint = {
    etFirstDistanceCapIcon: {},
    etSecondDistanceCapIcon: { type: 'capC', trackPointUUID: 'p' },
  } as const
  // The empty first slot is skipped, yet the second stays number 2, since the index comes from the
  // slot's position.
  const marker = { index: 2, type: 'capC', trackPointId: 'p' }
  expect([getEtMarker(waypoint, 2), findEtMarkerByTrackpoint(waypoint, 'p')]).toEqual([marker, marker])
  expect([getEtMarker(waypoint, 1), findEtMarkerByTrackpoint(waypoint, 'q')]).toEqual([undefined, undefined])
  expect([etMarkerLabel('capC'), etMarkerLabel('later')]).toEqual(['ET DISTANCE CAPc', 'later'])
})
