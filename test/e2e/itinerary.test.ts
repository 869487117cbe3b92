/*
 * Types, clicks and undoes in the itinerary dialog of the running program, then checks what
 * arrives in its rows, in the store and in an exported CSV. The helper loads a route, opens the
 * dialog and hands back locators for it; from there the tests use real keys and the mouse, so
 * focus decides where each character lands and the steps can't be reordered. What the rows don't
 * tell is read from the store. The last test leaves the itinerary aside and types into the start
 * time's own dialog.
 */
import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import type { Route } from '../../src/model/types'
import type { ProgramStore } from '../../src/stores'
import { crossCountryDay, rallyMorning } from '../fixtures/desertRoute'
import { expect, test } from './program'
import { read, showRoute } from './route'

/** In the page. */
declare const store: ProgramStore

test.use({ start: { env: { ORGANIZER_SUITE: 'on' } } })

/**
 * The pane is opened by a toggle, so a second call on the same page would close it. Locators are
 * resolved anew at each use, and a name matches as a part of the whole: row('TC2') would also fit
 * a row TC2A, and a renamed row must be asked for by its new name.
 */
async function openItinerary(page: Page, route: Route) {
  await showRoute(page, route)
  await page.evaluate(() => store.commit('toggleItineraryPane'))
  const pane = page.getByRole('dialog', { name: 'Itinerary and Start Sequence' })
  await pane.getByRole('button', { name: 'Itinerary Only' }).click()
  const row = (name: string) => pane.getByRole('row', { name })
  return { pane, row }
}

test('an organiser types the day by keyboard alone, and hands it out', async ({ program, page }) => {
  const { pane, row } = await openItinerary(page, crossCountryDay())
  await expect(row('TC2')).toContainText('(13:08)')

  await pane.getByTitle('Double-click to enter the safety cut-off hour').focus()
  await page.keyboard.press('Enter')
  await page.keyboard.type('19:00')
  await page.keyboard.press('Enter')
  await page.keyboard.press('Tab')
  // The first row: its number and its place, then the average speed.
  await page.keyboard.press('ArrowRight')
  // Typing on the focused cell opens it. The name comes in three pieces, with a blur and a save
  // between them, and can end up as Camp "Zagora" only if neither closes the field or moves the
  // focus.
  await page.keyboard.type('Camp "Zag')
  // As when its author looks into another window.
  await page.evaluate(() => document.activeElement!.dispatchEvent(new FocusEvent('blur')))
  await page.keyboard.type('ora')
  await program.commit('setState', { filepath: `${program.folder}/day.vl2` })
  await page.keyboard.press('Control+s')
  await expect(page.getByText('File Saved Successfully')).toBeVisible()
  await page.keyboard.type('"')
  await page.keyboard.press('Tab')
  await page.keyboard.type('50')
  await page.keyboard.press('Enter')
  await expect(row('Camp "Zagora"')).toContainText('50')
  await expect(row('TC2')).not.toContainText('(13:08)')

  await row('TC2').locator('[data-column=target]').click()
  await page.keyboard.type('130')
  // While the field is open, undo takes back one character, 130 to 13, and Escape drops the rest.
  // Once Enter has stored 12:30, the focus is back on the cell and the same keys undo that edit
  // alone: the 50 typed earlier stays.
  await page.keyboard.press('Control+z')
  await expect(pane.getByLabel('Target time')).toHaveValue('13')
  await page.keyboard.press('Escape')
  await expect(row('TC2')).toContainText('h:mm')
  await page.keyboard.type('1230')
  await page.keyboard.press('Enter')
  await expect(row('TC2')).toContainText('12:30')
  await expect(row('TC2').locator('[data-column=target]')).toBeFocused()
  await page.keyboard.press('Control+z')
  await expect(row('TC2')).not.toContainText('12:30')
  await expect(row('Camp "Zagora"')).toContainText('50')
  await page.keyboard.press('Control+y')
  await expect(row('TC2')).toContainText('12:30')

  await pane.getByRole('button', { name: 'CSV' }).click()
  await program.chooseFile(`${program.folder}/day.csv`)
  await expect(page.getByText('Itinerary CSV Export Complete')).toBeVisible()
  const csv = readFileSync(`${program.folder}/day.csv`, 'utf8')
  // A quote inside a CSV field is doubled, which is why the name is typed with quotes in it.
  expect(csv).toContain('TC0,"Camp ""Zagora""",,,,,07:30,"Section 1"')
  expect(csv).toContain('12:30*')
  await page.keyboard.press('Escape')
  await expect(pane).toBeHidden()
})

test('what a road rally lacks is found and set where it belongs', async ({ page }) => {
  const { pane, row } = await openItinerary(page, rallyMorning())
  await row('Harbour').getByText('Harbour').dblclick()
  await page.keyboard.type('Quay')
  // There is no edit yet that the menu could undo.
  const name = pane.getByLabel('Control Location')
  // The capital letter reaches the page as key 'Z', as it does with Caps Lock on, so the shortcut
  // must not depend on the case.
  await page.keyboard.press('Control+Z')
  await expect(name).not.toHaveValue('Quay')
  await page.keyboard.press('Control+Y')
  await expect(name).toHaveValue('Quay')
  await page.keyboard.press('Enter')
  const headers = () =>
    read(page, ({ roadbook }) =>
      roadbook.roadbook.waypoints.flatMap(({ sectionHeader }) => sectionHeader?.tcStart ?? []),
    )
  await expect.poll(headers).toEqual(['Quay', 'Forest', 'Forest'])

  // Also on a small screen the field that a line leads to can be seen.
  await page.setViewportSize({ width: 1180, height: 760 })
  await pane.getByRole('button', { name: 'Itinerary and Start Sequence' }).click()
  await pane.getByText('Maximum Lateness Not Set').click()
  await expect(pane.getByLabel('MAX LATENESS')).toBeInViewport()
  // The click on the line has put the focus in its field; Enter alone, with nothing typed, makes
  // the line go.
  await page.keyboard.press('Enter')
  await expect(pane.getByText('Maximum Lateness Not Set')).toBeHidden()
  // Playwright clicks only once the field itself would receive the click, so a pane lying over it
  // ends in a timeout after two seconds.
  await pane.getByText('Special Stage Name Not Set').click()
  // Whoever clicks there meets the field, not the pane.
  await page.getByLabel('Special Stage Name').click({ timeout: 2000 })
  await pane.getByText('Day Not Set').first().click()
  await page.keyboard.type('3')
  await expect(page.getByLabel('Day', { exact: true }).first()).toHaveValue('3')
})

test('the hold at a regroup that is left where it was entered is set in its row', async ({ page }) => {
  const route = crossCountryDay()
  const exit = structuredClone(route.waypoints.at(-1)!)
  for (const icon of exit.notes.elements)
    if (icon.type === 'Icon') icon.options = { zones: [{ type: 'regroup', direction: 'out' }] }
  // The length is read before the push, so the id equals the index at which the copy lands.
  route.waypoints.push({ ...exit, t_uuid: 'exit', waypointid: route.waypoints.length })
  const { pane, row } = await openItinerary(page, route)
  await pane.getByText('Waypoint #10 — Time Control — Set TARGET TIME in Itinerary').click()
  await page.keyboard.type('045')
  await page.keyboard.press('Enter')
  await expect(row('TC2A')).toContainText('0:45')
  await expect(pane.getByText('Waypoint #10 — Time Control')).toBeHidden()
  // The control's zone follows its name by itself.
  await row('TC2A').getByText('Bivouac Erfoud REGROUP OUT').dblclick()
  await expect(pane.getByLabel('Control Location')).toHaveValue('Bivouac Erfoud')
})

test('an undo in a field of the pane is stored, a date whole, and edits of the roadbook come after', async ({
  program,
  page,
}) => {
  const { pane } = await openItinerary(page, crossCountryDay())
  await pane.getByRole('button', { name: 'Itinerary and Start Sequence' }).click()
  const [date, time] = [pane.getByLabel('Stage Date'), pane.getByLabel('Stage Start Time')]
  const stated = () =>
    read(page, ({ roadbook: { roadbook } }) => [
      roadbook.stageDate,
      roadbook.stageStartTime,
      roadbook.settings.hundredthsStyle,
    ])
  // Two edits made outside the fields come first, so that the undos below have something older to
  // reach: the start time, then the style.
  await program.commit('setStageStartTime', '08:00')
  await program.commit('setHundredthsStyle', 'outline')
  const [day] = await stated()
  await time.click()
  await page.keyboard.type('10:15')
  await date.focus()
  // The digits fill month, day and year in turn. One undo must then bring back the whole former
  // date, not just the last digit, and leave the time alone.
  await page.keyboard.type('04052027')
  await expect.poll(stated).toEqual(['2027-04-05', '10:15', 'outline'])
  await page.keyboard.press('Control+z')
  await expect.poll(stated).toEqual([day, '10:15', 'outline'])
  await time.focus()
  await page.keyboard.press('Control+z')
  await date.focus()
  await expect.poll(stated).toEqual([day, '08:00', 'outline'])
  // The date field has no edit of its own left to take back, so the undo goes on to the roadbook's
  // last one: the style returns from 'outline' to 'on'.
  await page.keyboard.press('Control+z')
  await expect.poll(stated).toEqual([day, '08:00', 'on'])

  await time.click()
  // Only the hours are typed, so the minutes stay those of 08:00 and 12:00 is stored. The blur
  // must not reset the place in the field: 30 then goes to the minutes.
  await page.keyboard.type('12')
  // As when its author looks into another window.
  await page.evaluate(() => document.activeElement!.dispatchEvent(new FocusEvent('blur')))
  await expect.poll(stated).toContain('12:00')
  await page.keyboard.type('30')
  await date.focus()
  await expect.poll(stated).toContain('12:30')
})

test('a click right after typing the start time reaches its button, and a new class is named at once', async ({
  page,
}) => {
  const route = crossCountryDay()
  route.waypoints.length = 1
  const { pane } = await openItinerary(page, route)
  await pane.getByRole('button', { name: 'Itinerary and Start Sequence' }).click()
  await pane.getByLabel('Stage Start Time').click()
  await page.keyboard.type('08:15')
  // The recommended changes above lose a line meanwhile.
  const button = (await pane.getByRole('button', { name: 'Add Class' }).boundingBox())!
  // Pressing takes the focus from the time field, which can shift the button, and a click counts
  // only if press and release meet the same element. Hence the raw mouse at a place measured
  // beforehand, and a pause between the two; a locator's click would look for the button again.
  await page.mouse.move(button.x + button.width / 2, button.y + button.height / 2)
  await page.mouse.down()
  await page.waitForTimeout(100)
  await page.mouse.up()
  await page.keyboard.type('Side by side')
  await page.keyboard.press('Enter')
  const names = () =>
    read(page, ({ roadbook }) => roadbook.roadbook.eventInfo!.classes.map(({ name }) => name))
  await expect.poll(names).toEqual(['Bikes', 'ATV', 'SSV', 'Cars', 'Trucks', 'Side by side'])
  await expect(pane.getByText('Stage Start Time Not Set')).toBeHidden()
})

test('the start time is typed in its dialog as everywhere else', async ({ program, page }) => {
  await showRoute(page, crossCountryDay())
  const start = () => read(page, ({ roadbook }) => roadbook.roadbook.stageStartTime)
  // A first digit that can't begin a two-digit hour closes the hours, so 715 is 07:15, whereas
  // 1230 takes two; a colon closes them early, as in 1:45. Neighbouring cases differ in their
  // result, so the poll can't pass on the time of the round before.
  for (const [typed, time] of [
    ['0615', '06:15'],
    ['715', '07:15'],
    ['0130', '01:30'],
    ['1:45', '01:45'],
    ['1230', '12:30'],
  ]) {
    await program.commit('openStageStartTimeModal')
    await expect(page.getByLabel('Hours')).toBeFocused()
    await page.keyboard.type(typed!)
    await page.keyboard.press('Enter')
    await expect.poll(start).toBe(time)
  }
})
