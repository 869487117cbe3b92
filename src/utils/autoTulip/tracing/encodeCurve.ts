import type { Point } from '@/model/elements'
import type { EncodedCurve } from '../messages'
import {
  netTurnDeg,
  perpendicularDistance,
  simplifyPolyline,
  smoothPolyline,
  trimEndHook,
  truncateAtCorner,
} from './polyline'

/** Length of a drafted road in a tulip. */
export const DRAFTED_REACH = 55.5

// In the picture's pixels:
const SIMPLIFY_TOLERANCE = 6
/** A road that strays less from its chord is straight. */
const STRAIGHT_THRESHOLD = 8
const SMOOTH_WINDOW = 3
const CORNER_TURN_DEG = 70
const END_HOOK_MAX_TURN_DEG = 55
const MIN_NET_TURN_DEG = 10

/** A shallower bow would not be seen in print; it is deepened, but never beyond this factor. */
const MIN_BOW = 7
const MAX_BOW_BOOST = 2.5

const ORIGIN: Point = { x: 0, y: 0 }
const TINY = 1e-6

type Curve = Omit<EncodedCurve, 'typeId'>

const scaled = ({ x, y }: Point, factor: number): Point => ({ x: x * factor, y: y * factor })

/** The points from the junction on, where a road begins. */
function fromJunction(points: readonly Point[]): Point[] {
  const start = points[0] ?? ORIGIN
  return points.map(({ x, y }) => ({ x: x - start.x, y: y - start.y }))
}

/** The drawing of a road of the map: straight, or bent by one handle. */
export function encodeCurve(points: readonly Point[]): Curve {
  const smooth = smoothPolyline(fromJunction(points), SMOOTH_WINDOW)
  return curveThrough(simplifyPolyline(smooth, SIMPLIFY_TOLERANCE), smooth)
}

/** The same for the trace of a picture. It may run into another road: behind a corner, or with a hook at its end. */
export function encodeTrace(points: readonly Point[]): Curve {
  const smooth = smoothPolyline(truncateAtCorner(fromJunction(points), CORNER_TURN_DEG), SMOOTH_WINDOW)
  const simple = simplifyPolyline(smooth, SIMPLIFY_TOLERANCE)
  return curveThrough(trimEndHook(simple, END_HOOK_MAX_TURN_DEG), smooth)
}

function curveThrough(simple: readonly Point[], smooth: readonly Point[]): Curve {
  const last = simple.at(-1) ?? ORIGIN
  const length = Math.hypot(last.x, last.y)
  if (length < TINY) return { end: { x: 0, y: -DRAFTED_REACH }, handles: [] }

  const end = scaled(last, DRAFTED_REACH / length)
  const inner = simple.slice(1, -1)
  const stray = Math.max(0, ...inner.map((point) => perpendicularDistance(point, ORIGIN, last)))
  if (stray < STRAIGHT_THRESHOLD || netTurnDeg(smooth) < MIN_NET_TURN_DEG) return { end, handles: [] }
  return { end, handles: [bowHandle(end, bowOf(inner, last) * (DRAFTED_REACH / length))] }
}

/** How far the road bows out to the right of its chord; negative to the left. */
function bowOf(inner: readonly Point[], end: Point): number {
  const length = Math.hypot(end.x, end.y)
  let bow = 0
  for (const { x, y } of inner) {
    const offset = (y * end.x - x * end.y) / length
    if (Math.abs(offset) > Math.abs(bow)) bow = offset
  }
  return bow
}

/** The point in the middle of the chord, moved out by the bow. */
function bowHandle(end: Point, bow: number): Point {
  const depth = Math.abs(bow)
  const boost = depth < TINY || depth >= MIN_BOW ? 1 : Math.min(MAX_BOW_BOOST, MIN_BOW / depth)
  const offset = (bow * boost) / Math.hypot(end.x, end.y)
  return { x: end.x / 2 - end.y * offset, y: end.y / 2 + end.x * offset }
}
