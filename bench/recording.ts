/*
 * Times one appendTrackPoint commit on a route that already has 50,000 points, as when a position
 * comes in during a recording.
 */
import { createNoopPlatformAPI } from '@/api/noopPlatform'
import { createProgramStore } from '@/stores/createProgramStore'
import { makeRoute } from '../test/fixtures/makeRoute'
import type { TimeFigure } from './shared/figure'

const figure: TimeFigure = {
  name: 'a position recorded after a long drive',
  limitMs: 16,
  prepare() {
    // In place before the store is created, as its code may reach for the platform.
    globalThis.platformAPI = createNoopPlatformAPI()
    const store = createProgramStore()
    store.commit('setState', { roadbook: makeRoute({ points: 50_000, waypoints: 500 }) })
    // Starts from the route's last point; the runs share these two and move them on, so each new
    // position lies beyond the one before.
    let { lat, lon } = store.state.roadbook.roadbook.waypoints.at(-1)!
    return {
      run() {
        lat += 1e-4
        lon += 1e-4
        store.commit('appendTrackPoint', { lat, lon, ele: 100 })
      },
    }
  },
}
export default figure
