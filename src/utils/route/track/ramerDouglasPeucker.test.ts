/*
 * Pins down which points survive simplification, mostly on tiny lines in plain degrees whose
 * outcome can be worked out by hand. Longer generated tracks check the length that is kept, a
 * repeated run and a very deep split.
 */
import { describe, expect, it } from 'vitest'
import { placesAlong } from './placesAlong'
import {
  findPerpendicularDistance,
  ramerDouglasPeucker,
  ramerDouglasPeuckerWaypoints,
} from './ramerDouglasPeucker'

/**
 * About 2.8 m of latitude, so that the rows with 3e-5 and 2e-5 degrees fall on either side of it.
 */
const EPSILON = 25e-6
const line = (...points: [lat: number, lon: number, show?: boolean][]) =>
  points.map(([lat, lon, show]) => ({ lat, lon, show }))
/**
 * Looks points up by identity, which tells apart the two ends of a road out and back though they
 * hold the same position.
 */
const simplified = (points: ReturnType<typeof line>, ...kept: string[]) =>
  ramerDouglasPeucker(points, EPSILON, new Set(kept)).map((point) => points.indexOf(point))

describe('simplifying a track', () => {
  // The columns are name, line, protected positions as `lat,lon` and the indices that stay. In the
  // last two rows no point lies off the endless line, so only the overshoot can split them: at 2
  // degrees from the common end, and at 1 degree beyond it.
  it.each([
    ['a point on the line goes', line([0, 0], [0, 1], [0, 2]), [], [0, 2]],
    ['a protected one stays', line([0, 0], [0, 1], [0, 2]), ['0,1'], [0, 1, 2]],
    ['3 m off the line stays', line([0, 0], [3e-5, 1], [0, 2]), [], [0, 1, 2]],
    ['2 m off the line goes', line([0, 0], [2e-5, 1], [0, 2]), [], [0, 2]],
    ['the earlier of two corners alike splits', line([0, 0], [1, 1], [1, 2], [0, 3]), [], [0, 1, 2, 3]],
    [
      'the turning point of a road out and back stays',
      line([0, 0], [1, 0], [2, 0], [1, 0], [0, 0]),
      [],
      [0, 2, 4],
    ],
    ['an overshoot on a straight stays', line([0, 0], [0, 1], [0, 3], [0, 2]), [], [0, 2, 3]],
  ])('%s', (_, points, kept, expected) => expect(simplified(points, ...kept)).toEqual(expected))

  // The shown point lies exactly on the line, so nothing but its `show` keeps it.
  it('keeps the roadbook entries of a stretch that collapses', () => {
    const points = line([0, 0], [0, 1], [0, 2, true], [0, 3])
    expect(ramerDouglasPeuckerWaypoints(points, EPSILON)).toEqual([points[0], points[2], points[3]])
  })

  it('keeps the length of a winding road, and has nothing left to take from it the second time', () => {
    const road = Array.from({ length: 400 }, (_, i) => ({ lat: 2e-4 * Math.sin(i / 6), lon: i * 2e-5 }))
    const lengthOf = (points: typeof road) => placesAlong(points).at(-1)!
    const thinned = ramerDouglasPeuckerWaypoints(road, EPSILON)
    expect(thinned.length).toBeLessThan(road.length)
    expect(lengthOf(thinned) / lengthOf(road)).toBeGreaterThan(0.99)
    expect(ramerDouglasPeuckerWaypoints(thinned, EPSILON)).toEqual(thinned)
  })

  // With a tolerance of 0 the ranges split until each point is kept; a list of open ranges bears
  // this where deep recursion could exhaust the call stack.
  it('bears a spiral that splits at every point', () => {
    const spiral = Array.from({ length: 20_000 }, (_, i) => ({
      lat: Math.sin(i / 50) * (1 + i / 1000),
      lon: Math.cos(i / 50) * (1 + i / 1000),
    }))
    expect(ramerDouglasPeucker(spiral, 0, new Set()).length).toBe(spiral.length)
  })

  // The point lies 4 degrees past the end of the level line, yet only the 1 degree across counts.
  // The second line is vertical and has no slope, so the difference in longitude, 5, is taken
  // directly.
  it('measures to the endless line', () => {
    const [p, a, b] = line([0, 5], [1, 0], [1, 1])
    expect(findPerpendicularDistance(p!, a!, b!)).toBe(1)
    expect(findPerpendicularDistance(p!, a!, { lat: 9, lon: 0 })).toBe(5)
  })
})
