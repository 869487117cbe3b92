/*
 * Times one insertWaypoint commit and the undoEdit after it, on a store that holds a route of
 * 50,000 points. The undo in each run keeps the route from growing from run to run.
 */
import { createNoopPlatformAPI } from '@/api/noopPlatform'
import { createProgramStore } from '@/stores/createProgramStore'
import { makeRoute } from '../test/fixtures/makeRoute'
import type { TimeFigure } from './shared/figure'

const figure: TimeFigure = {
  name: 'an edit, from commit to the worked-out route, and its undo',
  limitMs: 50,
  prepare() {
    // Set before the store is created, so that its code finds a platform outside the program's
    // window too.
    globalThis.platformAPI = createNoopPlatformAPI()
    const store = createProgramStore()
    const state = store.state.roadbook
    store.commit('setState', { roadbook: makeRoute({ points: 50_000, waypoints: 500 }) })
    let round = 0
    return {
      run() {
        const { waypoints } = state.roadbook
        // Another place in each run: 997, 1994, 2991 and so on. The index stays inside 50,000
        // points for 50 runs.
        const waypointid = 997 * ++round
        const waypoint = waypoints[waypointid]!
        store.commit('insertWaypoint', { ...waypoint, waypointid, lat: waypoint.lat + 1e-5, show: true })
        store.commit('undoEdit')
      },
    }
  },
}
export default figure
