/*
 * Checks the planning rules of the safety plan on small routes built in code: which waypoints
 * become posts, how they are numbered and staged, how an area takes waypoints over, what a map
 * frame shows and what the checklist still asks for. Posts in these routes refer to each other by
 * position, since each waypoint's ID is its index as text. Items are placed by metres near the
 * equator, so expected distances can be read straight from the coordinates.
 */
import { expect, test } from 'vitest'
import {
  createSafetyIcon,
  createSafetyPolygon,
  createSafetyTapeLine,
  allPlacedItems,
} from '@/model/safety/items'
import type { GeoSafetyItem, WaypointSafetyData } from '@/model/safety/types'
import { getEmptySectionHeader } from '@/model/sections'
import type { Route } from '@/model/types'
import { routeNorth } from '../../../test/fixtures/routeNorth'
import { safetyPlanChecklist } from './checklist'
import {
  captureTargetFor,
  frameBoundsFor,
  frameInSquare,
  groundOf,
  itemsWithin,
  stageItemsBounds,
} from './frames'
import { M_PER_DEG } from './geometry'
import { areaMembers, releaseCovers } from './postArea'
import { collectSafetyWaypoints, coveredBy, effectiveMarshals, postNumberFor, stageTextFor } from './posts'
import { nearestRadioPoint, spectatorAreaLines } from './spectatorAreas'

/** A waypoint every kilometre, named by its position. */
function plan(...posts: [WaypointSafetyData?, GeoSafetyItem[]?][]): Route {
  // The position serves both as the kilometre and as the `t_uuid`, so `covers: ['5']` means the
  // waypoint at index 5. An ID such as 'gone' matches no waypoint.
  const route = routeNorth(
    'road_rally',
    posts.map(([safetyData, geoSafetyItems], km) => [km, { t_uuid: `${km}`, safetyData, geoSafetyItems }]),
  )
  return route
}

/**
 * `lat` is in degrees but `east` is in metres. One factor serves for longitude too because the
 * points lie at the equator, where a degree of either is about equally long.
 */
const near = (lat: number, east = 0) => ({ lat, lng: east / M_PER_DEG })
const steward = () => createSafetyIcon('steward', near(0))
const frame = { lat: 0, lon: 0, zoom: 16 }

// Index 0 states only signal, data and number, and index 1 only a blank name, so neither is a
// post. A valid print frame alone is enough for index 3.
test('a waypoint with items or a filled record is a post, unless another one covers it', () => {
  const own = steward()
  const taken = steward()
  const route = plan(
    [{ signalStrength: 3, dataType: '4G', postNumber: '9' }],
    [{ postName: ' ' }],
    [{ postName: 'Ford', covers: ['5', 'gone', '4'] }, [own]],
    [{ printFrame: frame }],
    [{ postName: 'Covered' }],
    [undefined, [taken]],
    [{ covers: ['5'] }],
  )
  expect(collectSafetyWaypoints(route)).toMatchObject([
    { index: 2, items: [own, taken], coveredIndices: [4, 5] },
    { index: 3, items: [] },
    { index: 6, items: [taken] },
  ])
  // Both 2 and 6 cover the waypoint at 5. `coveredBy` names the first, while the items of 5 appear
  // on both pages.
  expect([2, 4, 5].map((index) => coveredBy(route.waypoints, index))).toEqual([-1, 2, 2])
  // An edit puts another record into the same list.
  route.waypoints[2] = { ...route.waypoints[2]!, safetyData: undefined }
  // The lookup is kept between calls and compares records by identity, so the replaced record must
  // bring a new walk. Post 2 stays because it still has its own item, 4 now stands for itself, and
  // 5 falls to 6.
  expect(collectSafetyWaypoints(route).map(({ index }) => index)).toEqual([2, 3, 4, 6])
  expect(coveredBy(route.waypoints, 5)).toBe(6)
})

test('a post goes by its typed number and stage, else by those of the route', () => {
  const { waypoints } = plan(
    [],
    [{ covers: ['2'] }],
    [],
    [{ postNumber: ' 7b ', stageCustomText: ' Q ' }],
    [],
  )
  // These records are changed in place, which the kept lookup cannot notice. All changes therefore
  // have to come before the first question about numbers or stages.
  const header = (index: number, t_ss_ordinal: number) =>
    (waypoints[index]!.sectionHeader = { ...getEmptySectionHeader(false), t_ss_ordinal })
  header(0, 1)
  header(2, 2)
  waypoints[1]!.show = false
  // The hidden waypoint at 1 does not raise the count, so it repeats the 1 before it. A typed
  // number is returned with its spaces, and the typed post still counts, which makes the next one
  // 4.
  expect(waypoints.map((_, index) => postNumberFor(waypoints, index))).toEqual(['1', '1', '2', ' 7b ', '4'])
  // At index 1 stage 1 is under way, but the post covers waypoint 2, where stage 2 begins, and
  // that wins.
  expect(waypoints.map((_, index) => stageTextFor(waypoints, index))).toEqual([
    'SS1',
    'SS2',
    'SS2',
    'Q',
    'SS2',
  ])
})

test('marshals are counted unless their number is stated', () => {
  const items = [steward(), createSafetyIcon('radio-car', near(0)), createSafetyIcon('post-chief', near(0))]
  // Zero does not count as a stated number, so the icons are counted, and two of these three are
  // marshals.
  expect(effectiveMarshals({ predictedMarshals: 0 }, items)).toBe(2)
  expect(effectiveMarshals({ predictedMarshals: 5 }, items)).toBe(5)
})

test('the latest area takes waypoints from other posts, with what they covered', () => {
  const route = plan([{ covers: ['1', '4'] }], [{ covers: ['3', 'deleted'] }], [], [], [])
  // Index 2 is the post itself and is left out. Waypoint 1 brings along 3, which it covered, while
  // 'deleted' matches nothing.
  const members = areaMembers(route, 2, [1, 2])
  expect(members).toEqual([1, 3])
  // Post 0 loses only '1'. Post 1 becomes a member itself, so its whole list is emptied, the
  // unmatched ID included.
  expect(releaseCovers(route, 2, members)).toEqual([
    { index: 0, covers: ['4'] },
    { index: 1, covers: [] },
  ])
})

test('a post without a set view shows the ground around it and all its items', () => {
  const around = frameBoundsFor({ lat: 0, lon: 0 }, [])
  // Without items the view reaches 150 metres to each side.
  expect(around.north * M_PER_DEG).toBeCloseTo(150)
  expect(around.west * M_PER_DEG).toBeCloseTo(-150)
  // The item lies 1000 metres north, so the northern side moves to 1000 + 150 = 1150 and the
  // others stay.
  const far = createSafetyTapeLine([near(1000 / M_PER_DEG)])
  const wide = frameBoundsFor({ lat: 0, lon: 0 }, [far])
  expect([wide.south, wide.north, wide.east].map((side) => side * M_PER_DEG)).toEqual(
    [-150, 1150, 150].map((metres) => expect.closeTo(metres, 1)),
  )
  // A frame with zoom 0 is not accepted as a set view, so the target falls back to bounds.
  const [post] = plan([{ printFrame: { ...frame, zoom: 0 } }]).waypoints
  expect(captureTargetFor(post!, [])).toHaveProperty('bounds')
  const [framed] = plan([{ printFrame: frame }]).waypoints
  expect(captureTargetFor(framed!, [])).toEqual({ frame: { ...frame, bearing: 0, pitch: 0 } })
  const route = { ...plan([]), stageGeoSafetyItems: [far, steward()] }
  expect(stageItemsBounds(plan([]))).toBeNull()
  expect(stageItemsBounds(route)!.south).toBeLessThan(0)
  // Of the two stage items, one at the frame's centre and one 1000 metres north, just one lies on
  // the ground that the frame shows.
  expect(
    itemsWithin(groundOf({ frame: { ...frame, bearing: 0, pitch: 0 } }), allPlacedItems(route)),
  ).toHaveLength(1)
})

/**
 * A block 100 metres wide and 0.001 degrees, about 111 metres, high, with its corner at the
 * origin.
 */
const ring = [near(0, 0), near(0, 100), near(0.001, 100), near(0.001, 0)]

test('the attention list names what each post, its areas and the stage still need', () => {
  const crowd = createSafetyPolygon(ring, 'safety', {
    name: 'Jump',
    spectatorArea: { barrierRequirement: 'rope' },
  })
  // A stated marshal count of 0 and a barrier of 'none' are answers, so this area must not appear
  // in the list.
  const watched = createSafetyPolygon(ring, 'safety', {
    spectatorArea: { barrierRequirement: 'none', tapingRequirement: 'ropeWrapped', predictedMarshalCount: 0 },
  })
  const complete: WaypointSafetyData = {
    postName: 'Ford',
    approachSpeed: 'F',
    spectatorsExpected: 'Y',
    predictedMarshals: 2,
    radioType: 'M',
    signalStrength: 2,
    dataType: '4G',
    printFrame: frame,
  }
  const route = plan([complete, [crowd, watched]], [{ ...complete, radioType: undefined, signalStrength: 0 }])
  const seen = (route: Route) =>
    safetyPlanChecklist(route).map(({ postNumber, postName, itemName, missing }) =>
      [postNumber, postName, itemName, ...missing.map(({ label }) => label)].filter(Boolean).join(', '),
    )
  expect(seen(route)).toEqual([
    '1, Ford, Spectator Area – Jump, no marshals inside, taping not stated',
    '2, Ford, radio, signal',
  ])
  // A marshal counts for the area in which he stands, whoever placed him.
  route.stageGeoSafetyItems = [createSafetyIcon('steward', near(0.0005, 101))]
  // The steward stands at 101 metres, one metre beyond the edge at 100, and still counts for the
  // area. Belonging to no post, he also adds the line for the stage.
  expect(seen(route)).toEqual([
    '1, Ford, Spectator Area – Jump, taping not stated',
    '2, Ford, radio, signal',
    'Stage, items attached to no post: select a post and place them again',
  ])
  // What was planned for a point of the track, or for an entry that was taken out since, is not forgotten.
  route.waypoints[1] = { ...route.waypoints[1]!, show: false }
  expect(seen(route)[1]).toBe('1, Ford, not a waypoint of the roadbook, so it does not print')
})

test('an area finds its nearest radio point', () => {
  const area = createSafetyPolygon(ring)
  const radio = (id: string, east: number) => createSafetyIcon(id, near(0.0005, east))
  const nearest = radio('radio-support', 130)
  // The radio car is only a metre away but is passed over. Of the other two, 130 is 30 metres from
  // the eastern edge and -31 is 31 metres from the western one, so distances run from the edge and
  // not from the middle.
  const found = nearestRadioPoint(area, [radio('radio-car', 101), radio('radio-mandatory', -31), nearest])
  expect(found).toMatchObject({ item: nearest, distanceM: expect.closeTo(30, 1), compass: 'E' })
  expect(nearestRadioPoint(area, [])).toBeNull()
})

test('an area is described by what is known of it', () => {
  expect(spectatorAreaLines()).toEqual([])
  expect(spectatorAreaLines(undefined, { marshals: 0 })).toEqual(['Marshals: 0'])
  const details = {
    postNumber: '4',
    predictedMarshalCount: 3,
    tapingRequirement: 'ropeWrapped',
    barrierRequirement: 'none',
    heightM: 2.5,
    radioPointDistance: 80.5,
    explanatoryNotes: ' Gate ',
  }
  // The stated 3 marshals win over the 1 counted. Distances are rounded to whole metres, 12.4 to
  // 12 and 80.5 to 81, but the height keeps its decimal.
  expect(spectatorAreaLines(details, { marshals: 1, fromRoadM: 12.4 })).toEqual([
    'Post 4',
    'Marshals: 3',
    'Taping: Rope Wrapped',
    'Barrier: None',
    'From road: 12 m',
    'Height above road: 2.5 m',
    'Nearest radio point: 81 m',
    'Gate',
  ])
})

test('a frame shows the same ground in a window of another size', () => {
  const square = { left: 204, top: 78, side: 392, width: 800, height: 600 }
  const stored = { ...frame, scale: 2, square }
  expect(frameInSquare(stored, square)).toEqual({ zoom: frame.zoom, scale: 2, offset: { x: 0, y: 0 } })
  // A side of 784 is twice 392, so the same ground needs one zoom level more, while the scale
  // halves from 2 to 1.
  const twice = { left: 10, top: 100, side: 784, width: 1000, height: 1000 }
  const { zoom, scale, offset } = frameInSquare(stored, twice)
  expect([zoom, scale]).toEqual([frame.zoom + 1, 1])
  // The middle of the square, 26 pixels above that of the map, is now 8 pixels above it and 98 to its left.
  expect(offset).toEqual({ x: -98, y: -8 + 2 * 26 })
})
