import type { ElevationStats } from './elevationData'

export interface ProfilePoint {
  /** Kilometres along the track. */
  distance: number
  /** Metres. */
  elevation: number
  waypointIndex: number
}

/** Where a graph lies in its picture; y grows downwards. */
export interface GraphArea {
  left: number
  right: number
  top: number
  bottom: number
}

export interface GraphPoint {
  x: number
  y: number
  waypointIndex: number
}

/** Least distance between two points of a drawn line. */
const MIN_SPACING = 2

export function xOfDistance({ left, right }: GraphArea, { totalDistance }: ElevationStats, distance: number) {
  return left + (distance * (right - left)) / (totalDistance || 1)
}

/** Brings profile points onto a graph; `padding` is the share of the height range left free at both ends. */
export function plot(
  points: readonly ProfilePoint[],
  stats: ElevationStats,
  area: GraphArea,
  padding: number,
): GraphPoint[] {
  const pad = (stats.max - stats.min) * padding
  const highest = stats.max + pad
  const range = highest - (stats.min - pad)
  const scale = range > 0 ? (area.bottom - area.top) / range : 1
  return points.map(({ distance, elevation, waypointIndex }) => ({
    x: xOfDistance(area, stats, distance),
    y: area.top + (highest - elevation) * scale,
    waypointIndex,
  }))
}

/** Leaves out points that stand too close to the one before; the last one always stays. */
export function deduplicateClosePoints<P extends { x: number }>(points: readonly P[]): P[] {
  const kept: P[] = []
  points.forEach((point, index) => {
    if (!kept.length || point.x - kept.at(-1)!.x >= MIN_SPACING) kept.push(point)
    else if (index === points.length - 1) kept[kept.length - 1] = point
  })
  return kept
}

/** How many points are averaged: flat country shows the noise of the measurements most. */
export function smoothingWindow({ min, max }: ElevationStats): number {
  const range = max - min
  if (range < 100) return 11
  if (range < 300) return 9
  return range < 500 ? 7 : 5
}

export function smoothPoints<P extends { y: number }>(points: readonly P[], window: number): P[] {
  const reach = Math.floor(window / 2)
  return points.map((point, index) => {
    if (index < reach || index >= points.length - reach) return point
    let sum = 0
    for (let i = index - reach; i <= index + reach; i++) sum += points[i]!.y
    return { ...point, y: sum / (2 * reach + 1) }
  })
}

/** The highest and the lowest point of a drawn line, the first of equal ones. */
export function extremesOf<P extends { y: number }>(points: readonly P[]): { highest: P; lowest: P } {
  let highest = points[0]!
  let lowest = highest
  for (const point of points) {
    if (point.y < highest.y) highest = point
    if (point.y > lowest.y) lowest = point
  }
  return { highest, lowest }
}

interface Position {
  x: number
  y: number
}

export interface CurveSegment<P> {
  from: P
  to: P
  /** Control points of the Bézier curve between both; none on a straight line. */
  bend?: [Position, Position]
}

/** The line through the points: a smooth curve that never runs backwards, or straight where it has few points. */
export function profileCurve<P extends Position>(points: readonly P[]): CurveSegment<P>[] {
  return points.slice(1).map((to, i) => {
    const from = points[i]!
    if (points.length < 4) return { from, to }
    const before = points[i - 1] ?? from
    const after = points[i + 2] ?? to
    const within = (x: number) => Math.min(Math.max(x, from.x), to.x)
    return {
      from,
      to,
      bend: [
        { x: within(from.x + (to.x - before.x) * 0.5), y: from.y + (to.y - before.y) * 0.5 },
        { x: within(to.x - (after.x - from.x) * 0.5), y: to.y - (after.y - from.y) * 0.5 },
      ],
    }
  })
}

/** Height of the straight lines between the points; null where there is no point. */
export function profileYAtX(x: number, points: readonly Position[]): number | null {
  const next = points.findIndex((point) => point.x >= x)
  if (next < 0) return points.at(-1)?.y ?? null
  const to = points[next]!
  const from = points[next - 1] ?? to
  return to.x === from.x ? from.y : from.y + ((to.y - from.y) * (x - from.x)) / (to.x - from.x)
}
