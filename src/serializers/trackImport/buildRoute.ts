import { getEmptyRoute } from '@/model/emptyRoute'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { Route } from '@/model/types'
import { withoutDuplicateEnds } from './duplicateEnds'
import type { ImportPoint } from './importPoint'

/** What a track reader found in a file. */
export interface ImportedTrack {
  route: Route
  /** Points left out because their position cannot be read. */
  skippedPoints: number
  /** Points of further parts of the track, of which only one is read. */
  unreadPoints?: number
  /** Names of the tracks and routes that were left out for another one. */
  unreadTracks?: string[]
  /** Waypoints have names or notes, which no roadbook takes. */
  hasUnreadTexts: boolean
  /** The file breaks off before its end. */
  isCut: boolean
}

/** A metric roadbook of the points; the first and the last are always entries. */
export function buildRoute(found: readonly ImportPoint[]): Route {
  const route = getEmptyRoute()
  const points = withoutDuplicateEnds(found)
  route.waypoints = points.map(({ lat, lon, show = false }, index) => ({
    ...getEmptyWaypoint(),
    lat,
    lon,
    waypointid: index,
    show: show || index === 0 || index === points.length - 1,
  }))
  return route
}
