import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { Route, Waypoint } from '@/model/types'

/** A new hidden point of the track. It shows what the roadbook shows once it becomes an entry. */
export function trackPoint({ settings }: Route, { lng, lat }: { lng: number; lat: number }): Waypoint {
  const { showCoordinates, showHeadings: showHeading } = settings
  return { ...getEmptyWaypoint(), lat, lon: lng, showCoordinates, showHeading }
}
