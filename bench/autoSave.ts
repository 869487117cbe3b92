/*
 * Times a repeated save: serialize writes a large route again after one waypoint changed, and may
 * take at most 0.13 of the time of a bare JSON.stringify on the same route.
 */
import { serialize } from '@/serializers/json/serialize'
import type { RatioFigure } from './shared/figure'
import { largeRoute } from './shared/largeRoute'

const figure: RatioFigure = {
  name: 'writing it again after one edit / JSON.stringify',
  limit: 0.13,
  prepare() {
    const route = largeRoute()
    // A first write before any timing, so that ours measures only repeated ones.
    serialize(route)
    return {
      bare: () => JSON.stringify(route, null, 2),
      ours() {
        const index = Math.floor(Math.random() * route.waypoints.length)
        // A new record takes the old one's place, so one entry differs by identity as well as by
        // height.
        route.waypoints[index] = { ...route.waypoints[index]!, ele: Math.random() }
        return serialize(route)
      },
    }
  },
}
export default figure
