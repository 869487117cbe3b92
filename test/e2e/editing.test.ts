/*
 * Drives the running program through its menus, buttons and keys, and checks the outcome mostly in
 * the state of its store. Each test first puts a generated route on the page, reads a value from
 * the state, makes its change and reads the same value again. Where no message on the page marks
 * the end of a change, the value is polled, since a key press returns before its effect is sure to
 * have arrived.
 */
import type { ProgramStore } from '../../src/stores'
import { makeRoute } from '../fixtures/makeRoute'
import { expect, test } from './program'
import { read, showRoute } from './route'

/** Rounded, since a change of format keeps hundredths both ways. */
const drawings = ({ roadbook }: ProgramStore['state']) =>
  JSON.stringify(
    roadbook.roadbook.waypoints.map(({ tulip, notes }) => [tulip, notes]),
    (_, value: unknown) => (typeof value === 'number' ? Math.round(value) : value),
  )

test('a roadbook changes its format and comes back as it was', async ({ program, page }) => {
  await showRoute(page, makeRoute({ points: 300, waypoints: 20, format: 'road_rally' }))
  const before = await read(page, drawings)
  // The route starts as road_rally, so the first pass leaves that format and the second comes back
  // to it.
  for (const format of ['FIA Dakar', 'Road / Stage Rally']) {
    await program.clickMenu('Roadbook', 'Change Roadbook Format', format)
    await page.getByRole('button', { name: `Change to ${format}` }).click()
    await expect(page.getByText(`Roadbook format changed to ${format}. Save to keep it.`)).toBeVisible()
  }
  expect(await read(page, (state) => state.roadbook.roadbook.current_style)).toBe('road_rally')
  expect(await read(page, drawings)).toBe(before)
})

test('a track is reversed after a question, and undo brings its drawings back', async ({ program, page }) => {
  await showRoute(page, makeRoute({ points: 300, waypoints: 20 }))
  // The id of the first waypoint stands for the direction of the track: it has to differ after the
  // reversal and be the old one again after undo.
  const first = () => read(page, (state) => state.roadbook.roadbook.waypoints[0]!.t_uuid)
  const before = await first()
  await program.clickMenu('File', 'Reverse Track...')
  await page.getByRole('button', { name: 'Reverse & clear' }).click()
  await expect(page.getByText('Track Reversed Successfully')).toBeVisible()
  expect(await first()).not.toBe(before)
  await program.clickMenu('Edit', 'Undo')
  await expect.poll(first).toBe(before)
  expect(await read(page, (state) => state.roadbook.roadbook.waypoints[0]!.waypointIcon?.type)).toBe('dss')
})

test('waypoints are copied and pasted by keys after a click beside the roadbook', async ({ page }) => {
  await showRoute(page, makeRoute({ points: 30, waypoints: 3 }))
  const points = () => read(page, (state) => state.roadbook.roadbook.waypoints.length)
  const before = await points()
  await page.setViewportSize({ width: 1280, height: 800 })
  await page.getByText('ELEVATION PROFILE').click()
  await page.keyboard.press('ControlOrMeta+a')
  // The end of the selection is an index, so 3 waypoints give 2. Waiting for it keeps the copy
  // from running before the selection is complete.
  await expect.poll(() => read(page, (state) => state.roadbook.multiSelectEnd)).toBe(before - 1)
  await page.keyboard.press('ControlOrMeta+c')
  // A paste pressed before the rows are on the clipboard would take whatever was there before.
  await expect.poll(() => page.evaluate(() => platformAPI!.clipboard.readRTF())).toContain('waypointid')
  await page.keyboard.press('ControlOrMeta+v')
  await expect.poll(points).toBe(2 * before)

  // The same from a row that is meant as a whole, and from nowhere once all rows are gone.
  const deleteAll = async () => {
    // Undo has to restore all rows in one step. The second call starts right after such a round,
    // when the row clicked before has been deleted in between.
    await page.keyboard.press('ControlOrMeta+a')
    await page.keyboard.press('Delete')
    await expect.poll(points).toBe(0)
    await page.keyboard.press('ControlOrMeta+z')
    await expect.poll(points).toBe(2 * before)
  }
  await page
    .locator('.waypoint')
    .first()
    .click({ position: { x: 60, y: 20 } })
  await deleteAll()
  await deleteAll()
})
