/*
 * Works the property dialogs that open when an icon is dropped on the second waypoint: radii, the
 * zones of a time control, the address of a code. The tests share one path: `begin` shows a route
 * of three waypoints, `drop` hands an icon over with synthetic drag events, keys and clicks fill
 * in the dialog, and `radii` or `drawnOptions` read from the store what was kept. Those reads are
 * mostly polled, since the store may change a moment after a key press has returned. Several tests
 * then undo, to see how many steps of the history the dialog has taken.
 */
import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import type { IconRecord } from '../../src/model/icons/iconRecord'
import type { Format } from '../../src/model/types'
import { icons } from '../fixtures/icons'
import { routeNorth } from '../fixtures/routeNorth'
import { expect, test } from './program'
import { read, showRoute } from './route'

const begin = (page: Page, format: Format) => showRoute(page, routeNorth(format, [[0], [1], [2]]))

/** Lets an icon of the palette go over a part of the second waypoint's row. */
async function drop(page: Page, icon: IconRecord, part = ''): Promise<void> {
  // A DataTransfer exists only in the browser, so it is made there and passed on by handle. Both
  // events below then carry the same one.
  const dataTransfer = await page.evaluateHandle((json) => {
    const transfer = new DataTransfer()
    transfer.setData('icon', json)
    return transfer
  }, JSON.stringify(icon))
  // Ordinals count from one, so this row is `waypoints[1]` in the store. With an empty part the
  // selector ends in a space and matches the row itself.
  const target = page.locator(`.waypoint[data-ordinal="2"] ${part}`)
  // Scrolling has to come before measuring: clientX and clientY are relative to the window, as the
  // box is. A box at 20, 300 gives events at 80, 360.
  await target.scrollIntoViewIfNeeded()
  const { x = 0, y = 0 } = (await target.boundingBox()) ?? {}
  for (const step of ['dragenter', 'drop'])
    await target.dispatchEvent(step, { dataTransfer, clientX: x + 60, clientY: y + 60 })
}

const radii = (page: Page) =>
  read(page, ({ roadbook }) => roadbook.roadbook.waypoints[1]!.waypointIcon?.options)
/** The options of the icon that was drawn first in the notes. */
const drawnOptions = (page: Page) =>
  read(page, ({ roadbook }) => {
    const icon = roadbook.roadbook.waypoints[1]!.notes.elements.find(({ type }) => type === 'Icon')
    // Undefined stands for no icon as well as for an icon without options; the tests that undo a
    // drop rely on the former.
    return icon && 'options' in icon ? icon.options : undefined
  })

test('radii are checked, saved in one step and dropped by Escape', async ({ program, page }) => {
  await begin(page, 'cross_country')
  await drop(page, { ...icons.waypointMasked, options: { open: 300, clear: 200 } })
  const dialog = page.getByRole('dialog', { name: 'Waypoint Properties' })
  const [open, clear] = [dialog.getByLabel('Open Radius (m):'), dialog.getByLabel('Validation Radius (m):')]

  await expect(open).toBeFocused()
  // 3500 is above the limit of 3000, so Save must keep the dialog open and put the focus back into
  // the field at fault.
  await page.keyboard.type('3500')
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(dialog).toContainText('Enter a number between 0 and 3000')
  await expect(open).toBeFocused()
  await open.fill('300')
  // A validation radius of 500 does not fit into an open radius of 300. Leaving the field raises
  // the open one to 500 as well.
  await clear.fill('500')
  await page.keyboard.press('Tab')
  await expect(open).toHaveValue('500')
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(dialog).toHaveCount(0)
  await expect.poll(() => radii(page)).toEqual({ open: 500, clear: 500 })

  // A single undo has to bring back both radii, from 500 and 500 to 300 and 200.
  await program.clickMenuId('undo')
  await expect.poll(() => radii(page)).toEqual({ open: 300, clear: 200 })
  await program.clickMenuId('waypoint-properties')
  await expect(open).toHaveValue('300')
  await page.keyboard.type('400')
  await page.keyboard.press('Escape')
  await expect(dialog).toHaveCount(0)
  await expect.poll(() => radii(page)).toEqual({ open: 300, clear: 200 })
})

test('a file that is saved while the dialog is open has what is entered there, which stays one step', async ({
  program,
  page,
}) => {
  await begin(page, 'cross_country')
  await drop(page, { ...icons.waypointMasked, options: { open: 300, clear: 200 } })
  // Closes the dialog that the drop has opened, so that each pass of the loop opens it afresh from
  // the menu.
  await page.keyboard.press('Escape')
  const path = `${program.folder}/leg.vl2`
  // With a path set, Control+S has a file to write to.
  await program.commit('setState', { filepath: path })
  await program.commit('waypointSelected', 1)
  // What is saved to the file on the way must not count as an answer: Escape and Cancel go back to
  // 300, Save keeps the 450 last entered. Save comes last, as the undo after the loop starts from
  // it.
  for (const [answer, open] of [
    ['Escape', 300],
    ['Cancel', 300],
    ['Save', 450],
  ] as const) {
    await program.clickMenuId('waypoint-properties')
    await expect(page.getByLabel('Open Radius (m):')).toBeFocused()
    // Typed without clearing the field first: the file can hold 400 only if the focused 300 is
    // replaced, not extended.
    await page.keyboard.type('400')
    await page.keyboard.press('Control+s')
    // On the first pass there is no file until the save is through. A failed read counts as empty
    // text and is tried again.
    await expect.poll(() => readFile(path, 'utf8').catch(() => '')).toContain('"open": 400')
    await page.getByLabel('Open Radius (m):').fill('45')
    await page.keyboard.press('Control+s')
    // Makes 450 of the 45, which works only if saving leaves the focus and the caret where they
    // were.
    await page.keyboard.type('0')
    // Another change to the roadbook comes in while the dialog is open, and Cancel must still lead
    // back to 300.
    if (answer === 'Cancel') await program.commit('toggleRoadbookUnits', 'statute')
    if (answer === 'Escape') await page.keyboard.press('Escape')
    else await page.getByRole('dialog').getByRole('button', { name: answer }).click()
    await expect.poll(() => radii(page)).toMatchObject({ open })
  }
  // One undo goes from 450 to 300, so the 400 and the 45 written to the file in between are no
  // steps of their own.
  await page.keyboard.press('Control+z')
  await expect.poll(() => radii(page)).toMatchObject({ open: 300 })
})

test('a time control gets its zones and the time that goes with them, by keyboard', async ({ page }) => {
  await begin(page, 'road_rally')
  await drop(page, { ...icons.timeControl, options: { zones: [] } }, '.notescanvas')
  const dialog = page.getByRole('dialog', { name: 'Time Control Properties' })
  const press = (name: string) => dialog.getByRole('button', { name, exact: true }).press('Space')
  const time = dialog.getByLabel('Target time')
  const figures = dialog.getByRole('button', { name: / min / })

  await press('Tyre Fitting Zone Out')
  await expect(time).toHaveValue('0:15')
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Space')
  await expect(time).toHaveValue('')
  // The texts have to be met in this order, though other buttons may stand in between.
  await expect(figures).toContainText([/^3 min/, /^10 min/])
  await press('Service Out')
  await expect(figures).toContainText([/^15 min/, /^30 min/, /^45 min/, /^10 min/])
  await press('Regroup In')
  // One hour and ten minutes are kept as 60 + 10 = 70 minutes in `timeAllowed`.
  await time.fill('1:10')
  await press('Save')
  await expect(dialog).toHaveCount(0)
  // Service was chosen before Regroup but is stored after it: the order of the zones is not that
  // of the clicks.
  await expect
    .poll(() => drawnOptions(page))
    .toEqual({
      zones: [
        { type: 'regroup', direction: 'in' },
        { type: 'service', direction: 'out' },
      ],
      timeAllowed: 70,
    })
})

test('what was chosen in the dialog stays when another row is clicked', async ({ page }) => {
  await begin(page, 'road_rally')
  await drop(page, { ...icons.timeControl, options: { zones: [] } }, '.notescanvas')
  const dialog = page.getByRole('dialog', { name: 'Time Control Properties' })
  await dialog.getByRole('button', { name: 'Service Out', exact: true }).press('Space')
  await page.evaluate("store.commit('waypointSelected', 1)")
  // Ordinal 1 is the first row, while the dialog belongs to the second. Nobody presses Save here,
  // and the zone is kept all the same.
  await page.locator('.waypoint[data-ordinal="1"]').click({ position: { x: 30, y: 30 } })
  await expect(dialog).toHaveCount(0)
  await expect
    .poll(() => drawnOptions(page))
    .toMatchObject({ zones: [{ type: 'service', direction: 'out' }] })
})

test("another icon's dialog takes the place of the open one, whose entries stay", async ({ page }) => {
  await begin(page, 'road_rally')
  await drop(page, { ...icons.timeControl, options: { zones: [] } }, '.notescanvas')
  const zones = page.getByRole('dialog', { name: 'Time Control Properties' })
  await zones.getByLabel('CUSTOM ZONE NAME').fill('Town hall')
  await zones.getByRole('button', { name: 'Custom In', exact: true }).press('Space')
  // The time control was not saved by hand; the arrival of the next dialog has to store its label.
  await drop(page, { ...icons.waypointMasked, options: { open: 300, clear: 200 } }, '.notescanvas')

  await expect(zones).toHaveCount(0)
  await expect
    .poll(() => drawnOptions(page))
    .toMatchObject({ zones: [{ type: 'custom', label: 'Town hall' }] })
  const next = page.getByRole('dialog', { name: 'Waypoint Properties' })
  await expect(next.getByLabel('Open Radius (m):')).toHaveValue('300')
})

test('a code always leads to the address beside it, and goes without one', async ({ program, page }) => {
  await begin(page, 'cross_country')
  const catalogueCode = { id: 'code', name: 'QR URL', src: icons.radio.src, options: { url: '' } }
  await drop(page, catalogueCode, '.notescanvas')
  const dialog = page.getByRole('dialog')
  const address = dialog.getByLabel('Add Custom URL for QR Code')

  // The largest QR code holds 2953 bytes, so 3000 letters cannot fit.
  await address.fill('x'.repeat(3000))
  await page.keyboard.press('Enter')
  await expect(dialog).toContainText('This Address Is Too Long for a QR Code')
  await address.fill('https://rally.example/a')
  await page.keyboard.press('Enter')
  await expect(dialog).toHaveCount(0)
  await expect
    .poll(() => drawnOptions(page))
    .toEqual({
      url: 'https://rally.example/a',
      src: expect.stringMatching(/^data:image\/png/) as unknown,
    })
  // The drop and the address given to it are one step: a single undo removes the icon altogether.
  await program.clickMenuId('undo')
  await expect.poll(() => drawnOptions(page)).toBeUndefined()

  // Puts a known step before the drop. What the undo at the end takes back then shows whether the
  // abandoned drop has left a step behind.
  await program.commit('setHundredthsStyle', 'outline')
  await drop(page, { ...catalogueCode, id: 'other' }, '.tulipcanvas')
  await expect(address).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(dialog).toHaveCount(0)
  const state = () =>
    read(page, ({ roadbook }) => [
      roadbook.roadbook.waypoints[1]!.tulip.elements.length,
      roadbook.roadbook.settings.hundredthsStyle,
      roadbook.commandHistory.canRedo(),
    ])
  // The 1 is the element that was there before the drop. The code without an address is gone, the
  // setting stands, and there is nothing to redo.
  await expect.poll(state).toEqual([1, 'outline', false])
  await page.keyboard.press('Control+z')
  // The undo reaches the setting at once, from 'outline' back to 'on', with no trace of the drop
  // in between.
  await expect.poll(state).toEqual([1, 'on', true])
})

test('an undo in the dialog takes back what was chosen there, then the drop that has opened it', async ({
  program,
  page,
}) => {
  await begin(page, 'road_rally')
  await program.commit('toggleRoadbookUnits', 'statute')
  await drop(page, { ...icons.timeControl, options: { zones: [] } }, '.notescanvas')
  const dialog = page.getByRole('dialog')
  const chosen = dialog.locator('td').getByRole('button', { pressed: true })
  for (const name of ['Service Out', 'Regroup In'])
    await dialog.getByRole('button', { name, exact: true }).click()
  await expect(chosen).toHaveCount(2)
  await page.keyboard.press('Control+z')
  await expect(chosen).toHaveCount(1)
  await page.keyboard.press('Control+y')
  await expect(chosen).toHaveCount(2)
  // Two zones are chosen by now, and each undo takes one of them: 2, 1, 0.
  for (const left of [1, 0]) {
    await page.keyboard.press('Control+z')
    await expect(chosen).toHaveCount(left)
  }
  // Nothing chosen is left to take back, so this undo reaches the drop itself and closes the
  // dialog with it.
  await page.keyboard.press('Control+z')
  await expect(dialog).toHaveCount(0)
  expect(await drawnOptions(page)).toBeUndefined()

  // The dialog of an icon that has stood there for long leaves the roadbook's steps alone.
  await page.keyboard.press('Control+y')
  const drawn = () => read(page, ({ roadbook }) => roadbook.roadbook.waypoints[1]!.notes.elements[0])
  await expect.poll(drawn).toBeDefined()
  const css = { left: '100px', top: '100px' }
  // Opened through the store for an icon that is already drawn, not by a drop.
  await program.commit('showPropertiesPane', { waypointId: 1, obj: await drawn(), css })
  await dialog.getByRole('button', { name: 'Cancel' }).focus()
  // Were this undo to reach the roadbook, it would take back the drop, and `drawn` would find
  // nothing at the end.
  await page.keyboard.press('Control+z')
  await page.keyboard.press('Enter')
  await expect(dialog).toHaveCount(0)
  expect(await drawn()).toBeDefined()
})
