import { startProgram } from '../../scripts/program.js'
import { busyTime } from './busyTime.js'
import { openLargeRoute } from './openLargeRoute.js'

/** The large route with its map at a zoom where one edits, settled. */
export async function openLargeMap() {
  const program = await startProgram()
  const { page } = program
  await page.locator('#map canvas').waitFor()
  await page.evaluate(openLargeRoute)
  await page.evaluate("store.state.view.mapAnimations = false; store.commit('scrollMapToWithZoom', 300)")
  await page.waitForTimeout(5000)
  return { page, busy: await busyTime(page), end: () => program.stop() }
}
