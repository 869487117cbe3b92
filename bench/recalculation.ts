/*
 * Compares recalculateDistances after a one-point edit with a plain walk that sums the
 * great-circle distances between all points. Both work on the same route, and the recalculation
 * may take twice as long as the walk.
 */
import { recalculateDistances } from '@/utils/route/recalculation/recalculate'
import { greatCircleDistance, ROADBOOK_EARTH_RADIUS_KM } from '@/utils/route/track/greatCircle'
import { makeRoute } from '../test/fixtures/makeRoute'
import type { RatioFigure } from './shared/figure'

const figure: RatioFigure = {
  name: 'recalculation after an edit / one walk over the points',
  limit: 2,
  prepare() {
    const route = makeRoute({ points: 50_000, waypoints: 500, format: 'road_rally' })
    const context = { translate: (text: string) => text, organizerSuite: false }
    // A full pass before the timing, so that ours measures a recalculation after an edit, not the
    // first one.
    recalculateDistances(route, context)
    return {
      bare() {
        let length = 0
        // Starts at the first point itself, so the first step adds 0 and the loop needs no special
        // case.
        let last = route.waypoints[0]!
        for (const point of route.waypoints) {
          length += greatCircleDistance(last.lat, last.lon, point.lat, point.lon, ROADBOOK_EARTH_RADIUS_KM)
          last = point
        }
        return length
      },
      ours() {
        // Picks a multiple of 100 from 0 to 49,800, so there is always a point at the index.
        const index = 100 * Math.floor(Math.random() * 499)
        const point = route.waypoints[index]!
        route.waypoints[index] = { ...point, lat: point.lat + 1e-5 }
        return recalculateDistances(route, context)
      },
    }
  },
}
export default figure
