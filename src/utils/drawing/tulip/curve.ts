import { POINTS_IN_SPLINE } from '@/constants'
import type { Point } from '@/model/elements'
import { CubicSpline } from './cubicSpline'

/** The spline has no piece at its very end. */
const ALMOST_ONE = 0.999999999

/** The smooth curve through the points of a road, as a chain of short lines. */
export function roadCurve(points: readonly Point[]): Point[] {
  const knots = [0]
  for (let i = 1; i < points.length; i++) {
    const [from, to] = [points[i - 1]!, points[i]!]
    knots.push(knots[i - 1]! + Math.sqrt(Math.hypot(to.x - from.x, to.y - from.y)))
  }
  const length = knots.at(-1)!
  return generateSpline(points, length === 0 ? evenKnots(points.length) : knots.map((knot) => knot / length))
}

/** The same through the points of a distance arrow, which count as evenly spaced. */
export function arrowCurve(points: readonly Point[]): Point[] {
  return generateSpline(points, evenKnots(points.length))
}

/** The points at even steps along an arrow's curve: `count` of them between its ends. */
export function respaceArrow(points: readonly Point[], count: number): Point[] {
  const knots = evenKnots(points.length)
  const steps = Array.from({ length: count }, (_, i) => (i + 1) / (count + 1))
  return [points[0]!, ...along(points, knots, steps), points.at(-1)!]
}

function evenKnots(count: number): number[] {
  return Array.from({ length: count }, (_, i) => i / Math.max(1, count - 1))
}

function generateSpline(points: readonly Point[], knots: number[]): Point[] {
  const steps = Array.from({ length: POINTS_IN_SPLINE + 1 }, (_, i) =>
    Math.min(i / POINTS_IN_SPLINE, ALMOST_ONE),
  )
  return along(points, knots, steps)
}

function along(points: readonly Point[], knots: number[], steps: number[]): Point[] {
  // A point dragged onto its neighbour leaves two equal knots, between which there is no curve.
  const distinct = knots.map((knot, i) => i === 0 || knot > knots[i - 1]!)
  const own = <T>(list: readonly T[]) => list.filter((_, i) => distinct[i])
  const x = new CubicSpline(own(knots), own(points.map((point) => point.x)))
  const y = new CubicSpline(own(knots), own(points.map((point) => point.y)))
  return steps.map((step) => ({ x: x.interpolate(step), y: y.interpolate(step) }))
}
