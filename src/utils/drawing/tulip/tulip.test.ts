/*
 * Pins down the geometry of a tulip's roads and arrows as plain coordinates, without rendering
 * anything. Tables cover the functions that map a turn, a key or a dragged end to points, and the
 * later cases chain functions: roadPoints feeds the handle and drag checks, and trackOutMarks
 * feeds boxAroundMarks. The cases share one bare track and frame, which they spread into new
 * objects and never change.
 */
import { describe, expect, it } from 'vitest'
import type { RoadElement, TrackElement } from '@/model/elements'
import { TrackColor } from '@/model/types'
import { arrowCurve, respaceArrow, roadCurve } from './curve'
import { defaultRoadOutEnd } from './frame'
import { hotKeyRoads } from './hotKeyRoads'
import { boxAroundMarks } from './marks'
import { trackOutMarks } from './trackMarks'
import { changeHandleCount, moveRoadPoint, roadPoints, snapTo } from './roads'

/**
 * The `|| 0` turns -0 into 0, which toEqual would otherwise tell apart.
 */
const round = ({ x, y }: { x: number; y: number }) => [
  Math.round(x * 100) / 100 || 0,
  Math.round(y * 100) / 100 || 0,
]
const frame = { format: 'cross_country', headingChange: 0 } as const
/**
 * With no start on the road-out, the junction falls back to the middle of the cell, here (99.5,
 * 84).
 */
const track: TrackElement = { type: 'Track', eId: 't', roadIn: {}, roadOut: {} }
const road = (fields: Partial<RoadElement>): RoadElement => ({ type: 'Road', eId: 'r', ...fields })

// At 135 degrees both offsets would be 38.89, but the downward one is capped at 35.
it.each([
  [0, [0, -55]],
  [90, [55, 0]],
  [-90, [-55, 0]],
  [135, [38.89, 35]],
  [180, [0, 35]],
])('a way out that nobody has drawn follows a turn of %i degrees, within the cell', (turn, end) => {
  expect(round(defaultRoadOutEnd(turn))).toEqual(end)
})

// (50, 18.2) lies at about 20 degrees, between the 10 and 35 where nothing snaps; a snapped end
// keeps its length, so x grows to 50.09.
it.each([
  [50, -3, [50.09, 0]],
  [50, 18.2, [50, 18.2]],
  [-30, -33, [-31.54, -31.54]],
])('a road end at %d, %d snaps to %j', (x, y, end) => {
  expect(round(snapTo({ x, y }))).toEqual(end)
})

// An empty list is a known key that adds no road; undefined is a key without meaning here.
it.each<[string, number, number[][] | undefined]>([
  ['KeyT', 90, [[-50, 0]]],
  ['KeyT', 0, []],
  [
    'KeyT',
    -170,
    [
      [-50, 0],
      [50, 0],
    ],
  ],
  ['KeyY', 30, [[-25, -43.3]]],
  ['KeyY', 100, []],
  [
    'Numpad5',
    90,
    [
      [0, -50],
      [-50, 0],
    ],
  ],
  [
    'Digit4',
    20,
    [
      [-50, 0],
      [50, 0],
    ],
  ],
  ['Numpad2', 0, []],
  ['KeyQ', 0, undefined],
])('%s at a turn of %i degrees adds %j', (code, turn, ends) => {
  expect(hotKeyRoads(code, turn)?.map(round)).toEqual(ends)
})

describe('curves', () => {
  it('run through their points, also where two coincide', () => {
    const points = [
      { x: 0, y: 0 },
      { x: 10, y: 20 },
      { x: 10, y: 20 },
      { x: 40, y: 0 },
    ]
    const curve = roadCurve(points)
    expect(curve).toHaveLength(61)
    for (const point of points)
      expect(Math.min(...curve.map(({ x, y }) => Math.hypot(x - point.x, y - point.y)))).toBeLessThan(1)
    // With no length to divide by, the knots fall back to even spacing, so no NaN arises.
    expect(roadCurve([points[0]!, points[0]!]).every(({ x, y }) => x === 0 && y === 0)).toBe(true)
  })

  it('of an arrow keep their ends when their points are spaced anew', () => {
    const points = [
      { x: 0, y: 0 },
      { x: 20, y: 30 },
      { x: 60, y: 0 },
    ]
    const more = respaceArrow(points, 2)
    expect(more.map(round)).toEqual([[0, 0], expect.any(Array), expect.any(Array), [60, 0]])
    // Two inner points sit at 1/3 and 2/3, and step 20 of 60 is that same 1/3.
    expect(more[1]).toEqual(arrowCurve(points)[20])
  })
})

describe('handles of a road', () => {
  const junction = { x: 99.5, y: 84 }

  it('are one in the middle until they are drawn, and eight at most', () => {
    const points = roadPoints(road({ end: { x: 40, y: 0 } }), 'road', track, frame)
    expect(points.map(round)).toEqual([
      [99.5, 84],
      [119.5, 84],
      [139.5, 84],
    ])
    expect(changeHandleCount(points, 1, junction)?.map(round)).toHaveLength(2)
    // An empty list means the last handle goes; null means the count is already at its limit.
    expect(changeHandleCount(points, -1, junction)).toEqual([])
    expect(changeHandleCount(Array(10).fill(junction), 1, junction)).toBeNull()
  })

  it('stay in the cell, with room for what is drawn at the end', () => {
    const points = roadPoints(track.roadOut, 'track-out', track, frame)
    const drag = (index: number, to: { x: number; y: number }) =>
      moveRoadPoint(track.roadOut, 'track-out', points, index, to, junction, 'cross_country')
    // The end is stored relative to the junction, but the track-out's start is the junction itself
    // and stays in cell units.
    expect(drag(2, { x: 500, y: -9 }).end).toEqual({ x: 199 - 16 - 99.5, y: 16 - 84 })
    expect(drag(0, { x: -9, y: 60 }).start).toEqual({ x: 5, y: 60 })
  })
})

it('ends an arrow where the frame of the row begins', () => {
  const room = { left: 0, top: 0, right: 199, bottom: 129 }
  const look = { ...frame, headingChange: 180, trackColor: TrackColor.black, defaultTrackType: 17, room }
  // The uncut tip would reach 84 + 35 + 16 = 135; precision -0.3 allows about one unit either way.
  expect(boxAroundMarks(trackOutMarks(track, look)).bottom).toBeCloseTo(129, -0.3)
  const drawn = { ...track, roadOut: { start: { x: 100, y: 60 }, end: { x: 20, y: 59 } } }
  expect(boxAroundMarks(trackOutMarks(drawn, look)).bottom).toBeLessThanOrEqual(129)
})
