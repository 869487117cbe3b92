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

/** A coordinate of a file, or undefined where it is no number within the limit. */
export function readCoordinate(text: string | undefined, limit: 90 | 180): number | undefined {
  const value = text?.trim() ? Number(text) : NaN
  return Math.abs(value) <= limit ? value : undefined
}
