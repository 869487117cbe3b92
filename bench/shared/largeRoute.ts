import { getEmptyRoute } from '@/model/emptyRoute'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { Route } from '@/model/types'

/** The size to build for: 50,000 track points, every hundredth a waypoint of the roadbook. */
export function largeRoute(points = 50_000): Route {
  const route = getEmptyRoute()
  route.name = 'Large'
  for (let index = 0; index < points; index++) {
    const turn = index / 400
    const lat = 45 + 0.3 * Math.sin(turn / 7) + index * 1e-5
    const lon = 6 + 0.3 * Math.cos(turn / 5) + 1e-4 * Math.sin(turn * 40)
    route.waypoints.push({
      ...getEmptyWaypoint(),
      lat,
      lon,
      ele: 900 + (index % 300),
      show: index % 100 === 0,
    })
  }
  return route
}
