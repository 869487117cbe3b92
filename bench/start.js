/*
 * Times a start of the program until its window has loaded, with a new program in each run.
 */
import { startProgram } from '../scripts/program.js'

/** @type {import('./shared/figure').TimeFigure} */
export default {
  name: 'start to a loaded window',
  limitMs: 1500,
  prepare: () => ({
    async run() {
      const started = performance.now()
      const program = await startProgram()
      await program.page.waitForLoadState()
      // Taken before the program is stopped, so that closing it doesn't count.
      const time = performance.now() - started
      await program.stop()
      return time
    },
  }),
}
