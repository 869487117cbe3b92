/*
 * Tests the icon palette, from finding and dragging the icons that come with the program to taking
 * in, sorting and exporting the user's own. Pictures are made in memory with pngjs, so their size
 * is known and the size of the resulting icon can be worked out. Results are read in two places:
 * the drawing of the first waypoint in the store, and icons.json in the program's folder, which
 * shows what has really been saved.
 */
import { readFileSync, writeFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import { PNG } from 'pngjs'
import type { IconRecord } from '../../src/model/icons/iconRecord'
import { serialize } from '../../src/serializers/json/serialize'
import { routeNorth } from '../fixtures/routeNorth'
import { expect, test, type Program } from './program'
import { read, showRoute } from './route'

const png = (width: number, height: number, colour = 0x33) => {
  const picture = new PNG({ width, height })
  // The same byte goes into red, green, blue and opacity, so different values give different
  // pictures.
  picture.data.fill(colour)
  return PNG.sync.write(picture)
}
const dataUrl = (data: Buffer) => `data:image/png;base64,${data.toString('base64')}`
/**
 * Read anew from the disk on each call, so that polling it waits for the program to save.
 */
const stored = ({ folder }: Program): IconRecord[] =>
  (JSON.parse(readFileSync(`${folder}/icons.json`, 'utf8')) as { icons: IconRecord[] }).icons

const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true })
/**
 * Only visible tiles count, so those of a tab or group that is hidden do not disturb the numbers.
 */
const tiles = (page: Page) => page.locator('.tiles .picture:visible')
const notes = (page: Page) => page.locator('.waypoint[data-ordinal="1"] .notescanvas')
const drawn = (page: Page) => read(page, ({ roadbook }) => roadbook.roadbook.waypoints[0]!.notes.elements)
/**
 * The steps produce pointer moves on the way, as a drag by hand would, instead of a single jump to
 * the target.
 */
const drop = { targetPosition: { x: 90, y: 50 }, steps: 9 }

test('an icon is found by a part of its name and dragged into the notes', async ({ page }) => {
  await showRoute(page, routeNorth('cross_country', [[0], [1]]))
  await page.getByRole('searchbox').fill('HELI')
  await expect(tiles(page)).toHaveCount(1)
  await tiles(page).dragTo(notes(page), drop)
  await expect
    .poll(() => drawn(page))
    .toMatchObject([{ name: 'Helicopter', src: expect.stringMatching(/^\/icons/) }])

  await page.getByRole('searchbox').press('Escape')
  await expect(page.getByTitle('Start Selective Section')).toBeVisible()
  await showRoute(page, routeNorth('road_rally', [[0], [1]]))
  await expect(tab(page, 'Road & Stage Rally')).toHaveAttribute('aria-selected', 'true')
})

test('keys alone find an icon and put it into the drawing that was worked on', async ({ page }) => {
  await showRoute(page, routeNorth('cross_country', [[0], [1]]))
  // The notes get the focus first, so that the palette has a drawing to put the icon into and to
  // give the focus back to.
  await notes(page).focus()
  await page.getByRole('searchbox').focus()
  await page.keyboard.type('palm')
  for (const key of ['ArrowDown', 'ArrowRight', 'Enter']) await page.keyboard.press(key)
  await expect.poll(() => drawn(page)).toMatchObject([{ name: 'Palm Tree' }])
  await expect(notes(page)).toBeFocused()
})

test('a picture of the user becomes a small icon, which takes its picture along', async ({
  program,
  page,
}) => {
  await showRoute(page, routeNorth('cross_country', [[0], [1]]))
  writeFileSync(`${program.folder}/wide.png`, png(1024, 512))
  // Sixty bytes hold the signature and the header, but not the whole picture: the file looks like
  // a PNG at first and fails on decoding.
  writeFileSync(`${program.folder}/broken.png`, png(1024, 512).subarray(0, 60))
  await tab(page, 'My Icons').click()
  for (const file of ['wide.png', 'broken.png']) {
    await page.getByRole('button', { name: 'Add Icons...' }).click()
    await program.chooseFile(`${program.folder}/${file}`)
  }
  await expect(page.getByText('broken.png')).toBeVisible()
  await expect(tiles(page)).toHaveCount(1)
  const [icon] = stored(program)
  const { width, height } = PNG.sync.read(Buffer.from(icon!.src.split(',')[1]!, 'base64'))
  // The picture is reduced to a quarter, from 1024 by 512, and keeps its shape. In the drawing, 70
  // by 35 has the same ratio of two to one.
  expect([width, height]).toEqual([256, 128])

  await tiles(page).dragTo(notes(page), drop)
  await expect.poll(() => drawn(page)).toMatchObject([{ src: icon!.src, w: 70, h: 35 }])
})

test('an own icon that was stored without its height gets that of its picture', async ({ program, page }) => {
  const path = `${program.folder}/earlier.vl2`
  const route = routeNorth('cross_country', [[0], [1]])
  // Height is left out on purpose. The picture is twice as high as it is wide, so a width of 40
  // must lead to a height of 80.
  const icon = { type: 'Icon' as const, eId: 'tall', src: dataUrl(png(10, 20)), x: 50, y: 50, w: 40 }
  route.waypoints[0]!.notes.elements.push(icon)
  writeFileSync(path, serialize(route))
  // Both ways of reading a file have to fill in the height. Prepending puts the same route in
  // front, so the icon is in the first waypoint again and two points become four.
  for (const action of ['openFile', 'prependTrack'] as const) {
    await program.dispatch(action, path)
    expect(await drawn(page)).toMatchObject([{ w: 40, h: 80 }])
  }
  expect(await read(page, ({ roadbook }) => roadbook.roadbook.waypoints.length)).toBe(4)
})

test.describe('with icons of the user’s own', () => {
  // The index as colour makes three pictures that differ, so none can be taken for a copy of
  // another.
  const icons = ['a', 'b', 'c'].map((id, index) => ({ id, name: id, src: dataUrl(png(9, 9, index)) }))
  test.use({ start: { profile: { 'icons.json': { icons } } } })

  test('they are moved by dragging, and their folders get names', async ({ program, page }) => {
    await tab(page, 'My Icons').click()
    await page.getByTitle('a', { exact: true }).dragTo(page.getByTitle('b', { exact: true }), { steps: 5 })
    // Dropped on its right-hand neighbour, the icon goes behind it.
    await expect.poll(() => stored(program).map(({ id }) => id)).toEqual(['b', 'a', 'c'])
    await page.getByTitle('b', { exact: true }).dragTo(tab(page, 'My Icons 2'), { steps: 5 })
    await expect(tiles(page)).toHaveCount(2)

    await tab(page, 'My Icons 2').click({ button: 'right' })
    await page.getByRole('menuitem', { name: 'Rename Icon Folder' }).click()
    await page.getByRole('dialog').getByRole('textbox').fill('Dunes')
    await page.keyboard.press('Enter')
    await tab(page, 'Dunes').click()
    await expect(tiles(page)).toHaveCount(1)
    await tiles(page).click({ button: 'right' })
    await page.getByRole('menuitem', { name: 'Delete' }).click()
    // The icon that was moved to the second folder is the one deleted, and the order of the others
    // stays.
    await expect.poll(() => stored(program).map(({ id }) => id)).toEqual(['a', 'c'])
  })

  test('only what is in sight of hundreds is drawn, wherever it is scrolled to', async ({
    program,
    page,
  }) => {
    await program.commit('setLayout', 'large')
    await expect(page.getByTitle('Exit CAP')).toBeInViewport()
    // The limit tells drawing what is in sight from drawing the whole set, which has hundreds.
    expect(await tiles(page).count()).toBeLessThan(300)
    await page.locator('.scroller').evaluate((scroller) => scroller.scrollTo(0, scroller.scrollHeight))
    await expect(page.getByTitle('End Speed Limit 180')).toBeInViewport()
    // The button jumps from the end of the list to its group, so tiles that were not drawn until
    // now have to appear.
    await page.getByRole('button', { name: 'Speed', exact: true }).click()
    await expect(page.getByTitle('End Speed Limit 180')).toBeHidden()
    await expect(page.getByTitle('Stop Sign')).toBeInViewport()
  })

  test('a set is taken in without what is no picture, and goes out as it stands', async ({
    program,
    page,
  }) => {
    const set = {
      icons: [
        {
          name: 'good',
          base_image: png(9, 9).toString('base64').replace(/.{60}/g, '$&\n'),
          folder: '__MY_ICONS_1',
        },
        { name: 'web', src: 'https://example.org/a.png' },
        { name: 'page', src: 'data:text/html,<script>alert(1)</script>' },
        null,
      ],
    }
    writeFileSync(`${program.folder}/set.json`, JSON.stringify(set))
    await program.clickMenu('Icons', 'Import Icon Library...')
    await program.chooseFile(`${program.folder}/set.json`)
    // The three are the web address, the page and the null; only the first entry is a picture that
    // can be stored.
    await expect(page.getByText('cannot be used: 3')).toBeVisible()
    await tab(page, 'My Icons 1').click()
    await expect(page.getByTitle('good')).toBeVisible()

    await program.clickMenu('Icons', 'Export Icon Library...')
    await program.chooseFile(`${program.folder}/out.json`)
    await expect(page.getByText('Icon Library Exported Successfully')).toBeVisible()
    // The export must equal the stored file character for character, not merely hold the same
    // icons.
    expect(readFileSync(`${program.folder}/out.json`, 'utf8')).toBe(
      readFileSync(`${program.folder}/icons.json`, 'utf8'),
    )
  })
})
