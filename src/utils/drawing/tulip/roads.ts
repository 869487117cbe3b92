import { MAX_HANDLES, MIN_HANDLES } from '@/constants'
import type { Point, RoadElement, RoadSegment, TrackElement } from '@/model/elements'
import type { Format } from '@/model/types'
import { roadCurve } from './curve'
import { cellSize, DEFAULT_ROAD_IN_END, defaultRoadOutEnd, junctionOf } from './frame'

/** What the geometry of track and roads depends on besides their own records. */
export interface TulipFrame {
  format: Format
  /** Degrees, positive for a turn to the right. */
  headingChange: number
}

/** One of the lines that a tulip's roads consist of. */
export type RoadPart = 'track-in' | 'track-out' | 'road'

/** The points that a road runs through, in drawing units; each but a track-in's first can be dragged. */
export function roadPoints(
  road: Pick<RoadSegment, 'start' | 'end' | 'handles'>,
  part: RoadPart,
  track: TrackElement | undefined,
  frame: TulipFrame,
): Point[] {
  const junction = junctionOf(track, frame.format)
  const start = part === 'road' && road.start ? road.start : { x: 0, y: 0 }
  const end = road.end ?? (part === 'track-in' ? DEFAULT_ROAD_IN_END : defaultRoadOutEnd(frame.headingChange))
  const stored = (road.handles ?? []).filter((handle) => handle !== null)
  const handles = stored.length ? stored : [{ x: (start.x + end.x) / 2, y: (start.y + end.y) / 2 }]
  return [start, ...handles, end].map((point) => ({ x: junction.x + point.x, y: junction.y + point.y }))
}

/** How close to the cell's edge a point may come: room for what is drawn at a road's end. */
export const END_MARGIN: Record<RoadPart, number> = { 'track-in': 5, 'track-out': 16, road: 8 }
const POINT_MARGIN = 5

/** The point itself, or where it comes back into the tulip, this far from the edge. */
function constrainToBounds({ x, y }: Point, margin: number, format: Format): Point {
  const { width, height } = cellSize('tulip', format)
  return {
    x: Math.min(Math.max(x, margin), width - margin),
    y: Math.min(Math.max(y, margin), height - margin),
  }
}

/** A road with one of its points dragged; the track-out's first point is the junction itself. */
export function moveRoadPoint<R extends RoadSegment | RoadElement>(
  road: R,
  part: RoadPart,
  points: readonly Point[],
  index: number,
  to: Point,
  junction: Point,
  format: Format,
): R {
  const last = points.length - 1
  const at = constrainToBounds(to, index === last ? END_MARGIN[part] : POINT_MARGIN, format)
  const relative = (point: Point) => ({ x: point.x - junction.x, y: point.y - junction.y })
  if (index === 0) return { ...road, start: part === 'track-out' ? at : relative(at) }
  if (index === last) return { ...road, end: relative(at) }
  return {
    ...road,
    handles: points.slice(1, last).map((point, i) => relative(i === index - 1 ? at : point)),
  }
}

/** The handles of a road that gains or loses some, spaced evenly along its curve; null when none can change. */
export function changeHandleCount(points: readonly Point[], by: number, junction: Point): Point[] | null {
  const before = points.length - 2
  const count = Math.min(MAX_HANDLES, Math.max(MIN_HANDLES, before + by))
  if (count === before) return null
  const curve = roadCurve(points)
  return Array.from({ length: count }, (_, i) => {
    const point = curve[Math.floor(((i + 1) * curve.length) / (count + 1))]!
    return { x: point.x - junction.x, y: point.y - junction.y }
  })
}

/** Draws a road's end onto a horizontal, a vertical or a diagonal when it comes close to one. */
export function snapTo(end: Point): Point {
  const angle = (Math.atan2(end.y, end.x) * 180) / Math.PI
  const off = Math.abs(angle % 45)
  if (off >= 10 && off <= 35) return end
  const snapped = (Math.round(angle / 45) * 45 * Math.PI) / 180
  const length = Math.hypot(end.x, end.y)
  return { x: Math.cos(snapped) * length, y: Math.sin(snapped) * length }
}
