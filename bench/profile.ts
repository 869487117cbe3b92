/*
 * Times what the elevation profile needs after an edit: the data are extracted from the waypoints
 * and the measured track, then come the statistics, the control markers and the printed line. Each
 * step runs anew on a route that was settled once.
 */
import { getControlMarkers } from '@/utils/elevation/controlMarkers'
import { calculateElevationStats, extractElevationData } from '@/utils/elevation/elevationData'
import { profileLine } from '@/utils/elevation/printedProfile'
import { measuredTrack } from '@/utils/route/recalculation/routeMemory'
import { makeRoute } from '../test/fixtures/makeRoute'
import { settle } from '../test/fixtures/settle'
import type { TimeFigure } from './shared/figure'

const figure: TimeFigure = {
  name: 'the elevation profile, after an edit',
  limitMs: 16,
  prepare() {
    const route = makeRoute({ points: 50_000, waypoints: 500 })
    settle(route)
    // Keeps indices, not waypoints: a shown waypoint at index 100 gives [100], a hidden one gives
    // [] and drops out.
    const shown = route.waypoints.flatMap(({ show }, index) => (show ? [index] : []))
    return {
      run() {
        const data = extractElevationData(route.waypoints, measuredTrack(route))
        // The result is asserted to be there, which holds as the route has points.
        const stats = calculateElevationStats(data)!
        getControlMarkers(route.waypoints, shown)
        profileLine({ data, stats }, { left: 4, right: 556, top: 12, bottom: 51 }, 0)
      },
    }
  },
}
export default figure
