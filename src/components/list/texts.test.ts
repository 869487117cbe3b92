/*
 * Compares the distance, elevation, time and control texts of a row with literal strings, and
 * checks the placing of a control's two texts by their measured widths. The helpers lay a few
 * fields over an empty waypoint or an empty route's settings, so a case states just what matters
 * to it. The last test settles a whole stage and checks that the printed figures agree with one
 * another from row to row.
 */
import { expect, test } from 'vitest'
import { routeNorth } from '../../../test/fixtures/routeNorth'
import { settle } from '../../../test/fixtures/settle'
import { getEmptyRoute } from '@/model/emptyRoute'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import { getEmptySectionHeader } from '@/model/sections'
import type { HundredthsStyle, RouteSettings, Units, Waypoint } from '@/model/types'
import { widthOf } from '@/utils/drawing/measure/textMeasure'
import { controlDetails, neutralisationTime, placeDetails } from './controlTexts'
import { alternateText, partialText, sectionLengthText, totalTexts } from '@/utils/route/distanceTexts'
import { distanceColumns, elevationText, stageCountdown } from './roadRallyTexts'

const waypoint = (fields: Partial<Waypoint>): Waypoint => ({ ...getEmptyWaypoint(), ...fields })
const settings = (hundredthsStyle: HundredthsStyle, units: Units = 'metric'): RouteSettings => ({
  ...getEmptyRoute().settings,
  hundredthsStyle,
  units,
})

// Rounding comes before the split and before the restart at 1000: 12.3456 becomes 12.35 and reads
// 12,3 and 5, while 999.996 becomes 1000.00 and reads 0,0 and 0.
test.each([
  [undefined, 'on', '---', ''],
  [12.3456, 'on', '12,3', '5'],
  [12.3456, 'off', '12,3', ''],
  [1234.56, 'outline', '234,5', '6'],
  [999.996, 'on', '0,0', '0'],
  [999.96, 'off', '0,0', ''],
] as const)('a total of %s in style "%s" reads %s|%s', (total, style, main, hundredths) => {
  expect(totalTexts(total, style)).toEqual({ main, hundredths })
})

// The partial is the difference of two rounded totals: 13.6489 - 2.7942 = 10.8547, and 13.65 -
// 10.85 gives 2,80 where 2.7942 alone would round to 2,79. Partials restart at 1000 as well, so
// 1000.5 reads 0,50.
test.each([
  [13.6489, 2.7942, '2,80'],
  [1500, 1000.5, '0,50'],
  [200, 123.456, '123,5'],
  [undefined, undefined, '---'],
])('at %s km a partial distance of %s km reads %s', (t_distance, t_partialDistance, text) => {
  expect(partialText(waypoint({ t_distance, t_partialDistance }))).toBe(text)
})

// Metric settings give miles, 10 / 1.609344 = 6.2137, and statute ones give kilometres. These
// texts have a decimal point where the main ones have a comma.
test.each([
  ['on', 'metric', '6.21 mi'],
  ['off', 'metric', '6.2 mi'],
  ['thousandths', 'statute', '16.093 km'],
] as const)('10 in the other unit, style "%s", %s: %s', (style, units, text) => {
  expect(alternateText(10, settings(style, units))).toBe(text)
})

test('road-rally distances restart at 1000, and their partials are differences of what is printed', () => {
  const row = waypoint({ t_distance: 1005.004, t_partialDistance: 1.996, t_ssDistanceToNextSSCountdown: 7.5 })
  const texts = (style: HundredthsStyle) => distanceColumns(row, settings(style)).map(({ text }) => text)
  // The total before was 1005.004 - 1.996 = 1003.008, printed as 3,01, so the partial is 5,00 -
  // 3,01 = 1,99 although 1.996 rounds to 2,00. In thousandths nothing is lost and it stays 1,996.
  expect(texts('on')).toEqual(['5,00', '1,99', '7,50'])
  expect(texts('thousandths')).toEqual(['5,004', '1,996', '7,500'])
  expect(distanceColumns(waypoint({}), settings('on')).map(({ text }) => text)).toEqual([
    '---',
    '---',
    '0,00',
  ])
})

test('a stage counts down only within it', () => {
  const row = waypoint({ t_ss: true, t_ssDistanceCountdown: 1234.5 })
  // Unlike the totals, the countdown does not restart at 1000.
  expect(stageCountdown(row, settings('on'))).toBe('1234,50')
  expect(stageCountdown({ ...row, t_ss: false }, settings('on'))).toBe('')
})

test('sea level is an elevation, an unknown one is none', () => {
  // Zero is falsy, so a plain truth test on the elevation would lose this text.
  expect(elevationText(waypoint({ ele: 0 }), settings('on'))).toBe('ALT: 0 m')
  expect(elevationText(waypoint({ ele: 100 }), settings('on', 'statute'))).toBe('ALT: 328 ft')
  expect(elevationText(waypoint({ ele: null }), settings('on'))).toBe('')
})

// Times are in seconds, and minutes do not roll over into hours: 5400 reads 90:00. The details
// give the time just where no radius is set, with unpadded minutes; the neutralisation pads them
// to two digits.
test.each([
  [{ open: 1000, clear: 90, time: 45 }, '1000-90', '00:45'],
  [{ clear: 90 }, '90', ''],
  [{ time: 90 }, '1:30', '01:30'],
  [{ time: 5400 }, '90:00', '90:00'],
  [undefined, '', ''],
])('a control with %o says "%s", as a neutralisation "%s"', (options, details, time) => {
  expect(controlDetails(options)).toBe(details)
  expect(neutralisationTime(options)).toBe(time)
})

test.each([
  ['10:00', '1000-200', false],
  ['120:00', '3000-3000', false],
  ['90:00', '3000-3000', true],
])('the time %s and the radii %s stand apart', (time, control, isChanged) => {
  const { size, timePlace } = placeDetails(time, control, isChanged)
  const timeEnd = timePlace.x + widthOf(time) * timePlace['font-size']
  // The time may stand a full text size above the line at 83, or beside the control if more than 5
  // units stay free before the control's text, which ends at 130.
  const isAbove = timePlace.y <= 83 - size
  expect(isAbove || timeEnd + 5 < 130 - widthOf(control) * size).toBe(true)
  // Without a lower limit, text shrunk until it is unreadable would pass the check above.
  expect(size).toBeGreaterThan(12)
})

test('in every row of a stage, what is left makes up its length with the total, and counts down by the legs', () => {
  const header = (transit: boolean) => ({ sectionHeader: getEmptySectionHeader(transit) })
  const sign = (gpx_tags: string): Partial<Waypoint> => ({
    notes: { elements: [{ type: 'Icon', eId: gpx_tags, gpx_tags }] },
  })
  // Steps of 1.2347 do not fall on hundredths, so figures rounded one by one would drift apart in
  // some rows. The thirtieth stands at 4.0049 + 37.041 = 41.0459, still before the end sign at
  // 44.1234.
  const route = routeNorth('road_rally', [
    [0, header(true)],
    [4.0049, { ...header(false), ...sign('<dss/>') }],
    ...Array.from({ length: 30 }, (_, i) => [4.0049 + 1.2347 * (i + 1)] as [number]),
    [44.1234, sign('<ass/>')],
    [51.0063],
  ])
  settle(route)
  const stage = route.waypoints.slice(1, -1)
  // Whole hundredths compare exactly, with no tolerance. The rounding is needed because 100 * 1.15
  // gives 114.99999999999999, and parseFloat drops a unit behind the number.
  const cents = (text: string) => Math.round(100 * parseFloat(text.replace(',', '.')))
  const rows = stage.map((waypoint) => {
    const columns = distanceColumns(waypoint, route.settings)
    const [total, partial, left] = columns.map(({ text }) => cents(text))
    const [miles, partialMiles] = columns.map(({ alternate }) => cents(alternate))
    return {
      total: total!,
      partial: partial!,
      miles: miles!,
      partialMiles: partialMiles!,
      left: left!,
      countdown: cents(stageCountdown(waypoint, route.settings)),
    }
  })
  const length = cents(sectionLengthText(stage[0]!.t_ssDistanceCountdown, route.settings, stage[0]))
  rows.forEach(({ total, partial, left, countdown, miles, partialMiles }, index) => {
    expect(total + countdown).toBe(length)
    const before = rows[index - 1]
    // The first row has none before it to compare with. From then on a partial has to equal what
    // the last column loses and, in miles, what the total gains.
    if (before) expect([before.left - left, miles - before.miles]).toEqual([partial, partialMiles])
  })
})
