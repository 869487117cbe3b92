import type { Point } from '@/model/elements'
import { distanceBetween } from '../junction/paths'

/** Shorter lines are neither smoothed nor cut. */
const MIN_POINTS_TO_SMOOTH = 8

const headingOf = (from: Point, to: Point): number => Math.atan2(to.y - from.y, to.x - from.x)

/** The angle between two headings in radians, 0 to 180 degrees. */
function turnBetween(a: number, b: number): number {
  const degrees = Math.abs(((b - a) * 180) / Math.PI) % 360
  return Math.min(degrees, 360 - degrees)
}

/** Distance from the endless line through a and b, or from a where they are one point. */
export function perpendicularDistance(p: Point, a: Point, b: Point): number {
  const length = distanceBetween(a, b)
  if (!length) return distanceBetween(a, p)
  return Math.abs((b.x - a.x) * (a.y - p.y) - (a.x - p.x) * (b.y - a.y)) / length
}

/** Keeps the points that the line needs to hold its shape within a tolerance. */
export function simplifyPolyline(points: readonly Point[], tolerance: number): Point[] {
  const [first, last] = [points[0], points.at(-1)]
  if (points.length < 3 || !first || !last) return [...points]
  let farthest = 0
  let greatest = tolerance
  for (let i = 1; i < points.length - 1; i++) {
    const distance = perpendicularDistance(points[i]!, first, last)
    if (distance <= greatest) continue
    greatest = distance
    farthest = i
  }
  if (!farthest) return [first, last]
  const before = simplifyPolyline(points.slice(0, farthest + 1), tolerance)
  return [...before.slice(0, -1), ...simplifyPolyline(points.slice(farthest), tolerance)]
}

/** The line up to its first corner: beyond it another road begins. */
export function truncateAtCorner(points: readonly Point[], cornerTurnDeg: number): Point[] {
  if (points.length < MIN_POINTS_TO_SMOOTH || cornerTurnDeg <= 0) return [...points]
  const reach = Math.max(2, Math.floor(points.length / 8))
  for (let i = reach; i + reach < points.length; i++) {
    const here = points[i]!
    const turn = turnBetween(headingOf(points[i - reach]!, here), headingOf(here, points[i + reach]!))
    if (turn > cornerTurnDeg) return points.slice(0, i + 1)
  }
  return [...points]
}

/** Each inner point becomes the mean of those around it. */
export function smoothPolyline(points: readonly Point[], window: number): Point[] {
  if (points.length < MIN_POINTS_TO_SMOOTH || window < 2) return [...points]
  const half = Math.max(1, Math.floor(window / 2))
  return points.map((point, i) => {
    if (i === 0 || i === points.length - 1) return point
    const around = points.slice(Math.max(0, i - half), i + half + 1)
    return {
      x: around.reduce((sum, { x }) => sum + x, 0) / around.length,
      y: around.reduce((sum, { y }) => sum + y, 0) / around.length,
    }
  })
}

/** Takes off ends that turn away sharply: there the trace had run into something else. */
export function trimEndHook(points: readonly Point[], maxTurnDeg: number): Point[] {
  const trimmed = [...points]
  if (maxTurnDeg <= 0 || maxTurnDeg >= 180) return trimmed
  while (trimmed.length >= 3) {
    const [a, b, c] = trimmed.slice(-3) as [Point, Point, Point]
    const isShort = distanceBetween(a, b) < 1e-9 || distanceBetween(b, c) < 1e-9
    if (!isShort && turnBetween(headingOf(a, b), headingOf(b, c)) <= maxTurnDeg) break
    trimmed.pop()
  }
  return trimmed
}

/** How much the line's last third turns away from its first, in degrees. */
export function netTurnDeg(points: readonly Point[]): number {
  if (points.length < 4) return 0
  const third = Math.max(1, Math.floor(points.length / 3))
  const [start, afterStart] = [points[0]!, points[third]!]
  const [beforeEnd, end] = [points.at(-1 - third)!, points.at(-1)!]
  if (!distanceBetween(start, afterStart) || !distanceBetween(beforeEnd, end)) return 0
  return turnBetween(headingOf(start, afterStart), headingOf(beforeEnd, end))
}
