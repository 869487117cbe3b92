/*
 * Loads made-up routes into the running program and checks the list of rows: the figures shown,
 * selection and focus, copying and deleting, the toolbar, the first page, section headers and
 * scrolling. Tests act through mouse and keys or commit to the store directly, then compare the
 * page with the state that read returns. Since both follow an action with some delay, most checks
 * poll. Rows are counted from 1 on the page, waypoints from 0 in the store.
 */
import type { Page } from '@playwright/test'
import { getEmptySectionHeader } from '../../src/model/sections'
import type { Format, Waypoint } from '../../src/model/types'
import type { ProgramStore } from '../../src/stores'
import { icons } from '../fixtures/icons'
import { makeRoute } from '../fixtures/makeRoute'
import { routeNorth } from '../fixtures/routeNorth'
import { expect, test } from './program'
import { firstObject, read, showRoute } from './route'

/** In the page. */
declare const store: ProgramStore

/**
 * The ordinal counts visible rows only. Where a route has hidden waypoints, row 3 is not the
 * waypoint at index 2.
 */
const row = (page: Page, ordinal: number) => page.locator(`.waypoint[data-ordinal="${ordinal}"]`)
const control = (): Partial<Waypoint> => ({ waypointIcon: { ...icons.waypointMasked, eId: 'control' } })

test('distances and headings of a known route are read off its rows', async ({ page }) => {
  const show = (format: Format) => showRoute(page, routeNorth(format, [[0], [10.853], [13.649], [999.996]]))
  const texts = async (ordinal: number) => {
    const all = await row(page, ordinal).locator('.over-canvases text').allTextContents()
    return all.map((text) => text.trim())
  }

  // Row 3 lies at 13.649 km, shown as 13,65, and 13.649 - 10.853 = 2.796 is shown as 2,80. The
  // last row, at 999.996, rounds up to a full thousand and starts again at 0,00; its leg of
  // 986.347 keeps one decimal. No leg leaves it, so it has no heading.
  await show('cross_country')
  expect(await texts(3)).toEqual(expect.arrayContaining(['13,65', '2,80', '0°', '3']))
  expect(await texts(4)).toEqual(expect.arrayContaining(['0,00', '986,4', '---°']))
  // Here row 3 also tells the way to the next row, 999.996 - 13.649 = 986.347, with two decimals.
  await show('road_rally')
  expect(await texts(3)).toEqual(expect.arrayContaining(['13,65', '2,80', '986,35', '3']))
  // An exact match this time: this format must show nothing besides the two distances.
  await show('cross_country_dakar')
  expect(await texts(3)).toEqual(['13,65', '2,80'])
  await expect(page.locator('#summary_header')).toContainText('1000')
})

test('an edit shows at once in all rows, also in those out of view', async ({ page }) => {
  await showRoute(
    page,
    routeNorth(
      'cross_country',
      Array.from({ length: 40 }, (_, km) => [km]),
    ),
  )
  // All of this runs inside the page because only one microtask may pass between the commit and
  // the reading. Checks from outside would wait and so miss a row that is updated late.
  const last = await page.evaluate(async () => {
    const { waypoints } = store.state.roadbook.roadbook
    // A new start 0.01 degrees further south adds about 1.11 km to the rows after it: the last
    // goes from 39 to 40,11 and from ordinal 40 to 41, while its own leg stays 1,00.
    store.commit('insertWaypoint', { ...waypoints[0]!, t_uuid: '', waypointid: 0, lat: -0.01 })
    await Promise.resolve()
    const row = [...document.querySelectorAll<HTMLElement>('.waypoint')].at(-1)!
    const cells = [...row.querySelectorAll<HTMLElement>('.cell')]
    return [row.textContent, ...[row, ...cells].map((element) => element.dataset.ordinal)]
  })
  expect(last).toEqual([expect.stringMatching(/40,11.*1,00.*41/), '41', '41', '41'])
})

test('a selected row goes by a key, and its undo shows where it came back', async ({ program, page }) => {
  const km = Array.from({ length: 40 }, (_, at): [number] => [at])
  await showRoute(page, routeNorth('cross_country', km))
  await row(page, 1).click({ position: { x: 60, y: 20 } })
  await expect(row(page, 1)).toHaveClass(/selected/)
  await page.keyboard.press('Delete')
  await expect(page.locator('.waypoint')).toHaveCount(39)

  // The list is taken to its far end first, so that the undo has to scroll back to the row it
  // restores.
  await row(page, 39).scrollIntoViewIfNeeded()
  await program.clickMenu('Edit', 'Undo')
  await expect(row(page, 1)).toBeInViewport()
  await page.keyboard.press('Escape')
  await program.clickMenu('Edit', 'Select All')
  await expect(page.locator('.waypoint.marked')).toHaveCount(40)
  // A plain click on one row ends the marking of all 40, so Delete takes one row and leaves 39.
  await row(page, 1).click({ position: { x: 60, y: 20 } })
  await page.keyboard.press('Delete')
  await expect(page.locator('.waypoint')).toHaveCount(39)
})

test('keys change the row that is marked, and none where none is', async ({ page }) => {
  const hidden = { show: false }
  // Six waypoints but four rows: row 3 is the one at 2 km, index 3 in the store.
  const entries: [number, Partial<Waypoint>?][] = [[0], [1], [1.5, hidden], [2], [2.5, hidden], [3]]
  await showRoute(page, routeNorth('cross_country', entries))
  const drawings = () =>
    read(page, ({ roadbook }) => roadbook.roadbook.waypoints.map(({ tulip }) => tulip.elements.length))
  const marked = page.locator('.waypoint.selected')
  await row(page, 3).click({ position: { x: 60, y: 20 } })
  await expect(marked).toHaveCount(1)
  await page.keyboard.press('Delete')
  await expect(marked).toHaveCount(0)
  // With no row marked, none of these keys may fall through to a neighbour: the five remaining
  // drawings keep their single element.
  for (const key of ['Delete', 'ControlOrMeta+x', '4']) await page.keyboard.press(key)
  expect(await drawings()).toEqual([1, 1, 1, 1, 1])

  await page.keyboard.press('ControlOrMeta+z')
  await expect(marked).toHaveAttribute('data-ordinal', '3')
  await page.keyboard.press('4')
  // The key 4 adds two elements to the restored row, 1 to 3, and leaves the hidden neighbours as
  // they were.
  await expect.poll(drawings).toEqual([1, 1, 1, 3, 1, 1])
  await page.keyboard.press('Delete')
  await expect.poll(drawings).toEqual([1, 1, 1, 1, 1])
  // Although the marked row is gone, the arrow still starts from its place: up from there is row
  // 2.
  await page.keyboard.press('ArrowUp')
  await expect(row(page, 2).locator('.tulipcanvas')).toBeFocused()
})

test('a row is selected by a click, and its own icon is the one to remove', async ({ page }) => {
  await showRoute(page, routeNorth('cross_country', [[0, control()], [1, control()], [2]]))
  await row(page, 1).click({ position: { x: 60, y: 20 } })
  await expect.poll(() => read(page, (state) => state.roadbook.selectedWptId)).toBe(0)

  await page.keyboard.press('ArrowDown')
  await expect.poll(() => read(page, (state) => state.roadbook.selectedWptId)).toBe(1)
  await expect(row(page, 2).locator('.tulipcanvas')).toBeFocused()
  // Selects row 1 again, so that the menu opened on row 2 has to act on its own row and not on the
  // selected one. Both icons share one eId, which can't tell them apart.
  await page.keyboard.press('ArrowUp')

  await row(page, 2)
    .locator('.waypointIcon')
    .click({ button: 'right', position: { x: 8, y: 8 } })
  await page.getByRole('menuitem', { name: `Remove ${icons.waypointMasked.name}` }).click()
  await expect(row(page, 2).locator('.waypointIcon')).toHaveCount(0)
  await expect(row(page, 1).locator('.waypointIcon')).toHaveCount(1)
})

test('of two rows clicked one after the other, the second keeps the selection and the keys', async ({
  page,
}) => {
  await showRoute(page, routeNorth('cross_country', [[0], [1], [2]]))
  await row(page, 1).locator('.tulipcanvas').click()
  // The pauses leave time for anything a click sets off late, which could otherwise pull the
  // selection or the keys back to the first row unnoticed.
  await page.waitForTimeout(150)
  await row(page, 2).locator('.tulipcanvas').click()
  await page.waitForTimeout(150)
  await page.keyboard.press('4')
  await expect.poll(() => read(page, (state) => state.roadbook.selectedWptId)).toBe(1)
  const roads = await read(page, ({ roadbook }) =>
    roadbook.roadbook.waypoints.map(
      ({ tulip }) => tulip.elements.filter(({ type }) => type === 'Road').length,
    ),
  )
  expect(roads).toEqual([0, 2, 0])
})

test('a row clicked beside its drawings is copied as a whole, an icon within them alone', async ({
  page,
}) => {
  const route = routeNorth('cross_country', [[0], [1], [2]])
  // The icon lies where the later click on the drawing goes, at 150, 40.
  const icon = { type: 'Icon', eId: 'radio', src: icons.radio.src, x: 150, y: 40 } as const
  route.waypoints[1]!.tulip.elements.push(icon)
  await showRoute(page, route)
  const elements = () =>
    read(page, ({ roadbook }) => roadbook.roadbook.waypoints.map(({ tulip }) => tulip.elements.length))
  // Beside the drawings, the click selects the row itself, so pasting adds a fourth waypoint with
  // the same two elements. After the click on the icon, pasting adds to the drawing instead, and
  // its count goes from 2 to 3.
  await row(page, 2).click({ position: { x: 60, y: 20 } })
  await page.keyboard.press('ControlOrMeta+c')
  await page.keyboard.press('ControlOrMeta+v')
  await expect.poll(elements).toEqual([1, 2, 2, 1])

  await row(page, 2)
    .locator('.tulipcanvas')
    .click({ position: { x: 150, y: 40 } })
  await page.keyboard.press('ControlOrMeta+c')
  await page.keyboard.press('ControlOrMeta+v')
  await expect.poll(elements).toEqual([1, 3, 2, 1])
})

test('the toolbar changes and deletes what is selected in a drawing', async ({ page }) => {
  await showRoute(page, makeRoute({ points: 400, waypoints: 4 }))
  const toolbar = page.locator('#roadbookpane').getByRole('toolbar').first()
  await toolbar.getByRole('button', { name: 'Next Waypoint' }).click()
  const tulip = row(page, 1).locator('.tulipcanvas')
  const roads = () =>
    read(
      page,
      ({ roadbook: { roadbook } }) =>
        roadbook.waypoints[0]!.tulip.elements.filter(({ type }) => type === 'Road').length,
    )
  const before = await roads()

  // The steps send moves between press and release instead of one jump. The dropped road must stay
  // selected, which the highlighted tools show; the delete button then removes just that one.
  await toolbar.getByTitle('Tarmac Road').dragTo(tulip, { targetPosition: { x: 160, y: 60 }, steps: 9 })
  await expect.poll(roads).toBe(before + 1)
  await expect(page.locator('.road-tools.highlight')).toHaveCount(2)
  await toolbar.getByRole('button', { name: 'Delete Selected Objects' }).click()
  await expect.poll(roads).toBe(before)
})

test('the keys go along to the row that the toolbar or an arrow key leads to', async ({ page }) => {
  await showRoute(page, routeNorth('cross_country', [[0], [1], [2]]))
  await row(page, 1).locator('.tulipcanvas').click()
  const toolbar = page.locator('#roadbookpane').getByRole('toolbar').first()
  // The click leaves the focus on the button by itself; it has to be passed on to the row, or the
  // next key would miss the drawing.
  await toolbar.getByRole('button', { name: 'Next Waypoint' }).click()
  await expect(row(page, 2).locator('.tulipcanvas')).toBeFocused()

  await row(page, 1)
    .locator('.tulipcanvas')
    .click({ position: { x: 10, y: 10 } })
  await page.keyboard.press('ArrowDown')
  await expect(row(page, 2).locator('.tulipcanvas')).toBeFocused()
})

test('the menu of a drawing acts on what is selected in it', async ({ page }) => {
  await showRoute(page, makeRoute({ points: 400, waypoints: 4 }))
  const notes = row(page, 2).locator('.notescanvas')
  const texts = () =>
    read(page, ({ roadbook: { roadbook, revisions } }) => {
      // The shown list translates a row's place into an index among all waypoints, so the second
      // row is found even if hidden ones lie before it.
      const { elements } = roadbook.waypoints[revisions.shown[1]!]!.notes
      return elements.filter(({ type }) => type === 'Text').length
    })
  await expect.poll(texts).toBe(1)
  await notes.click({ button: 'right', position: await firstObject(notes) })
  await page.getByRole('menuitem', { name: 'Delete', exact: true }).click()
  await expect.poll(texts).toBe(0)
})

test('the first page is typed in its place, and its locations count as changes', async ({
  program,
  page,
}) => {
  await showRoute(page, routeNorth('cross_country', [[0], [5]]))
  const title = page.getByLabel('Type Roadbook Name Here')
  const stored = () => read(page, (state) => state.roadbook.roadbook.name)
  // Gives the undo below a stored name to return to. One undo must take back all of the typed
  // 'Stage 1' at once.
  await program.commit('editRoadbookHeader', { property: 'name', text: 'Old name' })
  await title.press('ControlOrMeta+a')
  await title.pressSequentially('Stage 1')
  await expect.poll(stored).toBe('Stage 1')
  await title.press('ControlOrMeta+z')
  await expect(title).toHaveValue('Old name')
  expect(await stored()).toBe('Old name')

  // Without this, the edits of the name above could be what makes needsSave true, and the check on
  // the location would prove nothing.
  await program.commit('saveSuccessful')
  const start = page.getByLabel('START', { exact: true })
  await expect(start).toHaveValue("0°00.000'N\n0°00.000'E")
  await start.fill('Bivouac')
  await start.blur()
  expect(
    await read(page, (state) => [state.roadbook.roadbook.startlocation, state.roadbook.needsSave]),
  ).toEqual(['Bivouac', true])
  // Unlike the location's earlier text, these two characters are not stored yet. The undo must
  // drop them and stop there, without touching the location or the name.
  await start.pressSequentially(' 7')
  await start.press('ControlOrMeta+z')
  await expect(start).toHaveValue('Bivouac')
  expect(await stored()).toBe('Old name')
  // An emptied location falls back to the coordinates of the start.
  await start.fill('')
  await start.blur()
  await expect(start).toHaveValue(/^0°/)
})

test('a QR code is stored when it is saved, not when it is cancelled', async ({ page }) => {
  const code = () => read(page, (state) => state.roadbook.roadbook.settings.customQRCodeImage)
  // Cancel has to come first: after Save a code would be stored, and the check for none would
  // fail.
  for (const [button, stored] of [
    ['Cancel', /^$/],
    ['Save', /^data:image\/png/],
  ] as const) {
    await page.getByTitle('Click to add custom QR code').click()
    await page.getByLabel('Add Custom URL for QR Code').fill('https://rally.example/stage-1')
    await page.getByRole('button', { name: button, exact: true }).click()
    await expect(page.getByRole('dialog')).toHaveCount(0)
    // Read once, without polling, so the code must be stored by the time the dialog has closed.
    expect((await code()) ?? '').toMatch(stored)
  }
})

test('a section header follows the store in all fields but the one typed in', async ({ program, page }) => {
  // A function, so that each waypoint gets a header object of its own and an edit of one can't
  // show in the other.
  const header = () => ({ sectionHeader: getEmptySectionHeader(true) })
  await showRoute(page, routeNorth('road_rally', [[0, header()], [12.5, header()], [20]]))
  const [first, second] = [0, 1].map((index) => page.locator('.section-header').nth(index))
  // The section is 12.5 km long; in 30 minutes that makes 25 km/h.
  await first!.getByLabel('Time Allowed').fill('30')
  await expect(first!).toContainText('25.00 kph')
  // No blur follows: the finish of one section must become the start of the next while it is being
  // typed. The focus then stays in this field as the day is changed from outside.
  await first!.getByLabel('TC Finish Name').pressSequentially('Service')
  await expect(second!.getByLabel('TC Start Name')).toHaveValue('Service')
  await program.commit('updateWaypointHeader', { waypointId: 0, field: 'day', value: '2' })
  await expect(first!.getByLabel('Day')).toHaveValue('2')
})

test('the list stays where it is when the pointer comes to a drawing cut off at its top', async ({
  page,
}) => {
  const kilometres = Array.from({ length: 20 }, (_, km): [number] => [km])
  await showRoute(page, routeNorth('cross_country', kilometres))
  const moves = await page.evaluate(async () => {
    const list = document.getElementById('roadbook-info')!
    const found: number[] = []
    for (const cell of [...document.querySelectorAll('.tulipcanvas')].slice(0, 12)) {
      // Leaves the cell's top 60 pixels above the list's upper edge: a cell 300 below that edge is
      // scrolled by 360.
      const top = cell.getBoundingClientRect().top - list.getBoundingClientRect().top + 60
      list.scrollBy({ top, behavior: 'instant' })
      await new Promise((done) => setTimeout(done, 200))
      const before = list.scrollTop
      cell.dispatchEvent(new PointerEvent('pointerenter'))
      // Two frames, so that a scroll begun by the pointer event has been carried out before the
      // position is compared.
      await new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done)))
      found.push(list.scrollTop - before)
    }
    return found
  })
  expect(moves).toEqual(Array(12).fill(0))
})

test('the list stays at the row that is read', async ({ program, page }) => {
  await showRoute(page, makeRoute({ points: 2000, waypoints: 40 }))
  const read20 = async () => {
    const box = await row(page, 20).boundingBox()
    return Math.round(box!.y)
  }
  await row(page, 20).evaluate((element) => element.scrollIntoView({ behavior: 'instant' }))
  const before = await read20()
  // Another style lays out the rows anew, above row 20 as well. The column headers show that the
  // new layout is there before the row is measured again; a pixel or two may be lost to rounding.
  await program.commit('updateRoadbookMetadata', { current_style: 'road_rally' })
  await expect(page.locator('.column-headers').first()).toBeAttached()
  await expect.poll(async () => Math.abs((await read20()) - before)).toBeLessThan(3)
})
