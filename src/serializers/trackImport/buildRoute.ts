import { getEmptyRoute } from '@/model/emptyRoute'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { Route } from '@/model/types'
import type { ImportPoint } from './importPoint'

/** What a track reader found in a file. */
export interface ImportedTrack {
  route: Route
  /** Points left out because their position cannot be read. */
  skippedPoints: number
  /** Points of all its tracks; a GPX file alone tells. */
  trackPoints?: number
}

/** A metric roadbook of the points; the first and the last are always entries. */
export function buildRoute(points: readonly ImportPoint[]): Route {
  const route = getEmptyRoute('metric')
  route.waypoints = points.map(({ lat, lon, show = false }, index) => ({
    ...getEmptyWaypoint(),
    lat,
    lon,
    waypointid: index,
    show: show || index === 0 || index === points.length - 1,
  }))
  return route
}

/** A latitude of a file, or undefined where it is none. */
export function readLatitude(text: string | undefined): number | undefined {
  const value = readNumber(text)
  return Math.abs(value) <= 90 ? value : undefined
}

/** A longitude from -180 to 180. Some programs count on where a track crosses the date line. */
export function readLongitude(text: string | undefined): number | undefined {
  const value = readNumber(text)
  if (Math.abs(value) <= 180) return value
  return Math.abs(value) <= 360 ? value - 360 * Math.sign(value) : undefined
}

const readNumber = (text: string | undefined) => (text?.trim() ? Number(text) : NaN)
