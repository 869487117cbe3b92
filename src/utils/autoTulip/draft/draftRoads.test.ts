import { expect, it } from 'vitest'
import type { Point } from '@/model/elements'
import { angularDiff, bearingOf, directionOf } from '../bearings'
import { readJunction } from '../junction/junction'
import { routeAround } from '../junction/routeAround'
import type { NoGoDetectResult } from '../noGoDetection'
import { positionOf } from '../roads/northUp'
import type { OSMRoad } from '../roads/overpassService'
import { draftRoads } from './draftRoads'

const position = { lat: 45.1, lon: 7.1 }
type Place = [east: number, north: number]

const at = ([east, north]: Place) => positionOf({ x: east, y: -north }, position)
const way = (tags: string, ...places: Place[]): OSMRoad => ({
  id: 1,
  tags: Object.fromEntries(`highway=${tags}`.split(' ').map((tag) => tag.split('='))) as OSMRoad['tags'],
  geometry: places.map(at),
})
/** A place at a distance from the waypoint. */
const out = (bearing: number, meters = 200): Place => {
  const { x, y } = directionOf(bearing)
  return [x * meters, -y * meters]
}
const HERE: Place = [0, 0]
const ring = (center: Place, radius: number, parts: number): OSMRoad[] => {
  const places = Array.from({ length: 25 }, (_, i): Place => {
    const [x, y] = out(i * 15, radius)
    return [center[0] + x, center[1] + y]
  })
  return Array.from({ length: parts }, (_, i) =>
    way('primary junction=roundabout', ...places.slice((i * 24) / parts, ((i + 1) * 24) / parts + 1)),
  )
}

interface Crossing {
  roads: OSMRoad[]
  route: [before: Place[], after: Place[]]
  /** In the tulip: degrees clockwise from the direction of arrival, and the type. */
  sideRoads: [direction: number, typeId: number][]
  ahead: number
  detected?: NoGoDetectResult
}

const north: Crossing['route'] = [[out(180)], [out(0)]]
const main = way('primary', out(180), HERE, out(0))
const tarmac = 18
const track = 6

const crossings: Record<string, Crossing> = {
  'no junction': { roads: [main], route: north, sideRoads: [], ahead: 0 },
  'a side road to the right': {
    roads: [main, way('track', HERE, out(90))],
    route: north,
    sideRoads: [[90, track]],
    ahead: 0,
  },
  'arriving on the foot of a T': {
    roads: [main, way('track', HERE, out(270))],
    route: [[out(270)], [out(180)]],
    sideRoads: [[-90, tarmac]],
    ahead: 90,
  },
  'a fork, its branches 25 degrees apart': {
    roads: [way('track', out(180), HERE), way('track', HERE, out(348)), way('track', HERE, out(13))],
    route: [[out(180)], [out(13)]],
    sideRoads: [[-12, track]],
    ahead: 13,
  },
  'a crossroads without a point at its middle': {
    roads: [way('primary', out(180), out(0)), way('secondary', out(80), out(260))],
    route: north,
    sideRoads: [
      [80, tarmac],
      [260, tarmac],
    ],
    ahead: 0,
  },
  'a staggered crossing': {
    roads: [
      way('primary', out(180), HERE),
      way('primary', HERE, out(0, 14)),
      way('primary', out(0, 14), out(0)),
      way('track', HERE, out(270)),
      way('track', out(0, 14), [200, 14]),
    ],
    route: north,
    sideRoads: [
      [270, track],
      [90, track],
    ],
    ahead: 0,
  },
  'a waypoint placed beside the junction': {
    roads: [main, way('tertiary', HERE, out(90))].map((road) => ({
      ...road,
      geometry: road.geometry.map(({ lat, lon }) => ({ lat: lat - 7e-5, lon: lon - 4e-5 })),
    })),
    route: north,
    sideRoads: [[90, tarmac]],
    ahead: 0,
  },
  'a dual carriageway ahead': {
    roads: [
      way('unclassified', out(180), HERE),
      way('trunk', out(270), HERE, out(90)),
      way('unclassified', HERE, out(0, 15)),
      way('trunk', [200, 15], out(0, 15), [-200, 15]),
      way('unclassified', out(0, 15), out(0)),
    ],
    route: [[out(180)], [out(90)]],
    sideRoads: [
      [270, 12],
      [0, track],
    ],
    ahead: 90,
  },
  'a bridge over the road': {
    roads: [main, way('motorway bridge=yes layer=1', out(250), out(70)), way('track', HERE, out(320))],
    route: north,
    sideRoads: [[320, track]],
    ahead: 0,
  },
  'a bridge over the road, in the picture too': {
    roads: [main, way('motorway bridge=yes layer=1', out(250), out(70))],
    route: north,
    sideRoads: [],
    ahead: 0,
    detected: {
      curves: [70, 250].map((bearing) => ({
        end: { x: directionOf(bearing).x * 55.5, y: directionOf(bearing).y * 55.5 },
        handles: [],
        typeId: 18,
      })),
      trackOut: null,
    },
  },
  'a track beside the road': {
    roads: [main, way('track', [12, -200], [12, 200]), way('path', HERE, out(90))],
    route: north,
    sideRoads: [],
    ahead: 0,
  },
  'a road that the map lacks': {
    roads: [main],
    route: north,
    sideRoads: [[100, track]],
    ahead: 0,
    detected: { curves: [{ end: { x: 54.7, y: 9.6 }, handles: [], typeId: 6 }], trackOut: null },
  },
  'a turn back': {
    roads: [main, way('track', HERE, out(90))],
    route: [[out(180)], [out(180)]],
    sideRoads: [
      [0, tarmac],
      [90, track],
    ],
    ahead: 180,
  },
  'a small roundabout': {
    roads: [
      ...ring([0, 12], 12, 1),
      ...[180, 0].map((bearing) => way('primary', [0, 12 + out(bearing, 12)[1]], [0, 12 + out(bearing)[1]])),
      way('secondary', [12, 12], [200, 12]),
      way('track', [-12, 12], [-200, 12]),
    ],
    route: [
      [out(180)],
      [
        [9, 4],
        [12, 12],
        [60, 12],
      ],
    ],
    sideRoads: [
      [0, tarmac],
      [270, track],
    ],
    ahead: 90,
  },
  'a large roundabout in pieces, with split lanes': {
    roads: [
      ...ring([0, 30], 30, 4),
      way('primary', [-6, 0.6], [0, -30], [0, -200]),
      way('primary', [6, 0.6], [0, -30]),
      way('primary', [-6, 59.4], [0, 90], [0, 200]),
      way('primary', [6, 59.4], [0, 90]),
      way('tertiary', [-30, 30], [-200, 30]),
    ],
    route: [
      [out(180)],
      [
        [21, 9],
        [30, 30],
        [21, 51],
        [0, 90],
        [0, 200],
      ],
    ],
    sideRoads: [[270, tarmac]],
    ahead: 0,
  },
}

it.each(Object.entries(crossings))('drafts %s', async (_, { roads, route, sideRoads, ahead, detected }) => {
  const points = [...route[0].toReversed(), HERE, ...route[1]].map(at)
  const junction = await readJunction(
    { ways: roads, tileRoads: [] },
    position,
    routeAround(points, route[0].length),
    false,
    // The roads as they lie around the asked place.
    async () => roads,
  )
  const draft = draftRoads(junction, detected, false)
  const inTulip = (point: Point) => bearingOf(point) - draft.heading
  const near = (direction: number) => ({
    asymmetricMatch: (found: unknown) => angularDiff(found as number, direction) < 4,
  })
  const drawn = draft.sideRoads.map(({ end, typeId }) => [inTulip(end), typeId])
  expect(drawn).toHaveLength(sideRoads.length)
  expect(drawn).toEqual(
    expect.arrayContaining(sideRoads.map(([direction, typeId]) => [near(direction), typeId])),
  )
  expect(inTulip(draft.trackOut!.end)).toEqual(near(ahead))
})
