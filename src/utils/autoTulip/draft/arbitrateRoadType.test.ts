/*
 * Pins down which source wins when the map and the pictures disagree about a side road's surface.
 * A table covers ordinary events, and further tests cover road rally, where unbacked dirt is left
 * out and the route's own roads lean to tarmac, and the paved road that goes on beyond a turn.
 */
import { expect, it } from 'vitest'
import { arbitrateRoadType, promoteCollinearThroughRoad, type MapArm } from './arbitrateRoadType'

const arm = (roadClass: string, typeId: number, bearing = 0, hasSurface = false): MapArm => ({
  roadClass,
  typeId: typeId as MapArm['typeId'],
  bearing,
  hasSurface,
  source: 'osm',
})

// Each row gives the map's roads, the type seen from the air, and the expected type and source.
// For the nearer path, both arms lie within 18 degrees of bearing 0 (2 and 15 off), but the path
// is passed over because a road for cars is also in reach.
it.each<[string, MapArm[], number | undefined, number, string]>([
  ['no road of the map, paved', [], 18, 18, 'satellite'],
  ['no road of the map, poor', [], 4, 4, 'none'],
  ['no road of the map, unseen', [], undefined, 6, 'none'],
  ['a main road, seen as dirt', [arm('primary', 18)], 6, 18, 'osm'],
  ['a street that looks paved', [arm('residential', 6)], 18, 18, 'satellite'],
  ['a street that looks poor', [arm('residential', 6)], 4, 4, 'satellite'],
  ['a paved street, seen as dirt', [arm('street', 18)], 6, 18, 'osm'],
  ['a paved footway', [arm('footway', 4)], 18, 18, 'satellite'],
  ['a track without a known surface', [arm('track', 4)], 18, 6, 'satellite'],
  ['a gravel road, whatever is seen', [arm('track', 6, 0, true)], 18, 6, 'osm'],
  ['a poor gravel road', [arm('track', 6, 0, true)], 4, 4, 'osm'],
  ['a sandy track', [arm('track', 4, 0, true)], 6, 4, 'osm'],
  ['the road rather than the nearer path', [arm('path', 4, 2), arm('primary', 18, -15)], 6, 18, 'osm'],
  ['18 degrees apart', [arm('primary', 18, 18)], 6, 18, 'osm'],
  ['more than 18 degrees apart', [arm('primary', 18, 18.5)], 6, 6, 'none'],
])('settles the type of a side road: %s', (_, arms, satelliteTypeId, typeId, source) => {
  // The role has no influence here, as it counts only with `paveLean`.
  const road = { bearing: 0, satelliteTypeId, role: 'no_go' } as const
  expect(arbitrateRoadType(road, arms, false)).toMatchObject({ typeId, source })
})

it('keeps road rally on tarmac', () => {
  const settle = (role: 'no_go' | 'track_out', satelliteTypeId: number, ...arms: MapArm[]) =>
    arbitrateRoadType({ bearing: 0, satelliteTypeId, role }, arms, true)
  expect(settle('no_go', 6)).toMatchObject({ suppress: true })
  // A path does not back a dirt road, so it is left out as if the map had nothing; the track two
  // lines below does back it.
  expect(settle('no_go', 6, arm('path', 4))).toMatchObject({ suppress: true })
  expect(settle('no_go', 18)).toEqual({ typeId: 18, source: 'satellite' })
  expect(settle('no_go', 6, arm('track', 6))).toMatchObject({ typeId: 6 })
  expect(settle('track_out', 6)).toMatchObject({ typeId: 18, source: 'paveLean' })
  expect(settle('track_out', 4, arm('track', 6))).toMatchObject({ typeId: 18, source: 'paveLean' })
  // A surface known to the map withstands the lean to tarmac, unlike the track before it.
  expect(settle('track_out', 18, arm('track', 6, 0, true))).toMatchObject({ typeId: 6, source: 'osm' })
})

it('carries tarmac on beyond a turn', () => {
  // The route leaves at 90, so straight on is 270: 265 is 5 degrees off and 300 exactly 30, which
  // still counts, while 235 is 35 off and keeps its type.
  const beyond = (bearing: number, typeId: 6 | 18 = 6) => promoteCollinearThroughRoad(bearing, typeId, 90, 12)
  expect([beyond(265), beyond(300), beyond(235), beyond(270, 18)]).toEqual([12, 12, 6, 18])
  expect(promoteCollinearThroughRoad(270, 4, 90, 6)).toBe(4)
})
