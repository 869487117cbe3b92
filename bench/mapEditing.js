import { openLargeMap } from './shared/openLargeMap.js'

/** Moves a waypoint in view, and with it the distances of all rows. */
const moveWaypoint = `(() => {
  const waypoint = store.state.roadbook.roadbook.waypoints[300]
  store.commit('updateWaypoint', { ...waypoint, lon: waypoint.lon + 1e-5 })
})()`

/** @type {import('./shared/figure').TimeFigure} */
export default {
  name: 'an edit with the map in view, in the page’s own thread',
  limitMs: 50,
  async prepare() {
    const { busy, end } = await openLargeMap()
    return { run: () => busy(moveWaypoint), end }
  },
}
