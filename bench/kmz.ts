/*
 * Times the writing of a KMZ with two safety items, an icon and a polygon, on each shown waypoint.
 * The items are attached once in preparation, and the artwork is replaced by functions that answer
 * null, so that no picture is made.
 */
import { createSafetyIcon, createSafetyPolygon } from '@/model/safety/items'
import { serialize } from '@/serializers/kmz/serialize'
import { makeRoute } from '../test/fixtures/makeRoute'
import type { TimeFigure } from './shared/figure'

/**
 * Async, as it stands in for functions that would draw a picture and be awaited.
 */
const none = async () => null

const figure: TimeFigure = {
  name: 'a KMZ of the large roadbook with 1000 safety items, but for its pictures',
  limitMs: 1500,
  prepare() {
    const route = makeRoute({ points: 50_000, waypoints: 500 })
    for (const waypoint of route.waypoints)
      if (waypoint.show) {
        const { lat, lon: lng } = waypoint
        const ring = [0, 1, 2, 3].map((turn) => ({
          lat: lat + (turn & 2) * 1e-4,
          lng: lng + (turn & 1) * 1e-4,
        }))
        // Two items for each of the 500 shown waypoints make the 1000 in the figure's name.
        waypoint.geoSafetyItems = [createSafetyIcon('steward', { lat, lng }), createSafetyPolygon(ring)]
      }
    const artwork = { icon: none, safetyIcon: none, sideBySide: none, etCard: none }
    return { run: () => serialize(route, { artwork }) }
  },
}
export default figure
