/*
 * Finds the longest time for which saving keeps the page from other work. While saveFile runs, the
 * page sets one zero timer after another and keeps the widest gap between two of them. A save that
 * takes long but often yields therefore still gives a small value.
 */
import { join } from 'node:path'
import { startProgram } from '../scripts/program.js'
import { openLargeRoute } from './shared/openLargeRoute.js'

/** @param {string} path Runs in the page; answers the longest time for which nothing else could run. */
const save = (path) => `(async () => {
  store.state.roadbook.filepath = ${JSON.stringify(path)}
  let isSaving = true
  let longest = 0
  const saved = store.dispatch('saveFile').finally(() => (isSaving = false))
  for (let before = performance.now(); isSaving; ) {
    await new Promise((done) => setTimeout(done))
    const now = performance.now()
    longest = Math.max(longest, now - before)
    before = now
  }
  await saved
  return longest
})()`

/** @type {import('./shared/figure').TimeFigure} */
export default {
  name: 'the longest halt of the page while 50,000 points are saved',
  limitMs: 250,
  async prepare() {
    const program = await startProgram()
    // Opened once; the runs save this same route again and again.
    await program.page.evaluate(openLargeRoute)
    // The path is put into the store before saving, so that saveFile has a file to write to.
    const path = join(program.folder, 'large.vl2')
    return { run: () => program.page.evaluate(save(path)), end: () => program.stop() }
  },
}
