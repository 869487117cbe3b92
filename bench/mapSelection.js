/*
 * Measures how long the page's thread is busy when another waypoint is selected on the large map.
 */
import { openLargeMap } from './shared/openLargeMap.js'

/** @type {import('./shared/figure').TimeFigure} */
export default {
  name: 'a selection on the map, in the page’s own thread',
  limitMs: 16,
  async prepare() {
    const { busy, end } = await openLargeMap()
    let index = 300
    // The index is raised before use: 301 first, then 302, so no run selects the same point again.
    return { run: () => busy(`store.commit('waypointSelected', ${++index})`), end }
  },
}
