/*
 * Runs made-up traces through `encodeTrace` and compares the end, which lies 55.5 from the
 * junction, and the one handle of a bent road. The shapes cover straight, degenerate, curved and
 * cornered lines.
 */
import { expect, it } from 'vitest'
import type { Point } from '@/model/elements'
import { encodeTrace } from './encodeCurve'

/** A road that leaves northward and bends east along a circle. */
const arc = (radius: number, degrees: number, count: number): Point[] =>
  Array.from({ length: count }, (_, i) => {
    const angle = ((degrees * i) / (count - 1) / 180) * Math.PI
    // Starts at (256, 256) rather than the origin, so the shift to the junction is tested too.
    return { x: 256 + radius * (1 - Math.cos(angle)), y: 256 - radius * Math.sin(angle) }
  })
/**
 * With 31 points the corner check looks 3 points either way. It sees 63 degrees at index 9 and 90
 * at index 10, so the line is cut at (0, -60) and only the northward part remains.
 */
const corner = [
  ...Array.from({ length: 11 }, (_, i) => ({ x: 0, y: -6 * i })),
  ...Array.from({ length: 20 }, (_, i) => ({ x: 6 * (i + 1), y: -60 })),
]
const hook = [
  ...Array.from({ length: 20 }, (_, i) => ({ x: 6 * i, y: 0 })),
  { x: 112, y: 9 },
  { x: 104, y: 10 },
]

// The shallow bow is about 3.65 deep once scaled, so it is deepened to 7; the quarter circle's
// 11.5 is kept. A line of no length points north.
it.each<[string, Point[], Point, Point[]]>([
  [
    'straight north',
    [
      { x: 5, y: 90 },
      { x: 5, y: 50 },
      { x: 5, y: 0 },
    ],
    { x: 0, y: -55.5 },
    [],
  ],
  [
    'too short to tell',
    [
      { x: 0, y: 0 },
      { x: 10, y: 0 },
    ],
    { x: 55.5, y: 0 },
    [],
  ],
  [
    'no length at all',
    [
      { x: 3, y: 3 },
      { x: 3, y: 3 },
    ],
    { x: 0, y: -55.5 },
    [],
  ],
  ['a quarter circle', arc(150, 90, 41), { x: 39.24, y: -39.24 }, [{ x: 11.51, y: -27.74 }]],
  ['the same of few points', arc(150, 90, 7), { x: 39.24, y: -39.24 }, [{ x: 11.49, y: -27.75 }]],
  ['a shallow bow, deepened', arc(400, 30, 41), { x: 14.36, y: -53.61 }, [{ x: 0.42, y: -28.62 }]],
  ['cut at a corner', corner, { x: 0, y: -55.5 }, []],
])('draws a road: %s', (_, points, end, handles) => {
  const near = ({ x, y }: Point) => ({ x: expect.closeTo(x, 2), y: expect.closeTo(y, 2) })
  expect(encodeTrace(points)).toEqual({ end: near(end), handles: handles.map(near) })
})

it('leaves out a hook at the end', () => {
  const { end, handles } = encodeTrace(hook)
  expect(handles).toEqual([])
  // In radians, so the end may stray less than 6 degrees from due east.
  expect(Math.abs(Math.atan2(end.y, end.x))).toBeLessThan(0.1)
})
