import type { Point } from '@/model/elements'
import { bearingOf } from '../bearings'
import { distanceToLine } from '../roads/northUp'

export const distanceBetween = (a: Point, b: Point): number => Math.hypot(b.x - a.x, b.y - a.y)

/** A map gives a point that roads share the same position in each of them; vector tiles round it. */
export const isSamePlace = (a: Point, b: Point): boolean => distanceBetween(a, b) < 0.1

export const pathLength = (path: readonly Point[]): number =>
  path.reduce((sum, point, i) => (i ? sum + distanceBetween(path[i - 1]!, point) : 0), 0)

/** Points at even steps along a path, from its start as far as it goes and no farther than the reach. */
export function pointsAlong(path: readonly Point[], step: number, reach: number): Point[] {
  const points = path.slice(0, 1)
  if (!(step > 0)) return points
  let left = step
  for (let i = 1; i < path.length; i++) {
    const [from, to] = [path[i - 1]!, path[i]!]
    const length = distanceBetween(from, to)
    let done = 0
    while (length - done >= left) {
      done += left
      if (points.length * step > reach) return points
      points.push({
        x: from.x + ((to.x - from.x) * done) / length,
        y: from.y + ((to.y - from.y) * done) / length,
      })
      left = step
    }
    left -= length - done
  }
  return points
}

/** Where a path is after a distance, or its end. */
export const placeAfter = (path: readonly Point[], distance: number): Point | undefined =>
  pointsAlong(path, distance, distance)[1] ?? path.at(-1)

/** The direction from a path's start to where it is after a distance, or to its end. */
export function bearingAfter(path: readonly Point[], distance: number): number | undefined {
  const start = path[0]
  const target = placeAfter(path, distance)
  if (!start || !target || distanceBetween(start, target) < 0.01) return undefined
  return bearingOf({ x: target.x - start.x, y: target.y - start.y })
}

/** How far two paths lie apart, on average, as far as both go. */
export function meanGap(a: readonly Point[], b: readonly Point[], reach: number): number {
  const places = [a, b].map((path) => pointsAlong(path, 5, reach))
  const count = Math.min(...places.map(({ length }) => length))
  if (count < 2) return Infinity
  const [one, other] = places.map((path) => path.slice(0, count)) as [Point[], Point[]]
  const gaps = [
    ...one.map((place) => distanceToLine(other, place)),
    ...other.map((place) => distanceToLine(one, place)),
  ]
  return gaps.reduce((sum, gap) => sum + gap, 0) / gaps.length
}
