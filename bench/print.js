import { join } from 'node:path'
import { startProgram } from '../scripts/program.js'
import { openLargeRoute } from './shared/openLargeRoute.js'

/** Gives every row the icons and the text that a crew gets, and an edge to its tulip. */
const drawNotes = `(() => {
  const { roadbook } = store.state.roadbook
  const icon = (eId, x, id) => ({ type: 'Icon', eId, id, src: '/icons/' + id + '.svg', x, y: 30, w: 44, z: 1 })
  const waypoints = roadbook.waypoints.map((waypoint, index) => waypoint.show ? {
    ...waypoint,
    notes: { elements: [
      icon('a', 40, '00f9eee1-3be7-4bee-b16f-ba117c27b3d0'),
      icon('b', 90, '032744e0-a2ef-46c8-815b-dc1499c6f1fa'),
      { type: 'Text', eId: 'c', text: 'Ford, then sandy ruts ' + index, x: 99.5, y: 85, width: 180, fontSize: 18, z: 2 },
    ] },
  } : waypoint)
  store.commit('setState', { roadbook: { ...roadbook, waypoints } })
  store.commit('recalculateDistances')
})()`

/** @param {string} path Runs in the page; answers the time that it took. */
const print = (path) => `(async () => {
  const started = performance.now()
  await store.dispatch('exportPdfAs', { filePath: ${JSON.stringify(path)} })
  return performance.now() - started
})()`

/** @type {import('./shared/figure').TimeFigure} */
export default {
  name: '500 rows on 50,000 points as a PDF',
  limitMs: 8000,
  async prepare() {
    const program = await startProgram()
    await program.page.evaluate(openLargeRoute)
    await program.page.evaluate(drawNotes)
    const path = join(program.folder, 'large.pdf')
    return { run: () => program.page.evaluate(print(path)), end: () => program.stop() }
  },
}
