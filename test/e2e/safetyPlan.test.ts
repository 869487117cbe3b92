/*
 * Works the Safety Planner with mouse and keyboard on a real map and checks the result in the
 * page's store. `openPlanner` begins each test: it shows a route, centres the map on its third
 * waypoint and returns the middle in window pixels, from which the clicks are then measured. Steps
 * build on one another within a test, so an item placed early is the one moved, deleted or brought
 * back later. Results are mostly polled, since the store may change after the click or key has
 * returned.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from '@playwright/test'
import type { ProgramStore } from '../../src/stores'
import { makeRoute } from '../fixtures/makeRoute'
import { expect, test } from './program'
import { read, showRoute } from './route'

/** In the page. */
declare const store: ProgramStore

// Given at the top level, this holds for every test in the file.
test.use({ start: { env: { ORGANIZER_SUITE: 'on' } } })

/** Opens the planner with a waypoint in the middle of the map, and gives the middle. */
async function openPlanner(page: Page): Promise<{ x: number; y: number }> {
  // The clicks lie up to 120 pixels from the middle, so the window gets a fixed size that leaves
  // room for them.
  await page.setViewportSize({ width: 1400, height: 900 })
  await expect(page.locator('#map canvas')).toBeVisible()
  await showRoute(page, makeRoute({ points: 60, waypoints: 5 }))
  await page.evaluate(() => {
    // `shown` holds indexes into the waypoints, not the waypoints themselves. Of the five shown
    // among 60 points, entry 2 is the third, which the planner calls Post 3.
    const index = store.state.roadbook.revisions.shown[2]!
    store.state.view.mapAnimations = false
    store.commit('waypointSelected', index)
    store.commit('scrollMapToWithZoom', index)
  })
  // The middle is of use only when the map has arrived at the waypoint, so the planner isn't
  // opened before the zoom is reached.
  await expect.poll(() => read(page, ({ view }) => view.mapPosition.zoom)).toBe(18)
  await page.evaluate(() => store.commit('toggleGeoSafetyMode'))
  await expect(page.getByRole('region', { name: 'Safety Planner' })).toBeVisible()
  const { x, y, width, height } = (await page.locator('#map').boundingBox())!
  return { x: x + width / 2, y: y + height / 2 }
}
/**
 * Gathers the items of the whole roadbook in waypoint order. A waypoint without a list counts as
 * empty, so a length here is the total over all posts.
 */
const items = (page: Page) =>
  read(page, ({ roadbook }) =>
    roadbook.roadbook.waypoints.flatMap(({ geoSafetyItems = [] }) => geoSafetyItems),
  )

test('items are placed, named, drawn, moved and deleted', async ({ page }) => {
  const { x, y } = await openPlanner(page)
  const planner = page.getByRole('region', { name: 'Safety Planner' })

  await planner.getByRole('button', { name: 'Post Chief' }).click()
  // The first click places the post and Escape ends the placing. The second click, on the same
  // pixel, then opens the post instead of placing another; the list below has to hold exactly one.
  await page.mouse.click(x + 60, y)
  await page.keyboard.press('Escape')
  await page.mouse.click(x + 60, y)
  // The angle brackets have to come back as typed, not be taken for markup.
  await page.getByLabel('Call sign').fill('Ford <1>')
  await page.getByRole('button', { name: 'Save' }).click()
  await expect.poll(() => items(page)).toMatchObject([{ iconId: 'post-chief', name: 'Ford <1>' }])

  await planner.getByRole('button', { name: 'Spectator Area' }).click()
  for (const [right, down] of [
    [-120, -60],
    [-40, -60],
  ] as const)
    await page.mouse.click(x + right, y + down)
  // The double click sets the last corner and closes the area. It has to add one corner, not two:
  // with the two clicks before it that makes the three coordinates expected below.
  await page.mouse.dblclick(x - 40, y + 20)
  await expect(page.getByLabel('Spectator area details')).toBeVisible()
  await page.getByLabel('TAPING').selectOption('Rope Wrapped')
  // A wrong corner of the next area must not cost this one.
  await page.mouse.click(x - 40, y + 80)
  await page.keyboard.press('Backspace')
  await planner.getByRole('button', { name: 'Label: Click Map to Add Text' }).click()
  await page.mouse.click(x + 60, y + 80)
  // The spaces around the text have to be gone in the stored label.
  await page.getByPlaceholder('Label text').fill(' Gate A ')
  await page.keyboard.press('Enter')
  await expect
    .poll(() => items(page))
    .toMatchObject([
      {},
      { coordinates: [{}, {}, {}], spectatorArea: { tapingRequirement: 'ropeWrapped' } },
      { text: 'Gate A' },
    ])

  await page.keyboard.press('Escape')
  // What is hidden can't be taken.
  const selected = () => read(page, ({ view }) => view.geoSafetySelectedItemId)
  await page.evaluate(() => store.commit('setGeoSafetyLayerVisible', false))
  await page.mouse.click(x + 60, y)
  expect(await selected()).toBeNull()
  await page.evaluate(() => store.commit('toggleGeoSafetyLayerVisible'))

  // `read` hands over a copy from the page, so this keeps the old place while the item itself is
  // moved.
  const [before] = (await items(page)) as { lng: number }[]
  await page.mouse.move(x + 60, y)
  await page.mouse.down()
  // Goes 50 pixels to the right in five moves, as a drag would, which has to raise the longitude.
  await page.mouse.move(x + 110, y, { steps: 5 })
  await page.mouse.up()
  await expect.poll(async () => ((await items(page))[0] as { lng: number }).lng).toBeGreaterThan(before!.lng)
  // The popup of what was moved takes no key from the map.
  await page.keyboard.press('Delete')
  await expect.poll(() => items(page)).toHaveLength(2)
  // The key has to delete the item, not the selected waypoint, so the 60 points are counted too.
  expect(await read(page, ({ roadbook }) => roadbook.roadbook.waypoints.length)).toBe(60)

  // Deleted, moved, the label, the taping, the area, the name, placed: each is a step.
  const deleted = await items(page)
  await page.keyboard.press('Control+z')
  await page.keyboard.press('Control+z')
  await expect.poll(async () => (await items(page))[0]).toEqual(before)
  // The two undos above brought back the deleted item and its old place, which makes three items.
  // From there: the label goes (2), the taping is reset (2), the area goes (1), the name is reset
  // (1) and the post goes (0).
  for (const count of [2, 2, 1, 1, 0]) {
    await page.keyboard.press('Control+z')
    await expect.poll(() => items(page)).toHaveLength(count)
  }
  // Seven redos match the two and five undos, and have to end in the state read before the first
  // undo.
  for (let steps = 0; steps < 7; steps++) await page.keyboard.press('Control+y')
  await expect.poll(() => items(page)).toEqual(deleted)

  // What was half drawn ends with its roadbook.
  await planner.getByRole('button', { name: 'Spectator Area' }).click()
  // The square bends the three clicks into a V: they lie 60, 0 and 60 pixels below the middle, so
  // the corners don't fall on one line.
  for (const right of [-60, 0, 60]) await page.mouse.click(x + right, y + right ** 2 / 60)
  const corners = () => read(page, ({ view }) => view.geoSafetyDrawingVertices.length)
  await expect.poll(corners).toBe(3)
  // While an area is being drawn, undo takes back its last corner, from 3 to 2, and leaves the two
  // finished items alone.
  await page.keyboard.press('Control+z')
  await expect.poll(corners).toBe(2)
  expect(await items(page)).toHaveLength(2)
  await showRoute(page, makeRoute({ points: 60, waypoints: 5 }))
  // Enter would finish a drawing that had survived the change of roadbook, and so leave an item in
  // the new one.
  await page.keyboard.press('Enter')
  await expect.poll(() => read(page, ({ view }) => view.geoSafetyDrawingMode)).toBe('none')
  expect(await items(page)).toEqual([])
})

test('nothing is lost of what is typed at speed, nor from a save in the middle of it', async ({
  program,
  page,
}) => {
  const { x, y } = await openPlanner(page)
  await page.getByRole('button', { name: 'Post Chief' }).click()
  await page.mouse.click(x + 60, y)
  const header = page.getByRole('region', { name: 'Safety plan post' })
  await header.getByTitle('The marshals on this post').click()
  await header.getByLabel('Name', { exact: true }).click()
  for (const text of ['Jean Martin', 'LIMA 2', '+33 601 234 567']) {
    // Tab leaves the field and goes on to the next, so the three texts land in name, call sign and
    // phone without a click between them.
    await page.keyboard.type(text, { delay: 20 })
    await page.keyboard.press('Tab')
  }
  const contact = { name: 'Jean Martin', callSign: 'LIMA 2', phone: '+33 601 234 567' }
  expect(await items(page)).toMatchObject([{ contact }])

  await header.getByLabel('POST NAME').fill('Old Mill')
  const path = join(program.folder, 'stage.vl2')
  // With a path already set, the save below writes there and no file dialog has to be answered.
  await page.evaluate((filepath) => store.commit('setState', { filepath }), path)
  await page.keyboard.press('ControlOrMeta+s')
  await expect(page.getByText('File Saved Successfully')).toBeVisible()
  expect(readFileSync(path, 'utf8')).toContain('Old Mill')
  // The field was never left, yet its text is in the file. The focus has to stay, as the next
  // letters are typed without another click and have to follow "Old Mill".
  await expect(header.getByLabel('POST NAME')).toBeFocused()

  await page.keyboard.type(' West')
  // The selection changes through the store while the field still has the focus. The text has to
  // go to the third post, where it was typed, not to the fourth, which is selected now.
  await page.evaluate(() => store.commit('waypointSelected', store.state.roadbook.revisions.shown[3]!))
  const names = () =>
    read(page, ({ roadbook: { roadbook, revisions } }) =>
      revisions.shown.map((index) => roadbook.waypoints[index]!.safetyData?.postName),
    )
  await expect.poll(names).toEqual([undefined, undefined, 'Old Mill West', undefined, undefined])

  await page.getByRole('button', { name: 'Label: Click Map to Add Text' }).click()
  for (const [text, right] of [
    ['Gate A', 60],
    ['Gate B', 120],
  ] as const) {
    await page.mouse.click(x + right, y + 80)
    await page.keyboard.type(text.slice(0, 4))
    // "Gate" is typed, the window loses the focus, and the undo has to take those four letters
    // back. Otherwise typing the full text would give "GateGate A". No Enter follows, so the next
    // click or the new selection has to keep the label.
    await page.evaluate(() => dispatchEvent(new Event('blur')))
    await page.keyboard.press('Control+z')
    await page.keyboard.type(text)
  }
  // The labels belong to the fourth post, entry 3. Deleting entry 1 leaves four posts and moves
  // the labels to entry 2.
  await page.evaluate(() => store.commit('waypointSelected', store.state.roadbook.revisions.shown[1]!))
  await program.clickMenu('Edit', 'Delete Selected')
  const labels = () =>
    read(page, ({ roadbook: { roadbook, revisions } }) =>
      revisions.shown.map((index) =>
        (roadbook.waypoints[index]!.geoSafetyItems ?? []).flatMap((item) =>
          item.type === 'label' ? item.text : [],
        ),
      ),
    )
  await expect.poll(labels).toEqual([[], [], ['Gate A', 'Gate B'], []])
})

test('a post keeps its record, and its area comes back as it was set', async ({ page }) => {
  const { x, y } = await openPlanner(page)
  const header = page.getByRole('region', { name: 'Safety plan post' })
  await header.getByTitle('Notes for this post').click()
  await expect(header.getByRole('textbox', { name: 'NOTES' })).toBeFocused()
  await page.keyboard.type('Gate code 12')
  await header.getByRole('button', { name: 'Done' }).click()
  await header.getByLabel('POST NAME').fill('Ford')
  await header.getByTitle('Radio: click to cycle').click()
  // Stores the present view of the map for this post; `set` below reads the same view for
  // comparison.
  await page.getByRole('button', { name: 'Set Post Area' }).click()
  await expect(page.getByText('Post Area Stored for Post 3')).toBeVisible()
  const record = () =>
    read(page, ({ roadbook: { roadbook, selectedWptId } }) => roadbook.waypoints[selectedWptId]!.safetyData)
  expect(await record()).toMatchObject({ postName: 'Ford', radioType: 'M', covers: [] })

  const camera = () => read(page, ({ view }) => view.mapPosition)
  const set = await camera()
  await page.evaluate(() => store.dispatch('panToRoute'))
  // Started from zoom 18, this shows that the map has really left the stored view before it is
  // called back.
  await expect.poll(async () => (await camera()).zoom).toBeLessThan(17)
  await page.getByRole('button', { name: 'View Post Area' }).click()
  await expect
    .poll(async () => Math.abs(Number((await camera()).zoom) - Number(set.zoom)))
    .toBeLessThan(0.004)
  expect((await camera()).lat).toBeCloseTo(Number(set.lat), 6)

  // The planner still waits for the ground there; who moves on meanwhile keeps the new view.
  await page.mouse.move(x, y)
  await page.mouse.down()
  // Drags the map away right after the view was restored. The two seconds further down give the
  // planner time to pull it back, which it must not do.
  await page.mouse.move(x + 90, y + 40, { steps: 5 })
  await page.waitForTimeout(200)
  await page.mouse.up()
  await expect.poll(async () => (await camera()).lat).not.toBeCloseTo(Number(set.lat), 6)
  const moved = await camera()
  await page.waitForTimeout(2000)
  expect(await camera()).toEqual(moved)
  await page.getByRole('button', { name: 'View Post Area' }).click()
  await expect.poll(async () => (await camera()).lat).toBeCloseTo(Number(set.lat), 6)
  await page.waitForTimeout(2000)
  // This time the map is left alone for two seconds first. A later move has to last as well, so
  // the zoom is looked at after two more.
  await page.evaluate(() => store.dispatch('panToRoute'))
  await page.waitForTimeout(2000)
  expect((await camera()).zoom).toBeLessThan(17)
})
