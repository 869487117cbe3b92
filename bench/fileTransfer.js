/*
 * Times a page that writes a large file through platformAPI and reads it back. The text is a line
 * of 19 bytes in UTF-8, as É takes two, repeated a million times; it is built once, before the
 * clock starts.
 */
import { join } from 'node:path'
import { startProgram } from '../scripts/program.js'

/** @param {string} path Runs in the page; answers the time that it took. */
const writeAndRead = (path) => `(async () => {
  globalThis.content ??= '{"name": "Étape"}\\n'.repeat(1_000_000)
  const started = performance.now()
  await platformAPI.fileSystem.writeFile(${JSON.stringify(path)}, content)
  await platformAPI.fileSystem.readFileBuffer(${JSON.stringify(path)})
  return performance.now() - started
})()`

/** @type {import('./shared/figure').TimeFigure} */
export default {
  name: 'a file of 19 MB, written and read by a page',
  limitMs: 1500,
  async prepare() {
    const program = await startProgram()
    // Inside the program's own folder; each run writes the same file again.
    const path = join(program.folder, 'large.vl2')
    return { run: () => program.page.evaluate(writeAndRead(path)), end: () => program.stop() }
  },
}
