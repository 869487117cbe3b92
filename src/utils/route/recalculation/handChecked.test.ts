/*
 * Settles one small route in metric and in statute units and compares the results with fixed
 * figures. The cross-country formats share one set of expectations; the road rally has its own,
 * since its section headers restart distances and numbers. Points are given in kilometres, and
 * results are turned back into kilometres before they are compared, so the same figures serve both
 * units.
 */
import { describe, expect, it } from 'vitest'
import { routeNorth } from '../../../../test/fixtures/routeNorth'
import { settle } from '../../../../test/fixtures/settle'
import type { IconElement } from '@/model/elements'
import type { IconOptions } from '@/model/icons/iconRecord'
import { getEmptySectionHeader } from '@/model/sections'
import type { Format, SectionHeader, Units, Waypoint } from '@/model/types'

const notes = (gpx_tags: string, icon: Partial<IconElement> = {}): Partial<Waypoint> => ({
  notes: { elements: [{ type: 'Icon', eId: gpx_tags, gpx_tags, ...icon }] },
})
const control = (options: IconOptions = {}) => notes('<timecontrol/>', { smartTag: 'tc', options })
const header = (fields: Partial<SectionHeader>) => ({
  sectionHeader: { ...getEmptySectionHeader(false), ...fields },
})

/**
 * A liaison of 10 km, a stage of 20 km with a speed zone, a neutralisation and a reset, 3 km to a regroup, and
 * 7 km home; with hidden points on the way, one of them behind the last waypoint.
 */
const day = (middle: IconOptions, headers: { start: object; stage: object }) =>
  [
    [0, { ...control(), ...headers.start }],
    [3, { show: false }],
    [10, { ...notes('<dss/>'), ...headers.stage }],
    [14, notes('<dz/>')],
    [15, notes('<fz/>')],
    [18, notes('<neutralization/>', { options: { time: 600 } })],
    [19, { show: false }],
    [20, notes('<fn/>')],
    [26, notes('<reset/>')],
    [30, notes('<ass/>')],
    [33, control(middle)],
    [40, control()],
    [41, { show: false }],
  ] satisfies Parameters<typeof routeNorth>[1]

function workedOut(format: Format, units: Units, entries: ReturnType<typeof day>) {
  const route = routeNorth(format, entries)
  route.settings.units = units
  const { fuelRange } = settle(route)
  // Filtered after settling, because a recalculation puts changed waypoints into the route as new
  // objects.
  const shown = route.waypoints.filter(({ show }) => show)
  // Rounds to the metre, which hides the noise of the conversion: 6.213712 miles come back as 10.
  const km = (value: unknown) => Math.round(Number(value) * (units === 'metric' ? 1 : 1.609344) * 1000) / 1000
  return {
    route,
    fuelRange: km(fuelRange),
    shown: (field: keyof Waypoint) => shown.map((waypoint) => waypoint[field]),
    km: (field: keyof Waypoint) => shown.map((waypoint) => km(waypoint[field])),
    kmOf: km,
  }
}

describe.each<Units>(['metric', 'statute'])('a day in a %s roadbook', (units) => {
  it.each<Format>(['cross_country', 'cross_country_dakar'])('%s', (format) => {
    const { route, fuelRange, shown, km, kmOf } = workedOut(format, units, day({}, { start: {}, stage: {} }))
    // The reset row still shows 26; the count restarts behind it, so kilometre 30 reads 4 and
    // kilometre 40 reads 14.
    expect(km('t_distance')).toEqual([0, 10, 14, 15, 18, 20, 26, 4, 7, 14])
    expect(km('t_partialDistance')).toEqual([0, 10, 4, 1, 3, 2, 6, 4, 3, 7])
    expect(shown('t_ordinal')).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9, 10])
    // The total ends at the last shown waypoint; the hidden point at 41 adds nothing.
    expect([kmOf(route.t_totalDistance), fuelRange]).toEqual([40, 40])
    expect(kmOf(route.waypoints.at(-1)!.t_deltaDistance)).toBe(1)
    // The neutralisation cuts the stage in two parts.
    expect(shown('t_controlId').filter(Boolean)).toEqual(['TC0', 'DSS1A', 'NZ', 'FN', 'ASS1B', 'TC1', 'TC2'])
    const colours = route.waypoints.map(({ t_baseColor, t_orangeActive, t_yellowActive }) =>
      [t_baseColor === 'red' && 's', t_orangeActive && 'z', t_yellowActive && 'n'].filter(Boolean).join(''),
    )
    // A mark runs from its opening point up to, but not including, the closing one: red from 10 to
    // 26 with the finish at 30, the speed zone at 14 alone. Hidden points are marked too.
    expect(colours).toEqual(['', '', 's', 'sz', 's', 'sn', 'sn', 's', 's', '', '', '', ''])
  })

  it('road_rally', () => {
    const headers = {
      start: header({ time: '20', tcEnd: 'Quay' }),
      stage: header({ sSName: 'Forest', time: '15' }),
    }
    const regroup: IconOptions = { zones: [{ type: 'regroup', direction: 'out' }] }
    const { route, shown, km, kmOf } = workedOut('road_rally', units, day(regroup, headers))
    // Each header restarts the distance on its own row, unlike the reset, which acts from the next
    // row. The partial is 0 there as well, while t_deltaDistance keeps the 10 and 3 km driven.
    expect(km('t_distance')).toEqual([0, 0, 4, 5, 8, 10, 16, 4, 0, 7])
    expect(km('t_partialDistance')).toEqual([0, 0, 4, 1, 3, 2, 6, 4, 0, 7])
    expect(km('t_deltaDistance')).toEqual([0, 10, 4, 1, 3, 2, 6, 4, 3, 7])
    expect(shown('t_ordinal')).toEqual([1, 1, 2, 3, 4, 5, 6, 7, 1, 2])
    // Counts down to the finish at 30, from 20 at the stage's start.
    expect(km('t_ssDistanceCountdown').slice(1, 8)).toEqual([20, 16, 15, 12, 10, 4, 0])
    // Runs to the next section, or to the last waypoint: 33 - 10 = 23 at the stage's start, 40 -
    // 33 = 7 at the regroup.
    expect(km('t_ssDistanceToNextSSCountdown')).toEqual([10, 23, 19, 18, 15, 13, 7, 3, 7, 0])
    expect(kmOf(route.t_totalDistance)).toBe(40)
    // Here the neutralisation leaves the stage whole, and the regroup's exit takes TC0A, so the
    // last control is TC1.
    expect(shown('t_controlId').filter(Boolean)).toEqual(['TC0', 'DSS1', 'NZ', 'FN', 'ASS1', 'TC0A', 'TC1'])

    const sections = route.waypoints.flatMap(({ sectionHeader }) => sectionHeader ?? [])
    // Only two headers were given; the third arises at the regroup during settling.
    expect(sections.map(({ t_kind, section }) => [t_kind, section])).toEqual([
      ['transit', '1'],
      ['special', '1'],
      ['regroup', '2'],
    ])
    expect(sections.map(({ t_distance }) => kmOf(t_distance))).toEqual([10, 23, 7])
    // 10 km in 20 minutes make 30 km/h and 23 km in 15 minutes make 92; the regroup's header has
    // no time and gives 0.
    expect(sections.map(({ t_average }) => kmOf(t_average))).toEqual([30, 92, 0])
    // A zone's exit cannot close the section before it, so the stage's section ends at ASS1 and
    // the next one starts from 0A.
    expect(sections.map(({ t_tcStartId, t_tcEndId }) => `${t_tcStartId}-${t_tcEndId}`)).toEqual([
      '0-0',
      '0-ASS1',
      '0A-1',
    ])
  })
})
