/*
 * Holds the reading that a recalculation stores in a marker against the one computed live, in both
 * unit systems, and checks how markers of the older two-slot form are looked up.
 */
import { expect, test } from 'vitest'
import { makeRoute } from '../../../test/fixtures/makeRoute'
import { recalculateDistances } from '@/utils/recalculation/recalculate'
import { computeEtDistanceForPosition } from './etDistances'
import { etMarkerLabel, findEtMarkerByTrackpoint, getEtMarker } from './etMarkers'

test.each(['metric', 'statute'] as const)(
  'a marker reads the same while its point is held as after it was let go (%s)',
  (units) => {
    const route = makeRoute({ points: 60, waypoints: 3, units })
    const point = route.waypoints[12]!
    const marker = { index: 1, type: 'cap', trackPointId: point.t_uuid } as const
    route.waypoints[0] = { ...route.waypoints[0]!, etDistanceMarkers: [marker] }
    // Writes the reading into the route itself, so the marker is taken from it only afterwards.
    recalculateDistances(route, { translate: (words) => words, organizerSuite: false })
    const { distance, heading } = route.waypoints[0].etDistanceMarkers![0]!
    const live = (lat: number) =>
      computeEtDistanceForPosition(route.waypoints, 0, point.t_uuid, lat, point.lon, units, 1, true)
    expect(live(point.lat)).toEqual({ distance, heading })
    // 0.01 degrees of latitude is about 1.1 km, far more than the rounding to 5 could hide.
    expect(live(point.lat + 0.01).distance).not.toBe(distance)
  },
)

test('markers of the older form are found by number and by track point', () => {
  // The first slot has no type and is skipped, yet the second keeps number 2, which comes from its
  // position.
  const waypoint = {
    etFirstDistanceCapIcon: {},
    etSecondDistanceCapIcon: { type: 'capC', trackPointUUID: 'p' },
  } as const
  const marker = { index: 2, type: 'capC', trackPointId: 'p' }
  expect([getEtMarker(waypoint, 2), findEtMarkerByTrackpoint(waypoint, 'p')]).toEqual([marker, marker])
  expect([getEtMarker(waypoint, 1), findEtMarkerByTrackpoint(waypoint, 'q')]).toEqual([undefined, undefined])
  expect([etMarkerLabel('capC'), etMarkerLabel('later')]).toEqual(['ET DISTANCE CAPc', 'later'])
})
