/*
 * Checks the arrival estimates, the speeds and neutralisations behind them, the anchors taken from
 * itinerary rows, and the pace derived from liaisons. Routes are short lists of legs, mostly
 * driven at 60 so that a kilometre takes a minute, which lets the expected clock times be worked
 * out by hand. The first estimate, 60 km due at 08:00, shows that the default start is 07:00.
 */
import { expect, test } from 'vitest'
import { withIcons, type IconSpec } from '../../../test/fixtures/withIcons'
import type { Waypoint } from '@/model/types'
import { dueTimeAnchors, firstCarEta, neutralisationAt, stageSpeedAt } from './estimates'
import { DEFAULT_STAGE_START_TIME } from './eventInfo'
import { createItineraryRow } from './itineraryRow'
import { effectivePaceFor } from './pace'

/** Waypoints named a, b, c … at the ends of these legs. */
const route = (...legs: [km: number, icons?: IconSpec[], fields?: Partial<Waypoint>][]) =>
  legs.map(([t_partialDistance, icons = [], fields], index) =>
    withIcons(icons, { t_uuid: String.fromCharCode(97 + index), t_partialDistance, ...fields }),
  )
const eta = (
  waypoints: Waypoint[],
  at: string,
  anchors?: Record<string, number>,
  start = DEFAULT_STAGE_START_TIME,
) => firstCarEta(waypoints, at, start, 60, anchors && new Map(Object.entries(anchors)))

test('a neutralisation costs the time it states, spread over its legs', () => {
  const opening: IconSpec = { gpx_tags: '<neutralization/>', options: { time: 45 * 60 } }
  const hour = route([0], [50, [opening]], [5], [5, [], { t_fn: true }], [0])
  expect(eta(route([0], [60]), 'b')).toBe('08:00')
  // Half of the zone's 10 km takes 22.5 of the 45 minutes, so c is due at 08:12:30, which reads
  // 08:13.
  expect(['b', 'c', 'd', 'e'].map((at) => eta(hour, at))).toEqual(['07:50', '08:13', '08:35', '08:35'])
  expect(['a', 'b', 'c'].map((at) => neutralisationAt(hour, at)?.minutes)).toEqual([undefined, 45, 45])
  // An opening that nothing ends makes no zone, so its 10 km run at the normal speed.
  expect(eta(route([0], [50, [opening]], [10]), 'c')).toBe('08:00')
  // Both ends stand at km 60, so there is no leg to spread the time over and the 45 minutes fall
  // due at the end.
  const standing = route([0], [60, [opening]], [0, [], { t_fn: true }])
  expect(eta(standing, 'c')).toBe('08:45')
})

test('the author sets the speed from a waypoint on', () => {
  const waypoints = route([0], [30, [], { t_stageSpeed: 90 }], [45])
  expect(['a', 'b', 'c'].map((at) => stageSpeedAt(waypoints, at, 60))).toEqual([60, 90, 90])
  // The leg into b still runs at the old speed: 30 km at 60 and 45 km at 90 take 30 minutes each.
  expect(eta(waypoints, 'c')).toBe('08:00')
  // An unknown waypoint gets the estimate of the route's last one.
  expect(eta(waypoints, 'elsewhere')).toBe('08:00')
  expect(eta(waypoints, 'c', undefined, 'soon')).toBeNull()
})

// Anchors are minutes past midnight. In the second case d's 30 lies before b's 1410 and so counts
// as 1470; c, halfway, gets 1440, which reads 00:00. In the last, b's own 07:30 is cut to the
// 07:10 of c.
test.each([
  ['its own', 'b', { b: 600 }, '10:00'],
  ['a share of the time between two, past midnight', 'c', { b: 23 * 60 + 30, d: 30 }, '00:00'],
  ['the last one and the way since', 'd', { b: 600 }, '11:00'],
  ['its own prediction, never later than the next', 'b', { c: 7 * 60 + 10 }, '07:10'],
])('with due times a waypoint reads %s', (_, at, anchors, time) => {
  expect(eta(route([0], [30], [30], [30]), at, anchors)).toBe(time)
})

test('a waypoint is due with its first vehicle, also across midnight', () => {
  const row = (waypointId: string, firstBikeDue: string | null, firstCarDue: string | null) =>
    createItineraryRow(waypointId, 'Control', 'control', waypointId, { firstBikeDue, firstCarDue })
  const rows = [
    row('a', '23:30', '00:00'),
    row('b', null, null),
    row('b', null, '09:00'),
    row('b', '08:00', null),
  ]
  // For a, 23:30 and 00:00 lie more than half a day apart, so the larger, 1410, is the earlier.
  // For b, the first row with a time wins, even though a later one says 08:00.
  expect([...dueTimeAnchors(rows)]).toEqual([
    ['a', 1410],
    ['b', 540],
  ])
})

test('only what the author allows for liaisons gives the pace', () => {
  const control = ['<timecontrol/>']
  const allowed = (minutes: number) => ({ t_sectionTimeAllowed: minutes })
  expect(effectivePaceFor(route([0, control], [18, control, allowed(20)]))).toEqual({
    speed: 54,
    source: 'derived',
  })
  // The same 18 km in 20 minutes, which gave 54 above, now lie inside a stage and are left out.
  const inStage = route([0, ['<dss/>'], {}], [18, control, allowed(20)], [5, ['<ass/>']])
  expect(effectivePaceFor(inStage)).toEqual({ speed: 60, source: 'assumed' })
})
