/*
 * Pins down the rules of a recalculation, one small route per rule. Small builders make waypoint
 * fields out of tags, time controls and section headers; `run` lays them out as a route,
 * recalculates it once and hands back readers for the derived fields. The expected figures follow
 * from the kilometres given with the entries, so a changed distance in a route changes the
 * expectations too. Two cases step outside this: one edits a route and recalculates it again,
 * another places its points by coordinates.
 */
import { expect, test } from 'vitest'
import { routeNorth } from '../../../../test/fixtures/routeNorth'
import type { IconElement } from '@/model/elements'
import type { IconOptions } from '@/model/icons/iconRecord'
import { getEmptySectionHeader } from '@/model/sections'
import type { Format, Route, SectionHeader, Waypoint, WaypointIcon } from '@/model/types'
import { recalculateDistances } from './recalculate'

/** A waypoint whose notes hold icons with these GPX tags. */
function tagged(tags: string[], fields: Partial<Waypoint> = {}): Partial<Waypoint> {
  const elements = tags.map((gpx_tags): IconElement => ({ type: 'Icon', eId: gpx_tags, gpx_tags }))
  return { notes: { elements }, ...fields }
}

const control = (options: IconOptions, fields: Partial<Waypoint> = {}): Partial<Waypoint> => ({
  notes: {
    elements: [{ type: 'Icon', eId: 'tc', smartTag: 'tc', gpx_tags: '<timecontrol/>', options }],
  },
  ...fields,
})

/**
 * Unless `fields` or the empty header brings a `typed` list, the walk over the headers works one
 * out: what differs from the values it would hand on counts as the author's.
 */
const header = (fields: Partial<SectionHeader> = {}) => ({
  sectionHeader: { ...getEmptySectionHeader(false), ...fields },
})

/**
 * The route is changed in place, and `all` and `figures` read it only when called. `figures`
 * rounds to two decimals and turns an undefined field into NaN, so a test on optional fields has
 * to use `all` or cut the list down.
 */
function recalculated(route: Route) {
  const translate = (text: string, values?: Record<string, unknown>) =>
    text.replace(/\{\{(\w+)\}\}/g, (_, name: string) => String(values?.[name]))
  const { fuelRange } = recalculateDistances(route, { translate, organizerSuite: true })
  const all = <K extends keyof Waypoint>(field: K) => route.waypoints.map((waypoint) => waypoint[field])
  const round = (values: unknown[]) => values.map((value) => Math.round(Number(value) * 100) / 100)
  return { route, fuelRange, all, figures: (field: keyof Waypoint) => round(all(field)) }
}

const run = (format: Format, entries: Parameters<typeof routeNorth>[1]) =>
  recalculated(routeNorth(format, entries))

// 13.1 - 12.3 = 0.8 and 14 - 12.3 = 1.7. The reset itself still shows the 12.3 that led up to it.
test('a reset prints its own total, and the next waypoint counts from there', () => {
  const { figures } = run('cross_country', [[0], [12.3, tagged(['<reset/>'])], [13.1], [14]])
  expect(figures('t_distance')).toEqual([0, 12.3, 0.8, 1.7])
  expect(figures('t_partialDistance')).toEqual([0, 12.3, 0.8, 0.9])
})

test.each([
  ['45', 45],
  ['1:30', 90],
  ['0:12', 12],
])('a section of which %j is allowed has %i minutes, at its control too', (time, minutes) => {
  const { route } = run('road_rally', [
    [0, header({ time })],
    [20, control({})],
  ])
  // The average is km per hour over the 20 km of the section: 45 minutes give 26.67, 90 give 13.33
  // and 12 give 100.
  expect(route.waypoints[0]!.sectionHeader!.t_average).toBeCloseTo(20 / (minutes / 60))
  expect(route.waypoints[1]!.t_sectionTimeAllowed).toBe(minutes)
})

test('a road rally counts and measures anew from each stage start', () => {
  const { route, figures, all } = run('road_rally', [
    [0, header({ time: '30' })],
    [5],
    [20, tagged(['<dss/>'], header({ sSName: 'Forest', sSOrdinal: '4' }))],
    [26],
    [32.5, tagged(['<ass/>'])],
    [33, tagged(['<dss/>'], header())],
  ])
  expect(all('t_ordinal')).toEqual([1, 2, 1, 2, 3, 1])
  expect(figures('t_distance')).toEqual([0, 5, 0, 6, 12.5, 0])
  expect(all('t_ss')).toEqual([false, false, true, true, true, true])
  // The finish sets the countdown back to 0, so the 0.5 km on to the next start is left out: 32.5
  // - 20 = 12.5, then 32.5 - 26 = 6.5. The slice drops the first two entries, which lie outside a
  // stage and have no countdown.
  expect(figures('t_ssDistanceCountdown').slice(2, 5)).toEqual([12.5, 6.5, 0])
  const headers = route.waypoints.flatMap(({ sectionHeader }) => sectionHeader ?? [])
  // A section runs from header to header, past the stage finish: 33 - 20 = 13. Only the first has
  // a time, 30 minutes for 20 km, hence 40; without one the average is 0.
  expect(headers.map(({ t_distance }) => Math.round(t_distance! * 10) / 10)).toEqual([20, 13, 0])
  expect(headers.map(({ t_average }) => Math.round(t_average!))).toEqual([40, 0, 0])
  // 0 stands for a section that is no stage. The typed 4 restarts the count, and the next stage
  // goes on with 5.
  expect(headers.map(({ t_ss_ordinal }) => t_ss_ordinal)).toEqual([0, 4, 5])
})

// The name alone makes a stage of the second header. The first and third have neither a start sign
// nor a name or number, so they are road sections and don't count: the last one is stage 2.
test('a header without a sign opens a stage only where it names one', () => {
  const { route } = run('road_rally', [
    [0, tagged(['<service/>'], header())],
    [5, header({ sSName: 'Forest' })],
    [9, tagged(['<stop/>'], header())],
    [20, tagged(['<dss/>'], header())],
  ])
  const headers = route.waypoints.map(({ sectionHeader }) => sectionHeader!)
  expect(headers.map(({ transit, t_ss_ordinal }) => (transit ? 'road' : t_ss_ordinal))).toEqual([
    'road',
    1,
    'road',
    2,
  ])
})

test('cross country counts through', () => {
  const { all } = run('cross_country', [[0], [1, tagged(['<dss/>'])], [2], [3, tagged(['<ass/>'])], [4]])
  expect(all('t_ordinal')).toEqual([1, 2, 3, 4, 5])
  // An entry's colour is that of the track after it, so the finish is blue already, although it
  // still belongs to the stage.
  expect(all('t_baseColor')).toEqual(['blue', 'red', 'red', 'blue', 'blue'])
})

test.each<Format>(['road_rally', 'cross_country'])('in %s the signs of a stage tell its length', (format) => {
  const { route } = run(format, [[0], [1, tagged(['<dss/>'], header())], [4.1, tagged(['<ass/>'])], [6]])
  expect(route.waypoints[1]!.sectionHeader!.t_ss_distance).toBeCloseTo(3.1)
  // The finish must point at the very header object in the route; an equal copy would miss later
  // changes to it.
  expect(route.waypoints[2]!.t_sectionHeader).toBe(route.waypoints[1]!.sectionHeader)
})

test('a speed times the legs after its waypoint', () => {
  const speed = tagged(['<speed>60</speed>'])
  const { figures, all } = run('cross_country', [
    [0],
    [3, speed],
    [4.5],
    [6, tagged(['<speed>30</speed>'])],
    [7],
  ])
  // A leg is timed at the speed in force before its end: 1.5 km at 60 take 90 s, twice, and only
  // the last 1 km runs at 30 and adds 120 s.
  expect(figures('t_tsdSeconds')).toEqual([0, 0, 90, 180, 300])
  expect(all('t_speed')).toEqual([0, 60, 60, 30, 30])
})

test('ideal times are those of the printed distances', () => {
  const { figures } = run('road_rally', [[0, tagged(['<speed>50</speed>'])], [3.9997], [8.9995]])
  // 4.00 km at 50 take 288 s and 9.00 km take 648 s. The unrounded distances would give 287.98 and
  // 647.96, which `figures` would show.
  expect(figures('t_tsdSeconds')).toEqual([0, 288, 648])
})

test.each<[Format, number, boolean]>([
  ['road_rally', 0.25, false],
  ['cross_country', 0.25, true],
  ['cross_country', 0.35, false],
])('in %s a note after %s km is close: %s', (format, km, close) => {
  const { all } = run(format, [[0], [km]])
  expect([all('t_close'), all('t_next_is_close')]).toEqual([
    [false, close],
    [close, false],
  ])
})

test('the longest stretch without fuel runs from start to finish', () => {
  const fuel = tagged(['<fuel/>'])
  const station = control({}, { waypointIcon: { smartTag: 'petrol_station' } as WaypointIcon })
  // The stretches are 40, 60 and 30 km: a petrol station counts as fuel even where its waypoint is
  // a time control.
  expect(run('cross_country', [[0], [40, fuel], [100, station], [130]]).fuelRange).toBeCloseTo(60)
  expect(run('cross_country', [[0], [40], [130]]).fuelRange).toBeCloseTo(130)
})

// The number after each type is the ordinal of the waypoint concerned. A repeated `<dz/>` opens no
// second pair, so the second `<fz/>` is left over, whereas a repeated `<dss/>` is itself reported
// and the extra `<ass/>` is not. Ends without a start come before starts still open at the finish,
// and a stage left open there gives no warning.
test.each<[string[][], string[]]>([
  [[['<dz/>'], ['<dz/>'], ['<fz/>'], ['<fz/>']], ['unpaired_fz 4']],
  [[['<dz/>'], ['<fn/>']], ['unpaired_fn 2']],
  [[['<dn/>', '<dz/>']], ['unpaired_dz 1', 'unpaired_dn 1']],
  [
    [['<dt/>'], ['<fn/>']],
    ['unpaired_fn 2', 'unpaired_dn 1'],
  ],
  [[['<dss/>'], ['<dss/>'], ['<ass/>'], ['<ass/>']], ['unclosed_special_stage 2']],
  [[['<dss/>'], ['<ass/>'], ['<ass/>']], ['orphan_ass 3']],
  [[['<ass/>']], ['orphan_ass 1']],
  [[['<dss/>']], []],
])('ends %j give the warnings %j', (ends, warnings) => {
  const { route } = run(
    'cross_country',
    ends.map((tags, index) => [index, tagged(tags)]),
  )
  // With the organizer suite on, the list may hold warnings of other kinds as well, so only those
  // about ends are compared.
  const paired = /^(unpaired|unclosed|orphan)/
  const found = route.trackColorWarnings!.filter(({ type }) => paired.test(type))
  expect(found.map(({ type, ordinal }) => `${type} ${ordinal}`)).toEqual(warnings)
})

test('a regroup exit opens a section that goes on from the one before', () => {
  const { route, all } = run('road_rally', [
    [0, header({ section: '7', day: '2', tcEndNumber: '3', tcEnd: 'Quay' })],
    [4],
    [9, control({ zones: [{ type: 'regroup', direction: 'out' }] })],
    [10],
  ])
  // Section 7 is followed by 8 and control 3 by 4, while the day and the place are handed on
  // unchanged.
  expect(route.waypoints[2]!.sectionHeader).toMatchObject({
    section: '8',
    day: '2',
    tcStartNumber: '4',
    tcStart: 'Quay',
    t_kind: 'regroup',
    transit: true,
  })
  // The new header also restarts the ordinals, and the entry before it learns that a header
  // follows.
  expect(all('t_ordinal')).toEqual([1, 2, 1, 2])
  expect(all('t_next_has_header')).toEqual([false, true, false, false])
})

test.each<[string, Partial<SectionHeader>, boolean]>([
  ['goes again with the exit', {}, false],
  ['stays when its author has written in it', { day: '3', typed: ['day'] }, true],
])('the header of a regroup exit %s', (_, typed, stays) => {
  const { route } = run('road_rally', [
    [0, header({ section: '7', day: '2', tcEnd: 'Quay' })],
    [9, control({ zones: [{ type: 'regroup', direction: 'out' }] })],
  ])
  const [, exit] = route.waypoints
  const sectionHeader = { ...exit!.sectionHeader!, ...typed }
  // The zones go but the header keeps its `t_kind` from the first run, which is how the second one
  // knows that a zone had made it. `control` has to be spread last, or the old notes would win.
  route.waypoints[1] = { ...exit!, sectionHeader, ...control({ zones: [] }) }
  expect(recalculated(route).route.waypoints[1]!.sectionHeader !== undefined).toBe(stays)
})

test('a hold is seeded once: an emptied one stays empty', () => {
  const zones = [{ type: 'service', direction: 'out' }] as const
  const time = (options: IconOptions) => {
    const { route } = run('road_rally', [[0], [1, control(options)]])
    const [icon] = route.waypoints[1]!.notes.elements
    return icon && 'options' in icon && icon.options?.timeAllowed
  }
  // A missing time gets the 30 minutes, while null is a field emptied by hand and must survive.
  expect([time({ zones: [...zones] }), time({ zones: [...zones], timeAllowed: null })]).toEqual([30, null])
})

test('banners run from control to control, and a section gives its time to the one that closes it', () => {
  const { route, all } = run('road_rally', [
    [0, control({ zones: [] }, header({ time: '45' }))],
    [5, control({ zones: [] })],
    [9, control({ zones: [] }, header({ tcStartNumber: '' }))],
    [12, control({ zones: [] })],
  ])
  const banners = route.waypoints.flatMap(({ sectionHeader }) => sectionHeader ?? [])
  // The control at 9 closes one section and opens the next, so both banners name it and the 45
  // minutes go to it. The control at 5 is passed on the way and gets none.
  expect(all('t_controlId')).toEqual(['TC0', 'TC1', 'TC2', 'TC3'])
  expect(banners.map(({ t_tcStartId, t_tcEndId }) => [t_tcStartId, t_tcEndId])).toEqual([
    ['0', '2'],
    ['2', '3'],
  ])
  expect(all('t_sectionTimeAllowed')).toEqual([undefined, undefined, 45, undefined])
})

test.each<[Format, onTheWay: boolean | undefined]>([
  ['road_rally', true],
  ['cross_country', undefined],
])(
  'in a %s roadbook a section names its last time control, also ahead of a parc fermé',
  (format, onTheWay) => {
    const controls = [5, 9].map((km): [number, Partial<Waypoint>] => [km, control({ zones: [] })])
    const { all } = run(format, [[0, header()], ...controls, [10, tagged(['<parcferme/>'])]])
    // The control at 9 is the last of the section, so only the one at 5 is on the way; the parc
    // fermé behind them doesn't take over that part.
    expect(all('t_onTheWay')).toEqual([undefined, onTheWay, undefined, undefined])
  },
)

test('turns are told from -180 up to 180', () => {
  const turn = (...points: [lat: number, lon: number][]) => {
    const route = routeNorth(
      'cross_country',
      points.map(([lat, lon]) => [0, { lat, lon }]),
    )
    return recalculated(route).figures('t_headingChange')[1]
  }
  // Straight back is a change of 180 degrees, which is told as -180: the range includes its lower
  // end and not its upper one.
  expect(turn([0, 0], [0.01, 0], [0, 0])).toBe(-180)
  expect(turn([0, 0], [0.01, 0], [0.01, 0.01])).toBe(90)
  expect(turn([0, 0], [0.01, 0], [0.02, 0])).toBe(0)
})

test('two controls at one place are entered and left as the track runs through it', () => {
  const east = { lon: 1 }
  const places: [number, Partial<Waypoint>?][] = [[0], [5], [5], [5, east], [9, east], [9, east]]
  const { all, figures } = run('cross_country', places)
  // The leg between the two controls has no length and so no heading; both take the one of the
  // next real leg, 90. At the finish no such leg follows, so both entries there get -1.
  expect(all('t_cap')).toEqual([0, 90, 90, 0, -1, -1])
  // Both controls are entered northwards and left eastwards, so each shows the full turn of 90.
  expect(figures('t_headingChange').map(Math.round)).toEqual([0, 90, 90, -90, 0, 0])
})
