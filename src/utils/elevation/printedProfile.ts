/*
 * Draws the elevation profile of a roadbook as SVG text, with the stages in colour and the
 * controls marked. generateSVG first sets room aside for title and figures, then gets one line
 * from profileLine. The extremes, the coloured segments and the feet of the control lines all come
 * from that same line, so they fit together. Each point keeps its waypoint's index through
 * thinning and smoothing, which leads back to the waypoint for the colour.
 */
import { colors, FEET_PER_METER } from '@/constants'
import type { Units, Waypoint } from '@/model/types'
import type { XmlAttributes } from '@/serializers/xml/writeXml'
import type { ProfileControlMarker } from './controlMarkers'
import type { ElevationData, ElevationStats } from './elevationData'
import { getProcessedPoints } from './processedPoints'
import {
  deduplicateClosePoints,
  extremesOf,
  plot,
  profileCurve,
  profileYAtX,
  smoothingWindow,
  smoothPoints,
  xOfDistance,
  type CurveSegment,
  type GraphArea,
  type GraphPoint,
} from './profileLine'
import { element, extremeMarkers, gridLines, svgDocument } from './svgElements'

const MARKER_ICON = 16
const LABEL = { 'font-family': 'Helvetica, sans-serif', 'font-size': 7 }

/** What the strip above the list and the printed profile are drawn from. */
export interface ElevationProfile {
  waypoints: readonly Waypoint[]
  /**
   * Must come from the same waypoints in the same order, as waypointIndex is used on both.
   */
  data: ElevationData
  /**
   * Must be calculated from the same data: the scale of both axes rests on it.
   */
  stats: ElevationStats
  markers: readonly ProfileControlMarker[]
}

export interface PrintedProfileOptions {
  width: number
  height: number
  /** The title above the graph and the figures below it. */
  includeStats?: boolean
  units: Units
  /** The icon as a PNG data URL; where there is none, its line stands alone. */
  iconDataUri(src: string): string | null | undefined
}

/** The line as it is drawn on a graph of this size. */
export function profileLine(
  { data, stats }: Pick<ElevationProfile, 'data' | 'stats'>,
  area: GraphArea,
  padding: number,
): GraphPoint[] {
  // Thinning needs x in drawing units, so it follows plotting. Smoothing comes last and averages
  // the points that are really drawn.
  const thinned = deduplicateClosePoints(plot(getProcessedPoints(data), stats, area, padding))
  const window = smoothingWindow(stats)
  // Smoothing changes y alone, and half a window at each end stays as it is. With a window of 11,
  // it starts at 23 points.
  return thinned.length > 2 * window ? smoothPoints(thinned, window) : thinned
}

export function elevationSegmentColor(waypoint: Waypoint | undefined): string {
  return waypoint?.t_baseColor === 'red' ? colors.TRACK_SPECIAL_STAGE : '#3b82f6'
}

/** Left edge of a control's icon: stages like to start and finish at the ends, where half of it would be cut off. */
export const iconLeft = (x: number, icon: number, width: number): number =>
  Math.min(Math.max(x - icon / 2, 1), width - icon - 1)

/** Such as "1,234m"; the language of the system groups the thousands. */
export function formatElevationValue(metres: number, units: Units): string {
  // Adding 0 keeps a minus sign off the zero.
  const value = Math.round(units === 'statute' ? metres * FEET_PER_METER : metres) + 0
  return `${value.toLocaleString()}${units === 'statute' ? 'ft' : 'm'}`
}

/** The profile for the printed roadbook as an SVG text; null where there is nothing to draw. */
export function generateSVG(
  profile: ElevationProfile,
  { width, height, includeStats = true, units, iconDataUri }: PrintedProfileOptions,
): string | null {
  const { waypoints, data, stats, markers } = profile
  // With title and figures, a height of 95 leaves the graph y from 16 to 67; without them, from 2
  // to 93.
  const area = {
    left: 6,
    right: width - 6,
    top: (includeStats ? 14 : 0) + 2,
    bottom: height - (includeStats ? 26 : 0) - 2,
  }
  const line = profileLine(profile, area, 0.05)
  if (line.length < 2) return null

  const controls = markers.flatMap(({ waypointIndex, src }) => {
    // Taken from the waypoint's own distance, so a control keeps its place even if its point was
    // thinned out of the line.
    const x = xOfDistance(area, stats, data.distances[waypointIndex]!)
    return controlMarker(x, width, area, profileYAtX(x, line), iconDataUri(src))
  })
  // Later elements cover earlier ones: the curve lies over the grid, and the controls over the
  // curve.
  return svgDocument(width, height, [
    element('rect', { x: 0, y: 0, width, height, fill: 'none', stroke: '#000000', 'stroke-width': 0.5 }),
    ...(includeStats ? [title(width)] : []),
    ...gridLines(area, 0.25),
    ...extremeMarkers(area, extremesOf(line)),
    ...profileCurve(line).map((part) => segment(part, waypoints)),
    ...controls,
    ...(includeStats ? figures(stats, width, height, units) : []),
  ])
}

const title = (width: number): string =>
  element(
    'text',
    {
      x: width / 2,
      y: 12,
      'font-family': 'Helvetica, sans-serif',
      'font-size': 12,
      'font-weight': 'bold',
      fill: '#333333',
      'text-anchor': 'middle',
    },
    'ELEVATION PROFILE',
  )

function segment({ from, to, bend }: CurveSegment<GraphPoint>, waypoints: readonly Waypoint[]): string {
  // The colour belongs to the point that the segment leads to, not the one it leaves.
  const stroke = elevationSegmentColor(waypoints[to.waypointIndex])
  const look = { stroke, 'stroke-width': 1.2, 'stroke-linecap': 'round' }
  // Lines of fewer than four points come without bends.
  if (!bend) return element('line', { ...ends(from.x, from.y, to.x, to.y), ...look })
  const [start, ...rest] = [from, ...bend, to].map(({ x, y }) => `${x.toFixed(2)} ${y.toFixed(2)}`)
  return element('path', {
    d: `M ${start} C ${rest.join(', ')}`,
    fill: 'none',
    ...look,
    'stroke-linejoin': 'round',
  })
}

const ends = (x1: number, y1: number, x2: number, y2: number) => ({
  x1: x1.toFixed(2),
  y1: y1.toFixed(2),
  x2: x2.toFixed(2),
  y2: y2.toFixed(2),
})

function controlMarker(
  x: number,
  width: number,
  { top, bottom }: GraphArea,
  ground: number | null,
  icon: string | null | undefined,
): string[] {
  const start = top + MARKER_ICON + 1
  // y grows downwards. Ground no lower than the line's start would turn the line upwards into the
  // icon, so it then runs to the bottom of the graph.
  const end = ground !== null && ground > start ? ground : bottom
  const line = element('line', { ...ends(x, start, x, end), stroke: '#666666', 'stroke-width': 1 })
  if (!icon) return [line]
  const size = { width: MARKER_ICON, height: MARKER_ICON }
  // Only the icon is moved in from the edges; the line stays at the control's true x.
  const place = { x: iconLeft(x, MARKER_ICON, width).toFixed(2), y: top.toFixed(2) }
  return [line, element('image', { href: icon, ...place, ...size })]
}

function figures(stats: ElevationStats, width: number, height: number, units: Units): string[] {
  const row: [label: string, x: number, anchor: string, metres: number][] = [
    ['START', 4, '', stats.startElevation],
    ['MIN', width / 4, 'middle', stats.min],
    ['ACCUMULATED', width / 2, 'middle', stats.accumulatedElevation],
    ['MAX', (3 * width) / 4, 'middle', stats.max],
    ['FINISH', width - 4, 'end', stats.finishElevation],
  ]
  // Labels stand at height - 16 and values at height - 8, both within the 26 units kept free below
  // the graph.
  return row.flatMap(([label, x, anchor, metres]) => {
    // START has no anchor: SVG text begins at its x by default.
    const anchored: XmlAttributes = anchor ? { 'text-anchor': anchor } : {}
    const value = formatElevationValue(metres, units)
    return [
      element('text', { x, y: height - 16, ...LABEL, fill: '#666666', ...anchored }, label),
      element(
        'text',
        { x, y: height - 8, ...LABEL, 'font-weight': 'bold', fill: '#000000', ...anchored },
        value,
      ),
    ]
  })
}
