/*
 * Times an itinerary from start to end: its rows are generated from the waypoints, then totalled
 * and validated. The route is prepared once, with a time control on each shown waypoint, and all
 * runs share it.
 */
import { generateItinerary } from '@/utils/itinerary/generateItinerary'
import { calculateItineraryTotals } from '@/utils/itinerary/totals'
import { validateItinerary } from '@/utils/itinerary/validation'
import { icons } from '../test/fixtures/icons'
import { makeRoute } from '../test/fixtures/makeRoute'
import { settle } from '../test/fixtures/settle'
import type { TimeFigure } from './shared/figure'

/** Every entry of the roadbook is a control. */
const figure: TimeFigure = {
  name: 'an itinerary of 500 rows on 50,000 points',
  limitMs: 100,
  prepare() {
    const route = makeRoute({ points: 50_000, waypoints: 500, format: 'road_rally' })
    // The controls go in before the route is settled, so that settling already sees them. The
    // waypoint's own t_uuid serves as the icon's eId, which keeps the ids apart.
    for (const waypoint of route.waypoints.filter(({ show }) => show))
      waypoint.notes.elements.push({ ...icons.timeControl, type: 'Icon', eId: waypoint.t_uuid })
    settle(route)
    return Promise.resolve({
      run() {
        const started = performance.now()
        const rows = generateItinerary(route.waypoints, { eventType: 'StageRally', stageStartTime: '07:00' })
        calculateItineraryTotals(rows)
        validateItinerary(rows, (text) => text)
        // The bench takes this number as the time if it is above 1; below that it falls back on
        // its own clock around the call.
        return Promise.resolve(performance.now() - started)
      },
      end: () => Promise.resolve(),
    })
  },
}
export default figure
