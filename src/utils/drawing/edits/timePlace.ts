import { tulipWidthFor } from '@/formatGeometry'
import type { LayeredElement, Point } from '@/model/elements'
import type { Format, Waypoint } from '@/model/types'
import { roadOutEnd } from '../tulip/frame'

const TIME = '${tsd}'
const IN_ROAD_RALLY = { x: 44, y: 12 }
const FOOT = 100
const HALF_WIDTH = 40
/** Around a neutralisation. */
const FRAME = 7
/** How far down the way out of a junction may lead above a text at the foot of the tulip. */
const LOWEST_WAY_OUT = 20

export const isTime = (template: string | undefined) => template?.includes(TIME) === true

/** Where the time to a waypoint stands in its tulip, clear of the track and of what the row prints there. */
export function timePlace(waypoint: Waypoint, format: Format): Point {
  if (format === 'road_rally') return IN_ROAD_RALLY
  const out = roadOutEnd(waypoint)
  return { x: tulipWidthFor(format) - HALF_WIDTH - FRAME, y: out.x > 0 && out.y > LOWEST_WAY_OUT ? 15 : 120 }
}

/** In another format a tulip's right edge lies elsewhere, and other figures at its foot: a time there takes its place anew. */
export function withTimeInPlace(waypoint: Waypoint, format: Format): Waypoint {
  const right = tulipWidthFor(format) - HALF_WIDTH
  const isInTheWay = (element: LayeredElement) =>
    element.type === 'Text' &&
    isTime(element.src) &&
    ((element.y ?? 0) > FOOT || (element.x ?? 0) > right || element.y === IN_ROAD_RALLY.y)
  const { tulip } = waypoint
  if (!tulip?.elements?.some(isInTheWay)) return waypoint
  const place = timePlace(waypoint, format)
  const elements = tulip.elements.map((element) => (isInTheWay(element) ? { ...element, ...place } : element))
  return { ...waypoint, tulip: { ...tulip, elements } }
}
