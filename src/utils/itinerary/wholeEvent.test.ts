/*
 * Takes one two-lap route through the programs that print or export it and checks that they agree.
 * handedOut() generates the rows once and derives both the stage facts and the dataset from them,
 * so a difference can only arise in what each document makes of them. Other tests measure posts
 * beside the track, compare stage numbers, edit control cells one at a time, and read an exported
 * dataset back into a route. Most run for both disciplines in both units, because due times and
 * distances are treated differently in each.
 */
import { expect, test } from 'vitest'
import { datasetToRoute } from '@/fiaDataset/datasetToRoute'
import { fiaExportFromRoadbook } from '@/fiaDataset/exportRoadbook'
import { zonesOf } from '@/fiaDataset/itinerary'
import { tagsOf } from '@/fiaDataset/tags'
import { createSafetyPolygon } from '@/model/safety/items'
import type { Format, Route, Units, Waypoint } from '@/model/types'
import { settle } from '../../../test/fixtures/settle'
import { twoLaps } from '../../../test/fixtures/twoLaps'
import { printedAhead } from '../route/printedPartial'
import { placeDistances, waypointDistances } from '../route/trackDistance/routeDistances'
import { safetyPlanContextFor } from '../safetyPlan/context'
import { stageTextFor } from '../safetyPlan/posts'
import { cellEdit, editedText } from './cellEdits'
import { paceOf } from './estimates'
import { getEventType } from './eventType'
import { generateItinerary } from './generateItinerary'
import { organizerColumn } from './organizerColumn'
import { stageFacts } from './stageFacts'

const details = {
  eventId: '1b9d6bcd-bbfd-4b2d-9b5d-ab8dfbbd4bed',
  eventName: 'Cup',
  startDate: '2026-03-07',
  endDate: '2026-03-08',
  location: 'Annecy',
  iocCountryCode: 'FRA',
  timeZone: 'Europe/Paris',
}

/**
 * A small triangle just east of the waypoint, so close that the import can find the waypoint again
 * by its place.
 */
const crowdAt = ({ lat, lon }: Waypoint) =>
  createSafetyPolygon(
    [
      { lat, lng: lon + 0.0002 },
      { lat, lng: lon + 0.0003 },
      { lat: lat + 0.0001, lng: lon + 0.0002 },
    ],
    'safety',
    {
      kind: 'spectator',
      spectatorArea: {
        tapingRequirement: 'ropeWrapped',
        barrierRequirement: 'none',
        predictedMarshalCount: 2,
      },
    },
  )

/**
 * Waypoints that are not shown are mere track points; they still count in the indexes that the
 * tests compare.
 */
const shownOf = ({ waypoints }: Route): Waypoint[] => waypoints.filter(({ show }) => show)

const itineraryOf = (route: Route) =>
  generateItinerary(route.waypoints, {
    eventType: getEventType(route.current_style),
    stageStartTime: route.stageStartTime,
    stageSpeed: paceOf(route),
    totalRoadbookDistance: route.t_totalDistance,
  })

/**
 * The export is given these very rows instead of making its own, and the stage facts use them too.
 */
function handedOut(route: Route) {
  const rows = itineraryOf(route)
  const { report } = fiaExportFromRoadbook(route, details, { itineraryRows: rows })
  return { rows, stage: stageFacts(route, rows), dataset: report.dataset }
}

const cases: [Format, Units][] = [
  ['cross_country', 'metric'],
  ['cross_country', 'statute'],
  ['road_rally', 'metric'],
  ['road_rally', 'statute'],
]

test.each(cases)('all documents of a %s event in %s units say the same of a control', (format, units) => {
  const route = twoLaps(format, units)
  const { rows, stage, dataset } = handedOut(route)
  // The last row with a distance has to reach the route's full length; rows without one are passed
  // over.
  expect(rows.findLast(({ totalDistanceKm }) => totalDistanceKm)!.totalDistanceKm).toBeCloseTo(
    route.t_totalDistance!,
  )
  const usages = dataset.itineraries[0]!.legs[0]!.sections[0]!.controls
  const places = new Map(dataset.controls!.map(({ id, location }) => [id, location]))
  let seen = 0
  for (const row of rows) {
    const index = route.waypoints.findIndex(({ t_uuid }) => t_uuid === row.waypointId)
    const waypoint = route.waypoints[index]!
    // Rows without a due time have nothing to compare in the other documents.
    if (!row.firstBikeDue) continue
    expect(organizerColumn(waypoint, stage).time).toBe(row.firstBikeDue)
    expect(safetyPlanContextFor(waypoint, stage)).toMatchObject({
      firstDue: row.firstBikeDue,
      avgSpeed: Math.round(row.targetSpeedKmh),
    })
    const usage = usages.find(({ code }) => code === row.controlIdentifier)
    // Not every timed row has a control in the dataset; the count below keeps this from skipping
    // them all unnoticed.
    if (!usage) continue
    seen++
    // The dataset has one due time for cars: cross-country events have a separate car column,
    // while in a rally the first column is the one exported.
    const carDue = format === 'cross_country' ? row.firstCarDue : row.firstBikeDue
    // Only the clock time is compared, as the date may have changed at midnight by then.
    expect(usage.firstCarDueDateTime).toContain(`T${carDue}:00`)
    expect(places.get(usage.controlId)).toMatchObject({ lat: waypoint.lat, lon: waypoint.lon })
  }
  // Without this the test would also pass if no code matched and the loop compared nothing.
  expect(seen).toBeGreaterThan(4)
})

test.each(cases)('posts of the second lap of a %s event (%s) are measured there', (format, units) => {
  const route = twoLaps(format, units)
  // A calibration other than 1 shows up any figure that is taken from the bare track instead of
  // the roadbook's odometer; settle() has to follow, so that the distances are worked out with it.
  route.settings.distanceCalibration = 1.1
  settle(route)
  for (const waypoint of shownOf(route)) {
    const index = route.waypoints.indexOf(waypoint)
    const { fromStart, toFinish } = waypointDistances(route, index)
    expect(fromStart).toContain(`${waypoint.t_distance!.toFixed(2)} `)
    // Both are told of the stage that the post stands in.
    const left = printedAhead(waypoint, waypoint.t_ssDistanceCountdown)
    if (left !== undefined) expect(toFinish).toContain(`${left.toFixed(2)} `)
    // What stands beside the post is a few metres from it; before a start, the odometer hasn't restarted yet.
    if (!waypoint.t_distance) continue
    // The index goes along because laps can pass the same place twice, and coordinates alone don't
    // tell which pass is meant. The shift of 0.0001 degrees each way is about 14 m at this
    // latitude, well within the 0.03 allowed in either unit.
    const beside = placeDistances(route, { lat: waypoint.lat - 0.0001, lng: waypoint.lon - 0.0001 }, index)
    expect(Math.abs(Number.parseFloat(beside.fromStart) - waypoint.t_distance!)).toBeLessThan(0.03)
    if (left !== undefined) expect(Math.abs(Number.parseFloat(beside.toFinish) - left)).toBeLessThan(0.03)
  }
})

test('a stage has the number that its organiser gave it, wherever it is printed', () => {
  const route = twoLaps('road_rally')
  const starts = itineraryOf(route).filter(({ rowType }) => rowType === 'dss')
  // The number 7B was given by hand; the stage after it keeps its own count and doesn't go on to
  // 8.
  expect(starts.map(({ controlId }) => controlId)).toEqual(['SS 7B', 'SS 2'])
  const stages = starts.map(({ waypointId }) =>
    stageTextFor(
      route.waypoints,
      route.waypoints.findIndex(({ t_uuid }) => t_uuid === waypointId),
    ),
  )
  // The safety plan writes the same numbers without the space.
  expect(stages).toEqual(['SS7B', 'SS2'])
})

test('a number that is typed in the itinerary stays in its cell, and renames no other control', () => {
  const route = twoLaps('cross_country')
  const rows = itineraryOf(route)
  // Each pass starts from the unedited route, so one edit can't hide the effect of another. Cells
  // that can't be edited give no text and are left out of the list.
  const typedIn = rows.flatMap((row, at) => {
    const waypoint = route.waypoints.find(({ t_uuid }) => t_uuid === row.waypointId)!
    if (editedText(row, 'control', waypoint, 'CrossCountry') === undefined) return []
    const edit = cellEdit(row, 'control', 'X 9', waypoint, 'CrossCountry')
    const edited = 'itinerary' in edit ? { ...waypoint, safetyData: edit.itinerary } : waypoint
    // Compared by identity, so that just this waypoint is replaced and the original route stays as
    // it was for the next pass.
    const waypoints = route.waypoints.map((one) => (one === waypoint ? edited : one))
    const numbers = itineraryOf({ ...route, waypoints }).map(({ controlId }) => controlId)
    // Exactly one number may differ from before; an edit without effect would give an empty list
    // and fail as well.
    expect(numbers.filter((number, i) => number !== rows[i]!.controlId)).toEqual(['X 9'])
    expect(numbers[at]).toBe('X 9')
    return row.controlId
  })
  expect(typedIn).toEqual(expect.arrayContaining(['TC0', 'DSS1A', 'NZ', 'DSS1B', 'RZ', 'ASS1B', 'TC3']))
  // The finish in the middle of a split stage offers no cell to type in, unlike the finish of its
  // last part.
  expect(typedIn).not.toContain('ASS1A')
})

test.each(cases)('a %s event in %s units comes back from its dataset lap by lap', (format, units) => {
  const route = twoLaps(format, units)
  // The last such waypoint lies on the later lap. Were the crowd given back to the earlier pass,
  // its index would be lower.
  const post = shownOf(route).findLast(({ lat }) => lat > 45.01)!
  post.geoSafetyItems = [crowdAt(post)]
  // Going through JSON leaves only what a saved file would hold: undefined fields vanish and dates
  // become text.
  const { route: back } = datasetToRoute(JSON.parse(JSON.stringify(handedOut(route).dataset)))
  settle(back)
  const withItems = (of: Route) => of.waypoints.findIndex(({ geoSafetyItems }) => geoSafetyItems?.length)
  expect(withItems(back)).toBe(withItems(route))
  expect(back.stageStartTime).toBe('23:30')
  expect(shownOf(back).map(zonesOf)).toEqual(shownOf(route).map(zonesOf))
  // The route comes back in kilometres, so the original's figures are multiplied by 1.609344 if
  // they are in miles, and its own by 1.
  const km = units === 'statute' ? 1.609344 : 1
  // Position, distance and tags are compared together, so an entry moved to the other lap shows
  // even where its tags are the same.
  const entries = (of: Route, kmPerUnit: number) =>
    shownOf(of).map((one) => [
      of.waypoints.indexOf(one),
      (one.t_distance! * kmPerUnit).toFixed(2),
      // The catalogue has no sign for 48 kilometres per hour.
      tagsOf(one).replace('<speed>30</speed>', units === 'statute' ? '' : '$&'),
    ])
  expect(entries(back, 1)).toEqual(entries(route, km))
  const texts = shownOf(back).flatMap(({ notes }) =>
    notes.elements.flatMap((e) => (e.type === 'Text' ? e.text : [])),
  )
  // 30 mph are 48 km/h, for which there is no sign, so the limit has to survive as text in the
  // notes.
  if (format === 'cross_country')
    expect(texts.join()).toContain(units === 'statute' ? 'Speed 48' : 'Speed 30')
})
