/*
 * Draws a route's elevation profile as a small self-contained SVG. The waypoints become columns of
 * data, from which come both the figures for the scale and at most MAX_POINTS points. These are
 * plotted, thinned, smoothed if there are enough of them, and written as one black line over the
 * grid and the markers of the extremes.
 */
import type { Waypoint } from '@/model/types'
import { calculateElevationStats, extractElevationData, isUsable, type ElevationData } from './elevationData'
import {
  deduplicateClosePoints,
  extremesOf,
  plot,
  profileCurve,
  smoothingWindow,
  smoothPoints,
  type GraphPoint,
  type ProfilePoint,
} from './profileLine'
import { element, extremeMarkers, gridLines, svgDocument } from './svgElements'

const MAX_POINTS = 300

/** The profile graph that GPX files carry for rally devices; null where there is nothing to draw. */
export function generateElevationProfileSVG(
  waypoints: readonly Waypoint[],
  width = 400,
  height = 100,
): string | null {
  const data = extractElevationData(waypoints)
  const stats = calculateElevationStats(data)
  const points = pointsToDraw(data)
  // Figures exist from one usable point on, but a line needs two.
  if (!stats || points.length < 2) return null

  const area = { left: 6, right: width - 6, top: 12, bottom: height - 12 }
  const thinned = deduplicateClosePoints(plot(points, stats, area, 0.05))
  const window = smoothingWindow(stats)
  // A window of 11 needs at least 24 points; a shorter line would be flattened too much or hardly
  // touched.
  const line = thinned.length > 2 * window + 1 ? smoothPoints(thinned, window) : thinned
  const frame = { x: 0, y: 0, width, height }
  return svgDocument(width, height, [
    element('rect', { ...frame, fill: '#ffffff' }),
    ...gridLines(area, 0.5),
    ...extremeMarkers(area, extremesOf(line)),
    curve(line),
    element('rect', { ...frame, fill: 'none', stroke: '#000000', 'stroke-width': 0.5 }),
  ])
}

function pointsToDraw({ distances, elevations }: ElevationData): ProfilePoint[] {
  const usable = [...elevations.keys()].filter((index) => isUsable(elevations[index]!))
  const count = Math.min(usable.length, MAX_POINTS)
  return Array.from({ length: count }, (_, i) => {
    // Even steps that keep both ends: of 599 usable points every second one is taken, from 0 to
    // 598.
    const index = usable[count < MAX_POINTS ? i : Math.round((i * (usable.length - 1)) / (MAX_POINTS - 1))]!
    return { distance: distances[index]!, elevation: elevations[index]!, waypointIndex: index }
  })
}

function curve(points: readonly GraphPoint[]): string {
  const place = ({ x, y }: { x: number; y: number }, between: string) =>
    `${x.toFixed(2)}${between}${y.toFixed(2)}`
  const look = { fill: 'none', stroke: '#000000', 'stroke-width': 1 }
  if (points.length < 4)
    return element('polyline', { points: points.map((point) => place(point, ',')).join(' '), ...look })
  // From four points on profileCurve gives each segment a bend, which the check above makes sure
  // of.
  const bends = profileCurve(points).map(
    ({ bend, to }) => ` C ${[...bend!, to].map((point) => place(point, ' ')).join(', ')}`,
  )
  return element('path', { d: `M ${place(points[0]!, ' ')}${bends.join('')}`, ...look })
}
