/*
 * Tests how an FIA dataset is read into a route. The first tests export a route, read the result
 * back and compare the two, so they cover the writer and the reader together. The later ones build
 * small datasets by hand with `section` and `dataset`, and pin down where notes are placed, which
 * format is chosen, which signs and texts are made and what survives of damaged data. Where
 * distances are compared, `settle` has run on both routes.
 */
import { expect, it } from 'vitest'
import { catalogue } from '@/model/icons/catalogue'
import { newIconElement } from '@/model/icons/iconElement'
import { createSafetyIcon, createSafetyPolygon } from '@/model/safety/items'
import type { Route, Waypoint } from '@/model/types'
import { newWaypointIcon } from '@/model/waypointIcon'
import { makeRoute } from '../../test/fixtures/makeRoute'
import { routeNorth } from '../../test/fixtures/routeNorth'
import { settle } from '../../test/fixtures/settle'
import { datasetToRoute } from './datasetToRoute'
import { fiaExportFromRoadbook } from './exportRoadbook'
import { isFiaDataset } from './isFiaDataset'
import { tagsOf } from './tags'

/**
 * Every field is filled in, as the first test compares the whole object with what comes back.
 */
const details = {
  eventId: '1b9d6bcd-bbfd-4b2d-9b5d-ab8dfbbd4bed',
  eventName: 'Desert Cup',
  startDate: '2025-06-14',
  endDate: '2025-06-16',
  location: 'Tozeur',
  organizerName: 'ASA Sahara',
  iocCountryCode: 'TUN',
  timeZone: 'Africa/Tunis',
}

/**
 * Goes through the JSON text, so whatever is lost in writing or parsing it shows up as well.
 */
const thereAndBack = (route: Route) =>
  datasetToRoute(JSON.parse(fiaExportFromRoadbook(route, details).contents))

/**
 * `waypoints` holds all the points of the track; `show` marks those that are entries of the
 * roadbook.
 */
const shownOf = ({ waypoints }: Route): Waypoint[] => waypoints.filter(({ show }) => show)

it('gives back the roadbook that was exported', () => {
  const route = makeRoute({ points: 600, waypoints: 60 })
  // The second day of the event, so that taking `startDate` for the stage's date would fail.
  Object.assign(route, { stageStartTime: '07:10', stageDate: '2025-06-15' })
  settle(route)
  const post = shownOf(route)[7]!
  const place = { lat: post.lat, lng: post.lon }
  post.safetyData = { postName: 'Ford', covers: [] }
  post.organizerNotes = { elements: [{ type: 'Text', eId: 'n', text: 'Gate A' }] }
  post.geoSafetyItems = [
    createSafetyIcon('post-chief', place),
    createSafetyPolygon(
      [place, { ...place, lat: place.lat + 0.001 }, { ...place, lng: place.lng + 0.001 }],
      'safety',
      {
        spectatorArea: {
          tapingRequirement: 'ropeWrapped',
          barrierRequirement: 'none',
          predictedMarshalCount: 2,
        },
      },
    ),
  ]

  const { route: back, details: event, summary } = thereAndBack(route)
  settle(back)
  expect(event).toEqual(details)
  expect(back).toMatchObject({
    current_style: 'cross_country',
    stageDate: '2025-06-15',
    stageStartTime: '07:10',
  })
  // All 600 points, hidden ones too, in order and without any rounding.
  expect(back.waypoints.map(({ lat, lon, ele, show }) => [lat, lon, ele, show])).toEqual(
    route.waypoints.map(({ lat, lon, ele, show }) => [lat, lon, ele, show]),
  )
  // Sorted, so the order of the signs at an entry is not compared here.
  const signs = (waypoint: Waypoint) => tagsOf(waypoint).split(',').sort()
  expect(shownOf(back).map(signs)).toEqual(shownOf(route).map(signs))
  expect(shownOf(back).map(({ t_distance }) => t_distance)).toEqual(
    shownOf(route).map(({ t_distance }) => t_distance),
  )
  // The items are matched by position: the spectator area comes back before the icon, though it
  // was put in after it.
  expect(shownOf(back)[7]).toMatchObject({
    safetyData: { postName: 'Ford' },
    organizerNotes: { elements: [{ text: 'Gate A' }] },
    geoSafetyItems: [
      { kind: 'spectator', spectatorArea: { predictedMarshalCount: 2, tapingRequirement: 'ropeWrapped' } },
      { iconId: 'post-chief' },
    ],
  })
  // The counts are those of the one post filled in above, and an empty `unmapped` means that the
  // reader reported nothing it had no place for.
  expect(summary).toMatchObject({
    trackPoints: 600,
    waypoints: 60,
    postRecords: 1,
    safetyItems: 2,
    unmapped: [],
  })
})

it('gives a road rally back its own controls, at which distances begin anew', () => {
  const route = makeRoute({ points: 600, waypoints: 60, format: 'road_rally' })
  settle(route)
  const { route: back } = thereAndBack(route)
  settle(back)
  // Six decimals of a kilometre are a millimetre, which leaves room for the rounding of
  // floating-point sums.
  const distances = (of: Route) => shownOf(of).map(({ t_distance }) => t_distance!.toFixed(6))
  expect(distances(back)).toEqual(distances(route))
  // Makes sure that the route has distances that begin anew; without any, the comparison above
  // would prove little.
  expect(distances(back).filter((km) => Number(km) === 0)).toHaveLength(4)
  const signs = (of: Route) => shownOf(of).map((waypoint) => tagsOf(waypoint).split(',').sort())
  expect(signs(back)).toEqual(signs(route))
  // The controls must not come back as waypoint markers, even though their signs are the same.
  expect(shownOf(back).filter(({ waypointIcon }) => waypointIcon)).toEqual([])
})

it('keeps resets of the odometer, markers with two tags, and the start before the first control', () => {
  const sign = (name: string) => catalogue.findByName(name)!
  // The number is the kilometre. Two entries share km 50, the reset and the start of the selective
  // section, so their place alone can't tell them apart.
  const route = routeNorth('cross_country', [
    [0],
    [30, { waypointIcon: newWaypointIcon(sign('Check Point')) }],
    [40, { waypointIcon: newWaypointIcon(sign('Start Neutralisation With Speed Limit')) }],
    [50, { notes: { elements: [newIconElement(sign('Reset to Distance to Zero'), {})] } }],
    [50, { waypointIcon: newWaypointIcon(sign('Start Selective Section')) }],
    [75],
    [80, { notes: { elements: [newIconElement(sign('Stop'), {})] } }],
  ])
  // A control that is due fifteen minutes later or more falls on the next day, yet the start must
  // come back as it was.
  route.stageStartTime = '23:45'
  settle(route)
  const { route: back, summary } = thereAndBack(route)
  settle(back)
  expect(back.stageStartTime).toBe('23:45')
  expect(back.waypoints.map(({ t_distance }) => t_distance)).toEqual(
    route.waypoints.map(({ t_distance }) => t_distance),
  )
  expect(back.waypoints.map(({ waypointIcon }) => waypointIcon?.id)).toEqual(
    route.waypoints.map(({ waypointIcon }) => waypointIcon?.id),
  )
  // Unsorted, unlike in the tests above: here the order of the signs counts too.
  expect(back.waypoints.map(tagsOf)).toEqual(route.waypoints.map(tagsOf))
  expect(summary.unmapped).toEqual([])
})

it('ends a speed limit where its sign stood, and none of a dataset that states limits only where they begin', () => {
  const sign = (name: string) => ({
    notes: { elements: [newIconElement(catalogue.findByName(name)!, {})] },
  })
  const marker = (name: string) => ({ waypointIcon: newWaypointIcon(catalogue.findByName(name)!) })
  // The index is the kilometre, 0 to 7. The limit of 50 holds from 0 to 2, that of 30 from 4 to 5,
  // and that of 70 from 6 until the finish marker at 7, which has no sign beside it.
  const limits = [
    ...[sign('Speed Limit 50'), {}, sign('End Speed Limit 50'), {}],
    { ...marker('Start Neutralisation'), ...sign('Speed Limit 30') },
    // It ends speed zones as well, but none is open.
    { ...marker('Finish Neutralisation'), ...sign('End Speed Limit 30') },
    { ...marker('Start Speed Limit'), ...sign('Speed Limit 70') },
    marker('Finish Speed Limit'),
  ]
  const route = routeNorth(
    'cross_country',
    limits.map((fields, km) => [km, fields]),
  )
  settle(route)
  const signsOf = ({ waypoints }: Route) =>
    waypoints.map(({ notes }) => notes.elements.flatMap((e) => (e.type === 'Icon' ? e.name : [])))
  // Also fails if an end sign is made up at km 7, where the route has the marker alone.
  expect(signsOf(thereAndBack(route).route)).toEqual(signsOf(route))
  // The second note says nothing of speed, and no limit in this dataset is stated as ended, so no
  // end sign may appear there.
  const begun = { tokens: ['speed'], annotations: [{ type: 'speedLimit', value: 50 }] }
  const other = datasetToRoute(dataset(section([{ kmTotal: 1, ...begun }, { kmTotal: 2 }]))).route
  expect(signsOf({ ...other, waypoints: shownOf(other) })).toEqual([['Speed Limit 50'], []])
})

/** A track due north with a point every 100 metres. */
const section = (roadbook: unknown[], length = 200) => ({
  name: 'SS 1',
  route: {
    geometry: {
      points: Array.from({ length }, (_, i) => ({ lat: (i * 0.1) / 111.195, lon: 0, elevation: i })),
    },
  },
  roadbook,
})
const dataset = (...sections: unknown[]) => ({ information: { eventName: 'Cup' }, stages: [], sections })
/**
 * `waypointid` counts the track's points from 0. They are 100 metres apart, so there are ten to a
 * kilometre.
 */
const entries = (...sections: unknown[]) =>
  shownOf(datasetToRoute(dataset(...sections)).route).map(({ waypointid }) => waypointid)

// In the last case the first section has the points 0 to 199 and is 19.9 km long. Km 20.9 is then
// 1 km into the second one: 200 + 10 = 210.
it('finds the place of a note by its position, else by its distance', () => {
  expect(entries(section([{ kmTotal: 12.5 }]))).toEqual([125])
  // The position lies 15 km north, at point 150, and a little beside the track. It wins over the
  // stated 2 km, which would give point 20.
  expect(entries(section([{ kmTotal: 2, location: { lat: 15 / 111.195, lon: 0.001 } }]))).toEqual([150])
  // Two notes at one point, and one at the next.
  expect(entries(section([{ kmTotal: 2 }, { kmTotal: 2 }, { kmTotal: 2.1 }]))).toEqual([20, 21, 22])
  // The distances of a second section go on from those of the first.
  expect(entries(section([]), section([{ kmTotal: 20.9 }]))).toEqual([210])
})

// `dss` alone makes a road rally, but not with `wpm` beside it.
it.each([
  [['dss'], 'road_rally'],
  [['dss', 'wpm'], 'cross_country'],
  [['checkpoint'], 'cross_country'],
])('takes a roadbook with the signs %j for %s', (tokens, format) => {
  expect(datasetToRoute(dataset(section([{ kmTotal: 1, tokens }]))).summary.format).toBe(format)
})

it('shows the speed and the danger that are stated, and makes none up', () => {
  const notes = [
    {
      kmTotal: 1,
      tokens: ['speed', 'danger'],
      tulip: { layers: [{ type: 'hazard', level: 3 }] },
      annotations: [
        { type: 'speedLimit', value: 50 },
        { type: 'cap', value: 275 },
      ],
    },
    {
      kmTotal: 2,
      tokens: ['speed', 'unicorn'],
      annotations: [
        { type: 'speedLimit', value: 47 },
        { type: 'cap', value: -1 },
      ],
    },
  ]
  const { route, summary } = datasetToRoute(dataset(section(notes)))
  const texts = shownOf(route).map(({ notes: { elements } }) =>
    elements.flatMap((e) => (e.type === 'Text' ? e.text : [])),
  )
  // The danger's level comes from the tulip's layers, the speed from the annotations. A speed of
  // 47 gets no sign.
  expect(shownOf(route).map(tagsOf)).toEqual(['<speed>50</speed>,<danger>3</danger>', ''])
  // The text is made from the annotations only, so the danger is missing from it. The cap of -1
  // gives no line.
  expect(texts).toEqual([['Speed 50\nCAP 275'], ['Speed 47']])
  // The speed token of the second note is reported although its value stands in the text, because
  // no sign was found for it.
  expect(summary.unmapped).toEqual(['roadbook token speed', 'roadbook token unicorn'])
})

it('reads what is whole of a damaged dataset', () => {
  // One note is no record at all, the other has a distance that is no number and a text where a
  // list belongs. Two entries are still expected.
  const whole = section([7, { kmTotal: 'far', tokens: 'dss', annotations: {}, id: 'n' }])
  // One bad point must not cost the section: it is only counted in the report.
  whole.route.geometry.points[9]!.lat = NaN
  const broken = {
    information: { eventName: 'Cup', timeZone: 5, createdBy: 'me' },
    stages: [],
    sections: [
      null,
      { name: 'SS 9', route: { geometry: { points: [{ lat: 'x' }, { lat: 400, lon: 0 }] } } },
      {
        ...whole,
        safetyPlan: {
          spectatorAreas: [{}],
          personnel: [{ role: 'constructor' }],
          safetyFeatures: [{ type: 'gate', location: { lat: 0, lon: 0 } }],
        },
      },
    ],
    organiserNotes: [
      {
        type: 'OrganiserEntityNote',
        entityId: 'n',
        note: 'Velmora post record\n{"covers":["a"],"postName":"A"}',
      },
      { type: 'Other' },
      4,
    ],
    itineraries: [{ legs: [{ sections: [{ controls: [{ firstCarDueDateTime: 'soon' }] }] }] }],
  }
  expect(isFiaDataset(broken)).toBe(true)
  const { route, summary } = datasetToRoute(broken)
  expect(shownOf(route)).toHaveLength(2)
  // The post record finds its entry by `entityId`, the id of the second note. Its `covers` names
  // an id that is nowhere in the dataset, and comes back without it.
  expect(shownOf(route).map(({ safetyData }) => safetyData)).toContainEqual({ postName: 'A' })
  // "soon" is no time, so the start stays unknown instead of being made up.
  expect(route.stageStartTime).toBeUndefined()
  // The whole list in its order. The section that is null is reported under an empty name, and "SS
  // 9" has no usable point, as a latitude of 400 is out of range.
  expect(summary.unmapped).toEqual([
    'section "" has no route geometry',
    'section "SS 9" has no route geometry',
    'section "SS 1" has 1 route point(s) without a position',
    'organiser note at a location (no VL home yet)',
    'organiser note at a location (no VL home yet)',
    'spectator area with fewer than three points',
    'personnel role constructor',
  ])
})

// Parsed JSON can be anything, so the answer has to be false and not an exception.
it.each([null, [], 5, { route: {} }, { information: {}, stages: [] }, { information: { eventName: 'A' } }])(
  'takes %j for no dataset',
  (parsed) => expect(isFiaDataset(parsed)).toBe(false),
)
