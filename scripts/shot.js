/**
 * Saves a picture of the running program:
 *   node scripts/shot.js --out=shot.png [--open=route.vl2] [--dark] [--size=1280x800] [--eval=script] [--wait=ms]
 * `--eval` runs in the page before the picture is taken, such as "store.commit('toggleGpsRecorder')".
 */
import { parseArgs } from 'node:util'
import { startProgram } from './program.js'

const { values } = parseArgs({
  options: {
    out: { type: 'string', default: 'shot.png' },
    open: { type: 'string' },
    dark: { type: 'boolean', default: false },
    size: { type: 'string', default: '1280x800' },
    eval: { type: 'string' },
    wait: { type: 'string', default: '500' },
  },
})

const program = await startProgram({ args: values.open ? [`--open=${values.open}`] : [] })
const { page } = program
page.on('console', (message) => console.log(`[${message.type()}] ${message.text()}`))
page.on('pageerror', (error) => console.log('[error]', error.message))
try {
  const [width = 1280, height = 800] = values.size.split('x').map(Number)
  await page.setViewportSize({ width, height })
  await page.waitForLoadState()
  if (values.dark) await page.evaluate("platformAPI.theme.setThemeSource('dark')")
  await page.waitForTimeout(Number(values.wait))
  if (values.eval) {
    const result = await page.evaluate(values.eval)
    if (result !== undefined) console.log(result)
    await page.waitForTimeout(Number(values.wait))
  }
  await page.screenshot({ path: values.out })
} finally {
  await program.stop()
}
