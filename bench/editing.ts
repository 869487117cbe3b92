import { createNoopPlatformAPI } from '@/api/noopPlatform'
import { followMutations } from '@/page/subscription'
import { createProgramStore } from '@/stores'
import { undoEdit } from '@/stores/roadbook/undoRedo'
import { makeRoute } from '../test/fixtures/makeRoute'
import type { TimeFigure } from './shared/figure'

const figure: TimeFigure = {
  name: 'an edit, from commit to the worked-out route, and its undo',
  limitMs: 50,
  prepare() {
    globalThis.platformAPI = createNoopPlatformAPI()
    const store = createProgramStore()
    const state = store.state.roadbook
    followMutations(store)
    store.commit('setState', { roadbook: makeRoute({ points: 50_000, waypoints: 500 }) })
    store.commit('recalculateDistances')
    store.commit('recalculateTrackTypes')
    let round = 0
    return {
      run() {
        const { waypoints } = state.roadbook
        const waypointid = 997 * ++round
        const waypoint = waypoints[waypointid]!
        store.commit('insertWaypoint', { ...waypoint, waypointid, lat: waypoint.lat + 1e-5, show: true })
        undoEdit(store)
      },
    }
  },
}
export default figure
