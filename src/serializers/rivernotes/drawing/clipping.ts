import type { Point } from '@/model/elements'
import type { Frame } from './primitives'

type Size = Pick<Frame, 'width' | 'height'>

const between = (a: Point, b: Point, t: number): Point => ({
  x: a.x + (b.x - a.x) * t,
  y: a.y + (b.y - a.y) * t,
})

/** Which part of a straight line lies in the cell, as shares of its length. */
function segmentBoxWindow(a: Point, b: Point, { width, height }: Size): [number, number] | undefined {
  const [dx, dy] = [b.x - a.x, b.y - a.y]
  let [from, to] = [0, 1]
  const edges = [
    [-dx, a.x],
    [dx, width - a.x],
    [-dy, a.y],
    [dy, height - a.y],
  ] as const
  for (const [outward, room] of edges) {
    if (outward === 0) {
      if (room < 0) return undefined
      continue
    }
    const crossing = room / outward
    if (outward < 0) from = Math.max(from, crossing)
    else to = Math.min(to, crossing)
    if (from > to) return undefined
  }
  return [from, to]
}

/** An open line without what lies beyond the cell's edge. One that comes back stays one line. */
export function clipPolylineToBox(points: readonly Point[], size: Size): Point[] {
  const clipped: Point[] = []
  const add = (point: Point) => {
    const last = clipped.at(-1)
    if (!last || Math.hypot(point.x - last.x, point.y - last.y) > 0.01) clipped.push(point)
  }
  for (let i = 1; i < points.length; i++) {
    const [a, b] = [points[i - 1]!, points[i]!]
    const window = segmentBoxWindow(a, b, size)
    if (window) for (const t of window) add(between(a, b, t))
  }
  return clipped.length > 1 ? clipped : []
}

/** A closed shape cropped by the cell's edges. */
export function clipPolygonToBox(points: readonly Point[], { width, height }: Size): Point[] {
  const insides: ((point: Point) => number)[] = [
    ({ x }) => x,
    ({ x }) => width - x,
    ({ y }) => y,
    ({ y }) => height - y,
  ]
  return insides.reduce<Point[]>(
    (ring, inside) =>
      ring.flatMap((a, index) => {
        const b = ring[(index + 1) % ring.length]!
        const [da, db] = [inside(a), inside(b)]
        const kept = da >= 0 ? [a] : []
        return da >= 0 === db >= 0 ? kept : [...kept, between(a, b, da / (da - db))]
      }),
    [...points],
  )
}
