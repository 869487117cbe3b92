/*
 * Times how long the page takes to show the large route, by the page's own clock, from the commit
 * until it is painted.
 */
import { startProgram } from '../scripts/program.js'
import { openLargeRoute } from './shared/openLargeRoute.js'

/** @type {import('./shared/figure').TimeFigure} */
export default {
  name: '500 rows on 50,000 points on screen',
  limitMs: 1000,
  async prepare() {
    const program = await startProgram()
    return { run: () => program.page.evaluate(openLargeRoute), end: () => program.stop() }
  },
}
