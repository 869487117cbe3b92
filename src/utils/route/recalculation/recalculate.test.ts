/*
 * Runs whole recalculations on routes built in memory. A five-point track gives distances and
 * headings that can be worked out by hand, and larger generated routes are run twice. The second
 * run must keep the very same records and warning list, so those checks compare by identity, not
 * by content.
 */
import { expect, test } from 'vitest'
import { makeRoute } from '../../../../test/fixtures/makeRoute'
import { getEmptyRoute } from '@/model/emptyRoute'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { Format, Route, Waypoint } from '@/model/types'
import { recalculateDistances, type RecalculationContext } from './recalculate'

const context: RecalculationContext = {
  translate: (text, values) => text.replace(/\{\{(\w+)\}\}/g, (_, name: string) => String(values?.[name])),
  organizerSuite: true,
}

const A = [45.0, 7.0, true] as const
const track = [A, [45.01, 7.0, false], [45.02, 7.0, true], [45.02, 7.03, true], [45.0, 7.03, true]] as const

function square(format: Format = 'cross_country'): Route {
  const route = getEmptyRoute()
  route.current_style = format
  route.waypoints = track.map(([lat, lon, show], waypointid) => ({
    ...getEmptyWaypoint(),
    lat,
    lon,
    show,
    waypointid,
  }))
  return route
}

const shown = (route: Route): Waypoint[] => route.waypoints.filter(({ show }) => show)
const fixed = (values: (number | undefined)[]): string[] => values.map((value) => value!.toFixed(2))

test('distances and headings follow the track over hidden points', () => {
  const route = square()
  recalculateDistances(route, context)
  const entries = shown(route)
  // The hidden point prints nothing, but its two legs of 1.11 km both count, which makes 2.22. The
  // 0.03 degrees of longitude shrink with the latitude to 2.36 km.
  expect(fixed(entries.map((w) => w.t_distance))).toEqual(['0.00', '2.22', '4.58', '6.81'])
  expect(fixed(entries.map((w) => w.t_partialDistance))).toEqual(['0.00', '2.22', '2.36', '2.22'])
  expect(entries.map((w) => w.t_cap)).toEqual([0, 90, 180, -1])
  expect(entries.map((w) => w.t_ordinal)).toEqual([1, 2, 3, 4])
  expect(route.t_totalDistance.toFixed(2)).toBe('6.81')
  // No point has changed by now, yet the total must follow the setting: about 6.806 × 1.02 = 6.94.
  route.settings = { ...route.settings, distanceCalibration: 1.02 }
  recalculateDistances(route, context)
  expect(route.t_totalDistance.toFixed(2)).toBe('6.94')
})

test.each(['cross_country', 'cross_country_dakar', 'road_rally'] as const)(
  'one run settles a %s route',
  (format) => {
    const route = makeRoute({ points: 3000, waypoints: 80, format })
    recalculateDistances(route, context)
    // Changed records are swapped inside `route.waypoints` itself, so only a copy of the array
    // still holds the earlier ones.
    const settled = [...route.waypoints]
    const warnings = route.trackColorWarnings
    recalculateDistances(route, context)
    expect(route.waypoints.filter((waypoint, index) => waypoint !== settled[index])).toEqual([])
    expect(route.trackColorWarnings).toBe(warnings)
  },
)
