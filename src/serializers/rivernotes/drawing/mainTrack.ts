import type { Point } from '@/model/elements'
import { hasSymbol, isDistanceTick, isMainTrackStroke, strokeTypeId } from './classify'
import { clipPolylineToBox } from './clipping'
import { canvasPoints, TULIP_FRAME, type DrawnPrimitive } from './primitives'

/** The track through the junction. All its points but `start`, the junction itself, are relative to that. */
export interface DrawnTrack {
  sourceIndex: number
  start: Point
  roadInHandles: Point[]
  /** Absent when the drawing has no way in. */
  roadInEnd?: Point
  roadOutHandles: Point[]
  roadOutEnd: Point
  roadInTypeId: number
  roadOutTypeId: number
}

/** The strokes of the route, joined from the way in to the arrow. */
interface MainChain {
  points: Point[]
  entryTypeId: number
  exitTypeId: number
  /** Where the first stroke meets the others. */
  articulation: Point
}

/** Wider gaps between two strokes are bridged. */
const JUNCTION_MERGE_MAX = 12
/** The program's arrow head reaches so far beyond the road's end. */
const VL_ARROW_HEAD_LENGTH = 16
const TICK_MAX_LENGTH = 40
const MIN_ROAD_LENGTH = 4
const ROAD_IN_MAX_HANDLES = 4
const ROAD_OUT_MAX_HANDLES = 8
const DUPLICATE_POINT_EPS = 0.25
const BACKTRACK_RADIUS = 14

const apart = (a: Point, b: Point) => Math.hypot(b.x - a.x, b.y - a.y)
const minus = (a: Point, b: Point): Point => ({ x: a.x - b.x, y: a.y - b.y })

interface Stroke {
  points: Point[]
  typeId: number
  hasArrow: boolean
}

function trackStroke(primitive: DrawnPrimitive): Stroke[] {
  const { element } = primitive
  const points = clipPolylineToBox(canvasPoints(primitive, TULIP_FRAME), TULIP_FRAME)
  if (points.length < 2) return []
  const startsWithArrow = hasSymbol(element, 'start', 'arrow')
  return [
    {
      points: startsWithArrow ? points.reverse() : points,
      typeId: strokeTypeId(element),
      hasArrow: startsWithArrow || hasSymbol(element, 'end', 'arrow'),
    },
  ]
}

/** The stroke that leaves the drawing: the one with the arrow, else the one that reaches highest. */
function exitStroke(strokes: readonly Stroke[]): Stroke {
  const arrow = strokes.find(({ hasArrow }) => hasArrow)
  if (arrow) return arrow
  const top = ({ points }: Stroke) => Math.min(points[0]!.y, points.at(-1)!.y)
  const highest = strokes.reduce((best, stroke) => (top(stroke) < top(best) ? stroke : best))
  if (top(highest) < highest.points.at(-1)!.y) highest.points.reverse()
  return highest
}

function buildMainChain(primitives: readonly DrawnPrimitive[]): MainChain | undefined {
  const strokes = primitives.flatMap(trackStroke)
  if (!strokes.length) return undefined
  const exit = exitStroke(strokes)
  const chain: MainChain = {
    points: exit.points,
    entryTypeId: exit.typeId,
    exitTypeId: exit.typeId,
    articulation: exit.points[0]!,
  }
  const rest = strokes.filter((stroke) => stroke !== exit)
  while (rest.length) {
    const [first, ...others] = chain.points
    const ends = rest.flatMap((stroke) => [
      { stroke, gap: apart(stroke.points.at(-1)!, first!), points: stroke.points },
      { stroke, gap: apart(stroke.points[0]!, first!), points: stroke.points.toReversed() },
    ])
    const next = ends.reduce((best, end) => (end.gap < best.gap ? end : best))
    rest.splice(rest.indexOf(next.stroke), 1)
    chain.articulation = next.points.at(-1)!
    chain.points = [...next.points, ...(next.gap <= JUNCTION_MERGE_MAX ? others : chain.points)]
    chain.entryTypeId = next.stroke.typeId
  }
  chain.points = trimChainForArrowhead(chain.points)
  return chain
}

/** Pulls the road's end in until its arrow head stays in the tulip. */
function trimChainForArrowhead(chain: readonly Point[]): Point[] {
  const points = [...chain]
  while (points.length > 1) {
    const [from, end] = [points.at(-2)!, points.at(-1)!]
    const length = apart(from, end)
    if (length < 0.01) {
      points.splice(-2, 1)
      continue
    }
    const along = { x: (end.x - from.x) / length, y: (end.y - from.y) / length }
    const excess = excessOfArrow(end, along)
    if (excess <= 0.01) break
    points.pop()
    if (excess >= length) continue
    points.push({ x: end.x - along.x * excess, y: end.y - along.y * excess })
    break
  }
  return points
}

/** How far an arrow head at this end reaches out of the tulip, measured along the road. */
function excessOfArrow(end: Point, along: Point): number {
  const { width, height } = TULIP_FRAME
  const beyond = (at: number, step: number, room: number) => {
    const tip = at + step * VL_ARROW_HEAD_LENGTH
    if (step < 0) return tip / step
    return step > 0 ? (tip - room) / step : 0
  }
  return Math.max(0, beyond(end.x, along.x, width), beyond(end.y, along.y, height))
}

/** The place on a chain that is nearest to a point: its position, its stretch and how far along that. */
function nearestOnChain(points: readonly Point[], to: Point): { point: Point; segment: number; t: number } {
  let nearest = { point: points[0]!, segment: 0, t: 0 }
  let least = Infinity
  for (let segment = 0; segment < points.length - 1; segment++) {
    const [a, b] = [points[segment]!, points[segment + 1]!]
    const { x: dx, y: dy } = minus(b, a)
    const square = dx * dx + dy * dy
    const t = square ? Math.min(1, Math.max(0, ((to.x - a.x) * dx + (to.y - a.y) * dy) / square)) : 0
    const point = { x: a.x + dx * t, y: a.y + dy * t }
    const distance = apart(point, to)
    if (distance >= least) continue
    least = distance
    nearest = { point, segment, t }
  }
  return nearest
}

/** Takes out the points right behind the junction that lead backwards: the curve would make a loop of them. */
function trimLeadingBacktrack(points: readonly Point[]): Point[] {
  const [first, ...others] = points
  const last = others.pop()
  if (!first || !last || apart(first, last) < 1e-6) return [...points]
  const forward = minus(last, first)
  const isBack = (point: Point) => {
    const { x, y } = minus(point, first)
    return x * forward.x + y * forward.y < 0 && apart(point, first) < BACKTRACK_RADIUS
  }
  const from = others.findIndex((point) => !isBack(point))
  return [first, ...(from < 0 ? [] : others.slice(from)), last]
}

/** The points between a road's ends, thinned out to as many as it takes. */
export function interiorHandles(points: readonly Point[], maximum: number): Point[] {
  const distinct: Point[] = []
  for (const point of points)
    if (!distinct.length || apart(distinct.at(-1)!, point) >= DUPLICATE_POINT_EPS) distinct.push(point)
  const inner = distinct.slice(1, -1)
  if (inner.length <= maximum) return inner
  return Array.from(
    { length: maximum },
    (_, i) => inner[Math.floor(((i + 1) * inner.length) / (maximum + 1))]!,
  )
}

function buildDrawnTrack(chain: MainChain, hint: Point, sourceIndex: number): DrawnTrack {
  const { points } = chain
  const { point: start, segment, t } = nearestOnChain(points, hint)
  const entry = [...points.slice(0, segment + 1), ...(t > 0.001 ? [start] : [])]
  const behind = points.slice(segment + 1)
  const exit = trimLeadingBacktrack(t < 0.999 || behind.length < 2 ? [start, ...behind] : behind)
  const relative = (list: readonly Point[]) => list.map((point) => minus(point, start))
  const hasRoadIn = apart(points[0]!, start) >= MIN_ROAD_LENGTH
  return {
    sourceIndex,
    start,
    roadInHandles: hasRoadIn ? relative(interiorHandles(entry.toReversed(), ROAD_IN_MAX_HANDLES)) : [],
    roadInEnd: hasRoadIn ? minus(points[0]!, start) : undefined,
    roadOutHandles: relative(interiorHandles(exit, ROAD_OUT_MAX_HANDLES)),
    roadOutEnd: minus(exit.at(-1)!, start),
    roadInTypeId: chain.entryTypeId,
    roadOutTypeId: chain.exitTypeId,
  }
}

interface Tick {
  attached: Point
  free: Point
}

/** The thin line that touches the track at the waypoint. */
function tickAt(stubs: readonly DrawnPrimitive[], chain: readonly Point[]): Tick | undefined {
  const away = (point: Point) => apart(nearestOnChain(chain, point).point, point)
  const ticks = stubs.map((stub): Tick => {
    const points = canvasPoints(stub, TULIP_FRAME)
    const [from, to] = [points[0]!, points.at(-1)!]
    const isAttachedFirst = hasSymbol(stub.element, 'end', 'ball')
      ? true
      : hasSymbol(stub.element, 'start', 'ball')
        ? false
        : away(from) <= away(to)
    return isAttachedFirst ? { attached: from, free: to } : { attached: to, free: from }
  })
  return ticks.length
    ? ticks.reduce((best, tick) => (away(tick.attached) < away(best.attached) ? tick : best))
    : undefined
}

/** Whole degrees clockwise from up. */
function tickAngle({ attached, free }: Tick): number {
  const degrees = (Math.atan2(free.x - attached.x, attached.y - free.y) * 180) / Math.PI
  return Math.round((degrees + 360) % 360)
}

/** True for a distance tick, and for what looks like one: the program draws its own. */
export function isTickStub(primitive: DrawnPrimitive): boolean {
  if (!isDistanceTick(primitive.element)) return false
  const points = canvasPoints(primitive, TULIP_FRAME)
  return points.length > 1 && apart(points[0]!, points.at(-1)!) <= TICK_MAX_LENGTH
}

/** Finds the driven route in a tulip, and by its distance tick where on it the waypoint lies. */
export function findMainTrack(
  primitives: readonly DrawnPrimitive[],
  stubs: readonly DrawnPrimitive[],
): { track?: DrawnTrack; tickAngleDeg?: number } {
  const strokes = primitives.filter(({ element }) => isMainTrackStroke(element))
  const chain = buildMainChain(strokes)
  if (!chain || chain.points.length < 2) return {}
  const tick = tickAt(stubs, chain.points)
  const track = buildDrawnTrack(chain, tick?.attached ?? chain.articulation, strokes[0]!.sourceIndex)
  const isUsable = Math.hypot(track.roadOutEnd.x, track.roadOutEnd.y) >= MIN_ROAD_LENGTH
  return { track: isUsable ? track : undefined, tickAngleDeg: tick && tickAngle(tick) }
}
