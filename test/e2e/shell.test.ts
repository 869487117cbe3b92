/*
 * Checks what surrounds the roadbook: first start, preferences, closing and quitting, recovery
 * after a stop or a kill, several windows, and dialogs that keep keys and clicks to themselves.
 * Many tests begin with `addWaypoint`, which gives the program unsaved work without touching the
 * map. Outcomes are read from the page or from the files in the profile folder. Two tests start
 * the program themselves, because there the folder has to be read or used again after the program
 * has ended.
 */
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from '@playwright/test'
import { startProgram } from '../../scripts/program.js'
import { getEmptyWaypoint } from '../../src/model/emptyWaypoint'
import { expect, Program, test } from './program'
import { read } from './route'

const addWaypoint = (program: Program) =>
  program.commit('insertWaypointsAt', { index: 0, waypoints: [getEmptyWaypoint()] })
/**
 * Gives an empty object while the file doesn't exist, so a poll can start before the first write.
 */
function preferences(folder: string) {
  const path = join(folder, 'view_config.json')
  return existsSync(path) ? JSON.parse(readFileSync(path, 'utf8')) : {}
}
/**
 * Runs the page's own question about leaving, as a user's close would. The promise doesn't wait
 * for the window to close, so callers look for the question or the exit themselves.
 */
const askToClose = (page: Page) => page.close({ runBeforeUnload: true })

test.describe('a first start', () => {
  test.use({ start: { profile: { 'view_config.json': null } } })

  test('asks for the language, then shows the shortcuts, by keyboard alone', async ({ program, page }) => {
    const pane = page.getByRole('dialog')
    // One dialog alone: the shortcuts have to wait until the language is answered.
    await expect(pane).toHaveCount(1)
    await expect(pane).toContainText('Language Selector')
    await page.getByLabel('Map and Directions').selectOption('fr')
    await page.getByRole('button', { name: 'Ok', exact: true }).focus()
    await page.keyboard.press('Enter')
    await expect(pane).toContainText('Keyboard and Mouse Shortcuts')
    await page.keyboard.press('Escape')
    await expect(pane).toHaveCount(0)
    await expect
      .poll(() => preferences(program.folder))
      .toMatchObject({ showLanguagePane: false, mapAndRoadBookLanguage: 'fr' })
  })
})

test('the shortcut sheet is saved as a PDF', async ({ program, page }) => {
  await program.commit('showShortcuts')
  await page.getByRole('button', { name: 'Download PDF' }).click()
  const path = join(program.folder, 'sheet.pdf')
  await program.chooseFile(path)
  // The file can exist before it has content, so its first five characters are polled, not just
  // its presence.
  await expect.poll(() => existsSync(path) && readFileSync(path, 'latin1').slice(0, 5)).toBe('%PDF-')
})

test('a window with unsaved changes asks, and its last preferences outlive it', async ({ program, page }) => {
  await addWaypoint(program)
  await program.commit('growIcons')
  await askToClose(page)
  await expect(page.getByRole('alertdialog')).toContainText('You have unsaved changes')
  await program.answer('Cancel')
  await expect.poll(() => preferences(program.folder).iconSize).toBe(30)

  // Each call adds 5, from 30 to 35. Unlike the first time, nothing waits for the file before the
  // window closes, so finding 35 there shows that closing wrote it.
  await program.commit('growIcons')
  await askToClose(page)
  await program.answer('Close without saving')
  expect(await program.running.exited).toBe(0)
  expect(preferences(program.folder).iconSize).toBe(35)
  // Who closes without saving has given the work up, so no copy may be left to be offered later.
  expect(readdirSync(program.folder).filter((name) => /^(autosave|recovery)/.test(name))).toEqual([])
})

test('a logout keeps what was edited a moment before', async () => {
  const profileFolder = mkdtempSync(join(tmpdir(), 'velmora-logout-'))
  try {
    const program = new Program(await startProgram({ profileFolder }))
    await addWaypoint(program)
    await program.commit('editRoadbookHeader', { property: 'name', text: 'Last words' })
    // Stops right after the edit, with no wait for an autosave. The recovery copy has to hold the
    // new name all the same.
    await program.running.stop()
    const copy = readdirSync(profileFolder).find((name) => /^recovery-\d+\.json$/.test(name))
    expect(readFileSync(join(profileFolder, copy!), 'utf8')).toContain('Last words')
  } finally {
    // The retries are for files that the ending program still holds for a moment.
    rmSync(profileFolder, { recursive: true, force: true, maxRetries: 10 })
  }
})

test('after a power cut the unsaved roadbook is offered until it is answered for', async () => {
  const profileFolder = mkdtempSync(join(tmpdir(), 'velmora-cut-'))
  const start = async () => new Program(await startProgram({ profileFolder }))
  const copies = () => readdirSync(profileFolder).filter((name) => /^recovery-\d+\.json$/.test(name))
  try {
    let program = await start()
    await addWaypoint(program)
    await expect
      .poll(() => readdirSync(profileFolder).some((name) => /^autosave-\d+\.meta\.json$/.test(name)))
      .toBe(true)
    // Killed only when the autosave is on disk; earlier there would be nothing to offer at the
    // next start.
    await program.running.kill()

    program = await start()
    await expect(program.page.getByRole('alertdialog')).toContainText('An unsaved roadbook was found')
    // Escape closes the question without answering it, so the copy stays and the next start asks
    // again.
    await program.page.keyboard.press('Escape')
    expect(copies()).toHaveLength(1)
    await program.running.stop()

    program = await start()
    await program.answer('Discard')
    // Two boxes in a row have a Discard button, and both are answered before the copies are
    // expected to be gone.
    await program.answer('Discard')
    await expect.poll(copies).toEqual([])
    await program.running.stop()
  } finally {
    rmSync(profileFolder, { recursive: true, force: true, maxRetries: 10 })
  }
})

test('waypoints travel between windows, and letters typed into a field stay there', async ({
  program,
  page,
}) => {
  const count = (window: Page) => window.evaluate('store.state.roadbook.roadbook.waypoints.length')
  await addWaypoint(program)
  await addWaypoint(program)
  await program.clickMenuId('edit-select-all')
  await program.clickMenu('Edit', 'Copy')

  // The new window starts without waypoints, so the two counted after the paste come from the
  // first window.
  const second = await program.openWindow(() => program.clickMenu('File', 'New Road/Stage Rally'))
  await expect.poll(() => second.evaluate('document.hasFocus()')).toBe(true)
  await second.keyboard.press('Control+V')
  await expect.poll(() => count(second)).toBe(2)

  const name = second.getByPlaceholder('Type Roadbook Name Here')
  await name.click()
  await second.keyboard.type('mrnz')
  await expect(name).toHaveValue('mrnz')
  expect(await count(page)).toBe(2)
})

test('a quit closes every window, or none where one has to stay', async ({ program, page }) => {
  await addWaypoint(program)
  const second = await program.openWindow(() => program.clickMenu('File', 'New Cross Country'))
  // The same running program, but with the second window as its page, so that the menu clicks
  // happen there. The questions are still answered in the first window, which has the unsaved
  // waypoint.
  const quit = () => new Program({ ...program.running, page: second }).clickMenu('Velmora', 'Quit')
  await quit()
  await program.answer('Cancel')
  // That a window stays open can't be polled for, as it would pass at once. The pause gives a
  // wrong close time to happen.
  await page.waitForTimeout(500)
  expect(second.isClosed()).toBe(false)

  await quit()
  await program.answer('Close without saving')
  expect(await program.running.exited).toBe(0)
  expect(readdirSync(program.folder).filter((name) => /^(autosave|recovery)/.test(name))).toEqual([])
})

test('the window that is left shows its own state in the menu', async ({ program, page }) => {
  await addWaypoint(program)
  const second = await program.openWindow(() => program.clickMenu('File', 'New Cross Country'))
  await second.close()
  // Reversing is possible in the window that has a waypoint. `findMenuId` leaves the menu open for
  // this look, hence the Escape after it.
  await expect(await program.findMenuId('file-reverse')).toHaveAttribute('aria-disabled', 'false')
  await page.keyboard.press('Escape')
})

test('a question keeps its user from the menu, what opens later lies over it, and it goes with its roadbook', async ({
  program,
  page,
}) => {
  await addWaypoint(program)
  await program.clickMenu('File', 'Remove Extra Track Points')
  const question = page.getByRole('alertdialog')
  await expect(question).toContainText('Remove extra track points?')
  // The question covers the menu bar, so this click must not open a menu.
  await page.locator('.menu-title').first().click()
  await expect(page.locator('.menu')).toHaveCount(0)

  await program.commit('showReleaseNotes')
  const notes = page.getByRole('dialog')
  // A trial click checks that the element would receive the click, but doesn't click. It would
  // fail if the question lay on top of the notes.
  await notes.click({ trial: true })
  await page.keyboard.press('Escape')
  await expect(notes).toHaveCount(0)
  await expect(question).toBeVisible()
  // Dispatched directly, because the open question keeps the menu out of reach.
  await program.dispatch('setStyle', 'road_rally')
  await expect(question).toHaveCount(0)
})

test('a dialog keeps its keys from what lies behind it', async ({ program, page }) => {
  await addWaypoint(program)
  // The selected waypoint and the roadbook's visibility are what the keys pressed below could
  // change behind the dialog.
  const shown = () => read(page, ({ roadbook, view }) => [roadbook.selectedWptId, view.roadbookVisible])
  const before = await shown()
  for (const [open, focused] of [
    [() => program.clickMenu('Help', 'Keyboard and Mouse Shortcuts'), 'Done'],
    [() => program.clickMenu('File', 'Reverse Track...'), 'Reverse & clear'],
  ] as const) {
    await open()
    const button = page.getByRole('button', { name: focused, exact: true })
    await expect(button).toBeFocused()
    await page.keyboard.press('m')
    await page.keyboard.press('Control+a')
    // One Tab leaves the button and the next returns to it, so the focus goes round inside the
    // dialog and doesn't reach the page behind.
    await page.keyboard.press('Tab')
    await expect(button).not.toBeFocused()
    await page.keyboard.press('Tab')
    await expect(button).toBeFocused()
    // Control+a must not have marked the page's text either.
    expect(await page.evaluate(() => String(getSelection()))).toBe('')
    expect(await shown()).toEqual(before)
    await page.keyboard.press('Escape')
  }
})
