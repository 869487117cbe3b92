import type { Route } from '@/model/types'

const POINTS_AT_ONCE = 500

const rest = () => new Promise<void>((resolve) => setTimeout(resolve))

/**
 * Makes the text of a large roadbook without holding the page up. The writer keeps each waypoint's
 * text, so that the whole is quickly put together once every part has been written.
 */
export async function writeGently(route: Route, serialize: (route: Route) => string): Promise<string> {
  for (let start = 0; start + POINTS_AT_ONCE < route.waypoints.length; start += POINTS_AT_ONCE) {
    serialize({ ...route, waypoints: route.waypoints.slice(start, start + POINTS_AT_ONCE) })
    await rest()
  }
  return serialize(route)
}
