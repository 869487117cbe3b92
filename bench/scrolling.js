import { startProgram } from '../scripts/program.js'
import { openLargeRoute } from './shared/openLargeRoute.js'

const FRAMES = 60

/** Scrolls past 130 rows, a good two a frame; answers the time that it took. */
const scroll = `(async () => {
  const list = document.getElementById('roadbook-info')
  list.scrollTo({ top: list.scrollTop > 20_000 ? 0 : 40_000, behavior: 'instant' })
  await new Promise((done) => setTimeout(done, 2000))
  const started = performance.now()
  for (let frame = 0; frame < ${FRAMES}; frame++) {
    list.scrollBy({ top: 300, behavior: 'instant' })
    await painted()
  }
  return performance.now() - started
})()`

/** @type {import('./shared/figure').TimeFigure} */
export default {
  name: `${FRAMES} frames of fast scrolling`,
  limitMs: 25 * FRAMES,
  async prepare() {
    const program = await startProgram()
    const { page } = program
    await page.evaluate(openLargeRoute)
    // As a user scrolls: with the pointer on the list.
    await page.locator('.waypoint .notescanvas').first().hover()
    return { run: () => page.evaluate(scroll), end: () => program.stop() }
  },
}
