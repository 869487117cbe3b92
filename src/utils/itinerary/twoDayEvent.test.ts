/*
 * Runs two complete events, one cross-country and one road rally, from waypoints to printed
 * figures. The helpers build waypoint entries, and itinerary() turns them into a route, measures
 * it, generates the rows and flattens each row to one line of text. The tests compare those lines
 * with literal tables, then check the totals and the validation on the same rows. Due times build
 * on one another down a table, so one wrong duration shifts the lines after it until the next day
 * begins.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { routeNorth } from '../../../test/fixtures/routeNorth'
import type { IconSpec } from '../../../test/fixtures/withIcons'
import { withIcons } from '../../../test/fixtures/withIcons'
import { getEmptySectionHeader } from '@/model/sections'
import type { Format, SectionHeader, Waypoint } from '@/model/types'
import { printedColumns } from '@/serializers/itinerary/columns'
import type { ItineraryOptions } from '@/types/itinerary'
import { recalculateDistances } from '../route/recalculation/recalculate'
import { generateItinerary } from './generateItinerary'
import { calculateItineraryTotals } from './totals'
import { validateItinerary } from './validation'

/*
 * Two days of each discipline, whose times and distances were worked out by hand before the program did. The
 * route is measured like any other, so its distances carry the dust that measuring leaves.
 */

beforeAll(() => void vi.spyOn(console, 'warn').mockImplementation(() => {}))

/**
 * Pairs a distance with the waypoint's fields; the given fields are spread last, so they win over
 * the notes made from the icons.
 */
const at = (km: number, icons: IconSpec[], fields: Partial<Waypoint> = {}): [number, Partial<Waypoint>] => [
  km,
  { notes: withIcons(icons).notes, ...fields },
]
const tc = (options = {}): IconSpec => ({ smartTag: 'tc', gpx_tags: '<timecontrol/>', options })
const header = (fields: Partial<SectionHeader>) => ({
  sectionHeader: { ...getEmptySectionHeader(true), ...fields },
})

/**
 * Each sheet line reads: section, control, stage km, liaison km, total km, target time, first bike
 * due, first car due.
 */
function itinerary(format: Format, entries: [number, Partial<Waypoint>][], options: ItineraryOptions) {
  const route = routeNorth(format, entries)
  // Works on the route in place and has to come before the rows are generated, which are handed
  // the measured total distance.
  recalculateDistances(route, { translate: (text) => text, organizerSuite: true })
  const rows = generateItinerary(route.waypoints, {
    ...options,
    totalRoadbookDistance: route.t_totalDistance,
  })
  const target = printedColumns(options.eventType ?? 'CrossCountry', 'metric').find(
    ({ name }) => name === 'target',
  )!
  // Rounding to a tenth removes the measuring dust, so that 50.5 can be compared as text. Null
  // prints as nothing, but 0 stays visible, as at the first control.
  const km = (value: number | null) => (value === null ? '' : String(Math.round(value * 10) / 10))
  const sheet = rows.map((row) =>
    [
      row.sectionNumber,
      row.controlId,
      km(row.ssDistanceKm),
      km(row.liaisonDistanceKm),
      km(row.totalDistanceKm),
      target.text(row),
      row.firstBikeDue ?? '',
      row.firstCarDue ?? '',
    ].join(' | '),
  )
  return { rows, sheet, totals: calculateItineraryTotals(rows, route.t_totalDistance) }
}

// The stage runs from 10.5 to 100.5 km with a neutralization from 50.5 to 60.5, so its two parts
// have 40 km each. The two regroup controls at 125.5 km share one place and enclose the night.
test('a cross-country event, with a stage in two parts and a night at the bivouac', () => {
  const { rows, sheet, totals } = itinerary(
    'cross_country',
    [
      at(0, [tc()]),
      at(10, [tc()], { safetyData: { customAllotedTime: '0:15' } }),
      at(10.5, ['<dss/>'], { safetyData: { dssCustomSpeed: 80 } }),
      at(30, []),
      at(50.5, [{ gpx_tags: '<neutralization/>', options: { time: 20 * 60 } }]),
      at(60.5, ['<fn/>'], { t_fn: true }),
      at(80.5, ['<refuel/>']),
      at(100.5, ['<ass/>'], { t_stageSpeed: 50 }),
      at(125.5, [tc({ zones: [{ type: 'regroup', direction: 'in' }] })]),
      at(125.5, [tc({ zones: [{ type: 'regroup', direction: 'out' }] })], {
        safetyData: { customAllotedTime: '21:45' },
      }),
      at(126, ['<dss/>'], { safetyData: { dssCustomSpeed: 90 } }),
      at(216, ['<ass/>']),
      at(246, [tc()]),
    ],
    { stageStartTime: '07:00', carDueOffsetMinutes: 90 },
  )
  // Day one: 07:00 plus 0:15 plus 0:05 gives the start at 07:20; 40 km at 80 km/h take 30 minutes,
  // so the part ends at 07:50. Then 20 neutralized minutes and 5 more give 08:15, the second part
  // ends at 08:45, and 30 minutes of liaison lead to 09:15. Adding 21:45 gives 07:00 on the next
  // day. Cars follow 90 minutes behind.
  expect(sheet).toEqual([
    '1 | TC0 |  |  | 0 |  | 07:00 | 08:30',
    '1 | TC1 |  | 10 | 10 | 0:15 | 07:15 | 08:45',
    '1 | DSS1A |  | 0.5 |  | (0:05) | 07:20 | 08:50',
    '1 | ASS1A | 40 |  | 50.5 | expected time of arrival | 07:50 | 09:20',
    '1 | NZ |  |  | 50.5 | 0:20 |  | ',
    '1 | DSS1B |  | 10 |  | (0:05) | 08:15 | 09:45',
    '1 | RZ | 20 |  | 80.5 |  |  | ',
    '1 | 1 | 110 | 55.5 | 165.5 |  |  | ',
    '1 | ASS1B | 40 |  | 100.5 | expected time of arrival | 08:45 | 10:15',
    '1 | TC1A |  | 25 | 125.5 | 0:30 | 09:15 | 10:45',
    '2 | TC1B |  |  | 125.5 | 21:45 | 07:00 | 08:30',
    '2 | DSS2 |  | 0.5 |  | (0:05) | 07:05 | 08:35',
    '2 | ASS2 | 90 |  | 216 | expected time of arrival | 08:05 | 09:35',
    '2 | TC2 |  | 30 | 246 | 0:20 | 08:25 | 09:55',
  ])
  // The second part keeps the 80 km/h set at the stage's start: at the 50 given on its finish, 40
  // km would take 48 minutes. Day two has 90 km at 90 km/h.
  expect(rows.filter(({ rowType }) => rowType === 'dss').map(({ estimatedTime }) => estimatedTime)).toEqual([
    '0:30',
    '0:30',
    '1:00',
  ])
  // Stages make 40 + 40 + 90 = 170 km, and 246 - 170 leaves 76. The row with 110 and 55.5 km sums
  // up the way after the refuel and must not be added.
  expect([totals.ssDistanceKm, totals.liaisonDistanceKm, totals.totalDistanceKm].map(Math.round)).toEqual([
    170, 76, 246,
  ])
  expect(validateItinerary(rows, (text) => text)).toMatchObject({
    isComplete: true,
    hasTC: true,
    warnings: [],
  })
})

// Here a stage and its finish share one row, so the finishes have no lines of their own and the
// validation has to accept the event without them.
test('a road rally, timed by its section headers, stated stage times and holds', () => {
  const finish = (stageTime: number): IconSpec => ({
    smartTag: 'ass',
    gpx_tags: '<ass/>',
    options: { stageTime },
  })
  const { rows, sheet, totals } = itinerary(
    'road_rally',
    [
      at(0, [tc()], header({ time: '30' })),
      at(20, [tc()]),
      at(20.5, ['<dss/>'], header({ transit: false, sSName: 'Forest', time: '' })),
      at(35.5, [finish(12)]),
      at(36, ['<stop/>'], header({ time: '40' })),
      at(65, [tc({ zones: [{ type: 'regroup', direction: 'in' }] })]),
      at(65, [tc({ zones: [{ type: 'regroup', direction: 'out' }], timeAllowed: 21 * 60 + 33 })]),
      at(65.2, [], header({ time: '20' })),
      at(85, [tc()]),
      at(85, ['<dss/>'], header({ transit: false, time: '' })),
      at(100, [finish(15)]),
    ],
    { eventType: 'StageRally', stageStartTime: '08:00' },
  )
  // The stated stage time counts towards the next control: 12 minutes plus the header's 40 give
  // 0:52, so 08:35 leads to 09:27. The hold of 21:33 then ends at 07:00 on the next day. No car
  // offset is given, and cars are due 30 minutes after bikes.
  expect(sheet).toEqual([
    '1 | TC0 |  |  | 0 |  | 08:00 | 08:30',
    '1 | TC1 |  | 20 | 20 | 0:30 | 08:30 | 09:00',
    '1 | SS 1 | 15 | 0.5 |  | (0:05) | 08:35 | 09:05',
    '1 | TC1A |  | 29.5 | 65 | 0:52 | 09:27 | 09:57',
    '2 | TC1B |  |  | 65 | 21:33 | 07:00 | 07:30',
    '2 | TC2 |  | 20 | 85 | 0:20 | 07:20 | 07:50',
    '2 | SS 2 | 15 |  |  | (0:05) | 07:25 | 07:55',
  ])
  // Two stages of 15 km on a route of 100 km.
  expect(Math.round(totals.ssPercentage)).toBe(30)
  expect(validateItinerary(rows, (text) => text).isComplete).toBe(true)
})
