import { startProgram } from '../scripts/program.js'
import { openLargeRoute } from './shared/openLargeRoute.js'

/** Moves the first row's end, and with it the distances of all rows; answers the time until it is painted. */
const moveWaypoint = `(async () => {
  const waypoint = store.state.roadbook.roadbook.waypoints[100]
  const started = performance.now()
  store.commit('updateWaypoint', { ...waypoint, lon: waypoint.lon + 1e-3 })
  await painted()
  return performance.now() - started
})()`

/** @type {import('./shared/figure').TimeFigure} */
export default {
  name: 'an edit, from commit to the redrawn row',
  limitMs: 50,
  async prepare() {
    // The map has a figure of its own, and without a graphics card its painting would count here.
    const program = await startProgram({
      profile: { 'view_config.json': { mapPosition: {}, mapVisible: false, showLanguagePane: false } },
    })
    await program.page.evaluate(openLargeRoute)
    return { run: () => program.page.evaluate(moveWaypoint), end: () => program.stop() }
  },
}
