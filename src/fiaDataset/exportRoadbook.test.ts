/*
 * Builds small synthetic roadbooks, runs each through fiaExportFromRoadbook and compares the
 * dataset, findings, size or file name that comes out. Most cases go through `stage`, which lays
 * waypoints out at given kilometres and settles the route, as the export reads distances and
 * speeds from the waypoints. `usagesOf` then digs out the controls of the first section, and
 * `schedule` reduces them to code, liaison distance, duration and due time. With rows from
 * `itineraryOf` the controls take the itinerary's numbers and times; without them they are timed
 * by speed alone.
 */
import { expect, it } from 'vitest'
import { getEmptyRoute } from '@/model/emptyRoute'
import type { FiaEventDetails, Route, Units } from '@/model/types'
import type { ItineraryRow } from '@/types/itinerary'
import { generateItinerary } from '@/utils/itinerary/generateItinerary'
import { makeRoute } from '../../test/fixtures/makeRoute'
import { routeNorth } from '../../test/fixtures/routeNorth'
import { withIcons, type IconSpec } from '../../test/fixtures/withIcons'
import { settle } from '../../test/fixtures/settle'
import { fiaExportFromRoadbook } from './exportRoadbook'

/**
 * The time zone, not the location, sets the offset of the due times: +02:00 on this June day. The
 * country code is in lower case here and comes out as TUN.
 */
const details: FiaEventDetails = {
  eventId: '1b9d6bcd-bbfd-4b2d-9b5d-ab8dfbbd4bed',
  eventName: 'Desert Cup',
  startDate: '2025-06-14',
  endDate: '2025-06-14',
  location: 'Tozeur, Tunisia',
  iocCountryCode: 'tun',
  timeZone: 'Europe/Paris',
}

/** Controls at these kilometres, after a start at 0. */
function stage(
  controls: [km: number, ...icons: IconSpec[]][],
  fields: Partial<Route> = {},
  units: Units = 'metric',
) {
  // Icons are built before the route, since routeNorth wants finished notes for each kilometre.
  // The fixed `wpt_uuid_` names let itinerary rows find their waypoints again.
  const entries = controls.map(([km, ...tags]) => [km, withIcons(tags)] as const)
  const route = routeNorth(
    'cross_country',
    entries.map(([km, { notes }], i) => [km, { notes, t_uuid: `wpt_uuid_${i}` }]),
  )
  Object.assign(route.settings, { units })
  // `fields` comes last, so a test can override these defaults. With an offset of 0 the first car
  // is due at the start time itself.
  Object.assign(route, { name: 'Leg 1', stageStartTime: '07:00', carDueOffsetMinutes: 0, ...fields })
  settle(route)
  return route
}

const exported = (route: Route, more: Partial<FiaEventDetails> = {}, now?: string) =>
  fiaExportFromRoadbook(route, { ...details, ...more }, { now })

/**
 * The speed of 60 replaces whatever the route has, so the itinerary's own times are reckoned at 60
 * per hour.
 */
const itineraryOf = (route: Route) =>
  generateItinerary(route.waypoints, { ...route, eventType: 'CrossCountry', stageSpeed: 60 })

const REGROUP_IN = { type: 'regroup', direction: 'in' } as const
const SERVICE_OUT = { type: 'service', direction: 'out' } as const

const usagesOf = (route: Route, more: Partial<FiaEventDetails> = {}, itineraryRows?: ItineraryRow[]) =>
  fiaExportFromRoadbook(route, { ...details, ...more }, { itineraryRows }).report.dataset.itineraries[0]!
    .legs[0]!.sections[0]!.controls

const schedule = (route: Route, more?: Partial<FiaEventDetails>) =>
  usagesOf(route, more).map(({ code, liaisonDistance, targetDuration, firstCarDueDateTime }) => [
    code,
    liaisonDistance,
    targetDuration,
    firstCarDueDateTime,
  ])

it('writes the roadbook as an event whose ids last and whose revisions are new', () => {
  const route = makeRoute({ points: 40, waypoints: 5 })
  settle(route)
  const [first, second] = ['2025-01-01T00:00:00.000Z', '2025-01-02T00:00:00.000Z'].map(
    (now) => JSON.parse(exported(route, {}, now).contents) as Record<string, unknown>,
  )
  // Collects the values under one key at any depth, in document order, which lets the ids of two
  // exports be compared as lists. It does not look inside a value that it has collected.
  const valuesOf = (value: unknown, key: string): unknown[] =>
    typeof value !== 'object' || !value
      ? []
      : Object.entries(value).flatMap(([name, inner]) => (name === key ? [inner] : valuesOf(inner, key)))
  const ids = valuesOf(first, 'id')
  expect(valuesOf(second, 'id')).toEqual(ids)
  expect(new Set(ids).size).toBe(ids.length)
  const revisions = new Set([...valuesOf(first, 'revision'), ...valuesOf(second, 'revision')])
  // A revision is made from an entity's id and the export time, so two exports at different times
  // share none: with n ids there are 2n distinct revisions.
  expect(revisions.size).toBe(2 * ids.length)
  expect(first).toMatchObject({
    information: { id: details.eventId, iocCountryCode: 'TUN', version: '1' },
    sections: [{ route: { geometry: { points: { length: 40 } } }, roadbook: { length: 5 } }],
  })
})

it('times the controls by the speeds in force, and by an assumed pace where there is none', () => {
  const route = stage([
    [0, '<timecontrol/>'],
    [30, '<dss/>'],
    [90, '<speed>30</speed>'],
    [120, '<ass/>'],
    [135, '<checkpoint/>'],
  ])
  // The first 30 km have no limit and take 30 minutes, an assumed pace of 60. The whole 90 km of
  // the section are timed by the speed in force at its end: 90 / 30 is 3 hours. They add nothing
  // to the liaison distance, hence the 0. The limit still holds on the last 15 km, which take 30
  // minutes.
  expect(schedule(route)).toEqual([
    ['TC1', null, null, '2025-06-14T07:00:00+02:00'],
    ['DSS1', 30, '00:30:00', '2025-06-14T07:30:00+02:00'],
    ['ASS1', 0, '03:00:00', '2025-06-14T10:30:00+02:00'],
    ['PC1', 15, '00:30:00', '2025-06-14T11:00:00+02:00'],
  ])
})

it('gives every control a code of its own, and the itinerary’s number and name to those at a zone', () => {
  const regroup: IconSpec = {
    smartTag: 'tc',
    gpx_tags: '<timecontrol/>',
    options: { zones: [REGROUP_IN, SERVICE_OUT] },
  }
  const route = stage([
    [0, '<timecontrol/>'],
    [5, '<checkpoint/>'],
    [10, regroup],
    [20, '<timecontrol/>'],
  ])
  const usages = usagesOf(route, {}, itineraryOf(route))
  // Both ends of the zone at 10 km match the same itinerary row, yet only the first bears its
  // number, TC0A; the second gets SV-OUT1, as codes may not repeat. A passage control has no
  // matching row type and is numbered by the export itself.
  expect(usages.map(({ type, code }) => [type, code])).toEqual([
    ['timeControl', 'TC0'],
    ['timeControl', 'PC1'],
    ['regroupIn', 'TC0A'],
    ['serviceOut', 'SV-OUT1'],
    ['timeControl', 'TC1'],
  ])
})

it('has all controls that the itinerary has at one place', () => {
  const route = stage([
    [0, '<timecontrol/>'],
    [5, '<timecontrol/>', '<dss/>'],
    [30, '<ass/>'],
  ])
  const rows = itineraryOf(route)
  // At 5 km two tags meet. Without itinerary rows only the leading one, the section start, would
  // become a control; the rows bring the time control back, in their order.
  expect(usagesOf(route, {}, rows).map(({ code }) => code)).toEqual(
    rows.map(({ controlIdentifier }) => controlIdentifier),
  )
  // Guards the comparison above, which would also pass if both lists lacked the same control.
  expect(rows).toHaveLength(4)
})

it('tells when the first car is due, on the day that has come by then', () => {
  const late = { customFirstCarDue: '00:20' }
  const route = stage(
    [
      [0, '<timecontrol/>'],
      [10, '<timecontrol/>'],
      [20, '<timecontrol/>'],
    ],
    { stageStartTime: '23:30', carDueOffsetMinutes: 20 },
  )
  // Later than at the next control.
  route.waypoints[1]!.safetyData = late
  const dues = usagesOf(route, {}, itineraryOf(route)).map((usage) => usage.firstCarDueDateTime)
  // The start is 23:30 plus 20 minutes. Each later clock time goes on the day nearest to the time
  // elapsed, so 00:20 and 00:10 both fall on the 15th. The last one is earlier than the one before
  // it and still must not slip to the 16th.
  expect(dues).toEqual([
    '2025-06-14T23:50:00+02:00',
    '2025-06-15T00:20:00+02:00',
    '2025-06-15T00:10:00+02:00',
  ])
})

it('writes a speed limit from its sign to the end of its zone, and no heading where nothing follows', () => {
  const route = stage([[0], [1, '<dz/>', '<speed>30</speed>'], [2], [3, '<fz/>'], [4]])
  const notes = exported(route).report.dataset.sections![0]!.roadbook!
  const stated = (type: string) =>
    notes.map(({ tulip }) =>
      tulip.layers.flatMap((layer) => (layer.type === type && 'value' in layer ? layer.value : [])),
    )
  // The limit is repeated on the note at 2 km, inside the zone, and is gone at 3 km, where the
  // zone ends. Headings are 0 because the route runs due north; the last note has no next point to
  // head for.
  expect(stated('speedLimit')).toEqual([[], [30], [30], [], []])
  expect(stated('direction')).toEqual([[0], [0], [0], [0], []])
})

it('measures the stage as its notes, with the calibration of the roadbook', () => {
  const route = stage([[0], [100]])
  route.settings.distanceCalibration = 1.05
  // `stage` has already settled the route with the old calibration, so the distances must be
  // worked out again after the change.
  settle(route)
  expect(exported(route).report.dataset.stages[0]!.distanceKm).toBeCloseTo(105, 2)
})

it('counts the way on across a reset of the odometer', () => {
  const route = stage([
    [0, '<timecontrol/>'],
    [40, '<openrally:reset>0</openrally:reset>'],
    [60, '<timecontrol/>'],
  ])
  // The way is 40 km before the reset and 20 km after it. A difference of printed distances would
  // lose the first part; the raw legs add up to 60 km, an hour at the assumed pace.
  expect(schedule(route)[1]).toEqual(['TC2', 60, '01:00:00', '2025-06-14T08:00:00+02:00'])
})

it('writes kilometres out of a roadbook in miles', () => {
  const route = stage(
    [
      [0, '<timecontrol/>'],
      [160.9344, '<timecontrol/>'],
    ],
    { stageSpeed: 50 },
    'statute',
  )
  const [section] = exported(route).report.dataset.sections!
  // The waypoints hold miles, the unit of the roadbook, while the dataset holds kilometres: 100
  // miles become 160.934 km.
  expect(route.waypoints[1]!.t_distance).toBeCloseTo(100, 3)
  expect(section!.roadbook![1]!.kmTotal).toBeCloseTo(160.934, 2)
  expect(section!.roadbook![1]!.kmDelta).toBeCloseTo(160.934, 2)
  // 100 miles at 50 miles per hour.
  expect(schedule(route)[1]).toEqual(['TC2', 160.934, '02:00:00', '2025-06-14T09:00:00+02:00'])
})

it.each([
  // Paris puts its clocks forward on 30 March 2025 and back on 26 October, at 01:00 UTC.
  ['2025-03-29', '23:00', '2025-03-29T23:00:00+01:00', '2025-03-30T03:00:00+01:00'],
  ['2025-03-30', '00:30', '2025-03-30T00:30:00+01:00', '2025-03-30T04:30:00+01:00'],
  ['2025-03-30', '08:00', '2025-03-30T08:00:00+02:00', '2025-03-30T12:00:00+02:00'],
  ['2025-10-26', '01:00', '2025-10-26T01:00:00+02:00', '2025-10-26T05:00:00+02:00'],
  ['2025-12-31', '22:00', '2025-12-31T22:00:00+01:00', '2026-01-01T02:00:00+01:00'],
])('gives instants that hold through the night: %s at %s', (startDate, stageStartTime, first, second) => {
  const route = stage(
    [
      [0, '<timecontrol/>'],
      [240, '<timecontrol/>'],
    ],
    { stageStartTime },
  )
  // The second control is 240 km on, 4 hours at the assumed pace of 60. Times keep the offset of
  // the start: 23:00+01:00 leads to 03:00+01:00, the same instant as 04:00+02:00 on the clocks of
  // that morning. The last row also crosses into a new year.
  expect(schedule(route, { startDate }).map((row) => row[3])).toEqual([first, second])
})

it('leaves due times out where the zone is unknown, and says so', () => {
  const { report, summary } = exported(
    stage([
      [0, '<timecontrol/>'],
      [10, '<timecontrol/>'],
    ]),
    {
      timeZone: 'Mars/Olympus',
    },
  )
  // Each of the two controls reports its missing time, but neither problem stops the dataset from
  // being published.
  expect(report.controlProblems.map(({ kind }) => kind)).toEqual(['no-time', 'no-time'])
  expect(summary.publishable).toBe(true)
  expect(summary.findings.map(({ severity, area }) => `${severity} ${area}`)).toEqual([
    'check controls',
    'check controls',
    'note controls',
    'note controls',
  ])
})

it('tells the size of the file', () => {
  // These characters take two to four bytes each in UTF-8, so the length of the string would give
  // too small a number.
  const { contents, bytes } = exported(stage([[0], [1]]), { location: 'Été – 砂漠 🏁' })
  expect(bytes).toBe(new TextEncoder().encode(contents).length)
})

it('takes a single point for no route', () => {
  const { report, summary } = exported({ ...getEmptyRoute(), name: 'Leg', waypoints: stage([[0]]).waypoints })
  expect(report.dataset).toMatchObject({ stages: [{ name: 'Leg', distanceKm: 0 }] })
  // One point has no length and makes no line, so the stage stays with a distance of 0 while the
  // sections are left out altogether.
  expect(report.dataset).not.toHaveProperty('sections')
  expect(summary.findings).toMatchObject([{ severity: 'note', area: 'routes', count: 1 }])
})

// A blank code falls back to the name. Sahara has the three consonants SHR; Baja has only BJ, so
// its first three letters serve; five words give ALNSC, cut to four. A code that is given is
// trimmed but keeps its case.
it.each([
  ['Desert Cup', '', 'DC_FIA_ALL.json'],
  ['Sahara', undefined, 'SHR_FIA_ALL.json'],
  ['Baja', undefined, 'BAJ_FIA_ALL.json'],
  ['Alpine Lakes Night Sprint Cup', undefined, 'ALNS_FIA_ALL.json'],
  ['Sahara', ' fnx ', 'fnx_FIA_ALL.json'],
])('names the file of %s', (eventName, eventCode, fileName) => {
  expect(exported(stage([[0], [1]]), { eventName, eventCode }).fileName).toBe(fileName)
})
