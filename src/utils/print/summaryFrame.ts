import type { Route, Waypoint } from '@/model/types'
import { coordsToString } from '../route/coordinates/coordinateTexts'

/** Title, the three figures, description, start and finish: left, top, right, bottom, in pixels. */
const BOXES = [
  [0.5, 14.5, 535.5, 42.5],
  [0.5, 52.5, 120.5, 94.5],
  [0.5, 104.5, 120.5, 146.5],
  [0.5, 156.5, 120.5, 198.5],
  [125.5, 52.5, 535.5, 198.5],
  [0.5, 208.5, 262.5, 262.5],
  [272.5, 208.5, 535.5, 262.5],
] as const

/** The boxes of the first page with the route's figures, as an SVG path. */
export const SUMMARY_FRAME = BOXES.map(
  ([left, top, right, bottom]) => `M${left} ${top}H${right}V${bottom}H${left}Z`,
).join('')

/** The route's figures, each with the height of its text. */
export function summaryFigures({ t_totalDistance, settings }: Route, shown: number, fuelRange: number) {
  return [
    {
      y: 66.5,
      value: Math.round(t_totalDistance || 0),
      label: settings.units === 'statute' ? 'MILES' : 'KILOMETERS',
    },
    { y: 118.5, value: shown, label: 'WAYPOINTS' },
    { y: 170.5, value: Math.round(fuelRange || 0), label: 'FUEL RANGE' },
  ]
}

/** Where the route starts and ends, in its author's words or as coordinates. */
export function placesOf({ startlocation, endlocation, waypoints, settings }: Route) {
  const place = (point?: Waypoint) => coordsToString(point, settings.coordFormat)
  return { start: startlocation || place(waypoints[0]), finish: endlocation || place(waypoints.at(-1)) }
}
