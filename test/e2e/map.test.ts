/*
 * Checks in the running program how the map gets its tiles, moves its camera and keeps in step
 * with the roadbook and the fixes of a GPS receiver. The fixtures start a local tile server and
 * hand its address to the program through the environment, so the server's answers decide which
 * base the map can show. The tests act with pointer, keys and store commits, then read the store
 * back from the page. What the map reaches in its own time is polled, and the paths the server was
 * asked for show which base is in use.
 */
import type { Page } from '@playwright/test'
import { getEmptyRoute } from '../../src/model/emptyRoute'
import { getEmptyWaypoint } from '../../src/model/emptyWaypoint'
import { makeRoute } from '../fixtures/makeRoute'
import { expect, test as base } from './program'
import { read, showRoute } from './route'
import { startTileServer, type TileServer } from './tileServer'

const CAMERA = { mapPosition: { lat: 45, lon: 6, zoom: 12, pitch: 0, bearing: 0 }, mapAnimations: false }
const view = { ...CAMERA, showLanguagePane: false }

/** Whether the network answers everything with its login page. */
let isLoggedOut = false

/** With a server of map tiles that stands in for the public ones. */
const test = base.extend<{ tiles: TileServer }>({
  // The flag belongs to the module, not to the server, so it is cleared before each server starts.
  // The handler reads it on every request, which lets a test change the answers while the program
  // runs.
  tiles: async ({}, use) => {
    isLoggedOut = false
    const tiles = await startTileServer((path) =>
      path.startsWith('/broken') ? 500 : isLoggedOut ? '<html>Log in</html>' : undefined,
    )
    await use(tiles)
    tiles.close()
  },
  // It depends on the tiles fixture, so the server is there before its address goes into the
  // environment. Satellite and OpenStreetMap lead to paths that answer 500, which leaves
  // OpenTopoMap as the one that can deliver.
  start: async ({ tiles }, use) =>
    use({
      profile: { 'view_config.json': view },
      env: {
        VL_MAP_STYLE_SATELLITE: `${tiles.address}/broken/style.json`,
        VL_TILES_OPENSTREETMAP: `${tiles.address}/broken`,
        VL_TILES_OPENTOPOMAP: `${tiles.address}/topo`,
      },
    }),
})

const note = (page: Page) => page.locator('#roadbook-map [role=status]')

test('a base that does not come is replaced by the first public one that answers; the choice stays', async ({
  page,
  program,
  tiles,
}) => {
  await expect(note(page)).toHaveText(/Google Satellite is not available. The map shows OpenTopoMap instead/)
  await expect.poll(() => tiles.asked.filter((path) => path.startsWith('/topo')).length).toBeGreaterThan(3)
  expect(await read(page, ({ view }) => view.preferredMapSource)).toBe('map-src-google-sat')

  isLoggedOut = true
  const search = page.getByRole('combobox', { name: 'Search' })
  await search.fill('Nowhere')
  await search.press('Enter')
  await expect(page.getByText('Nothing was found.')).toBeVisible()
  // A place far from the starting camera makes the map ask for tiles it has not loaded yet, and
  // these get the login page.
  await search.fill('10, 10')
  await search.press('Enter')
  // A string must match the whole text, unlike the patterns used elsewhere, so the note may not
  // name a replacement here.
  await expect(note(page)).toHaveText('OpenTopoMap is not available.')
  isLoggedOut = false

  // A map of the user's own, whose server counts its rows from the south and answers no pages.
  await program.clickMenu('Map', 'Map Source', 'My Custom Maps', 'Add Custom Map Tile URL...')
  // The braces without a dollar sign stay in the text as placeholders for the program. This
  // address answers 500, and the same field then takes the second one.
  await page.getByLabel('Tile URL').fill(`${tiles.address}/broken/{z}/{x}/{y}`)
  await page.getByRole('button', { name: 'Add', exact: true }).click()
  await expect(page.getByText('Could not load tiles from this URL')).toBeVisible()
  await page.getByLabel('Tile URL').fill(`${tiles.address}/own/{z}/{x}/{y}`)
  await page.keyboard.press('Enter')
  await expect(note(page)).toBeHidden()
  await expect.poll(() => tiles.asked.filter((path) => path.startsWith('/own')).length).toBeGreaterThan(3)

  // Removed again, it leaves the default behind, which is missing as before.
  const [own] = await read(page, ({ view }) => view.customTileLayers)
  await program.commit('removeCustomTileLayer', own!.id)
  await expect(note(page)).toHaveText(/Google Satellite is not available/)
})

test.describe('where no hosted map is set up', () => {
  test.use({
    start: async ({ tiles }, use) =>
      use({ profile: { 'view_config.json': view }, env: { VL_TILES_OPENTOPOMAP: `${tiles.address}/topo` } }),
  })

  test('the first public one takes its place without a word', async ({ page, tiles }) => {
    // The requests come first, because a hidden note proves nothing before the map has begun to
    // load.
    await expect.poll(() => tiles.asked.filter((path) => path.startsWith('/topo')).length).toBeGreaterThan(3)
    await expect(note(page)).toBeHidden()
  })
})

test('a point that is asked for while the map still loads is shown when it has come', async ({
  page,
  program,
}) => {
  let load = () => {}
  // The executor runs at once, so load is already the promise's resolver when the route below
  // starts to wait for it.
  const isAwaited = new Promise<void>((resolve) => (load = resolve))
  await page.route(/RoadbookMap.*js$/, (route) => isAwaited.then(() => route.continue()))
  const session = await page.context().newCDPSession(page)
  // With the cache on, the reload could take the script from there, and no request would be held
  // back.
  await session.send('Network.setCacheDisabled', { cacheDisabled: true })
  await page.reload()
  await showRoute(page, makeRoute())
  const [, second] = await read(page, ({ roadbook }) => [...roadbook.revisions.shown])
  await program.commit('scrollMapToWithZoom', second)
  load()
  // The camera starts at zoom 12, so 18 shows that the commit made before the script was let
  // through was not lost.
  await expect.poll(() => read(page, ({ view }) => view.mapPosition.zoom)).toBeCloseTo(18)
})

test('map and rows follow each other', async ({ page, program }) => {
  await showRoute(page, makeRoute())
  const map = page.locator('#map')
  const shown = await read(page, ({ roadbook }) => [...roadbook.revisions.shown])
  await program.commit('scrollMapToWithZoom', shown[1])
  const box = (await map.boundingBox())!
  // The waypoint lies in the middle now; the click selects it in the roadbook too.
  await expect(async () => {
    // Click and check are repeated together, as the point can be hit only once the map has drawn
    // it in its new place.
    await map.click({ position: { x: box.width / 2, y: box.height / 2 } })
    expect(await read(page, ({ roadbook }) => roadbook.selectedWptId)).toBe(shown[1])
  }).toPass()

  const camera = () => read(page, ({ view }) => view.mapPosition)
  expect((await camera()).zoom).toBeCloseTo(18)
  // Not awaited yet: the action needs an answer from the dialog, and the test itself gives it by
  // pressing Cancel.
  const opening = program.dispatch('openFile')
  await page.locator('.file-dialog').getByRole('button', { name: 'Cancel' }).click()
  await opening
  expect((await camera()).zoom).toBeCloseTo(18)
  await program.dispatch('panToRoute')
  await expect.poll(async () => (await camera()).zoom).toBeLessThanOrEqual(12.5)

  // In full screen the map has the keys, and gives them back.
  const drawing = page.locator('.waypoint .tulipcanvas').first()
  await drawing.click({ position: { x: 5, y: 5 } })
  await page.keyboard.press('m')
  await expect(page.locator('#map canvas').first()).toBeFocused()
  await page.keyboard.press('m')
  await expect(drawing).toBeFocused()

  await page.getByRole('button', { name: 'Toggle Road Book Editor' }).click()
  await expect.poll(async () => (await map.boundingBox())!.width).toBeGreaterThan(box.width + 300)
})

test('where a lap is driven twice, the first visit counts; a car that drives them comes to both', async ({
  page,
  program,
}) => {
  // Points 0 to 3 make the first lap, 4 to 7 the second, and 8 closes it at the first corner. With
  // 4 and 5 hidden, seven entries remain.
  const corners = [
    [0, 0],
    [0, 0.002],
    [0.002, 0.002],
    [0.002, 0],
  ]
  // No entry ends the first lap.
  const waypoints = [...corners, ...corners, corners[0]!].map(([north, east], index) => ({
    ...getEmptyWaypoint(),
    lat: 45 + north!,
    lon: 6 + east!,
    show: index !== 4 && index !== 5,
  }))
  await showRoute(page, { ...getEmptyRoute(), waypoints })
  const selected = () => read(page, ({ roadbook }) => roadbook.selectedWptId)
  await program.commit('scrollMapToWithZoom', 0)
  await expect(async () => {
    await page.locator('#map').click()
    expect(await selected()).toBe(0)
  }).toPass()
  // Points 0, 4 and 8 lie on top of each other here. Eight entries would mean that the double
  // click had turned the hidden point 4 into one.
  await page.locator('#map').dblclick()
  expect(await read(page, ({ roadbook }) => roadbook.revisions.shown.length)).toBe(7)

  await program.commit('toggleGpsValidator')
  await program.commit('gpsSetConnection', { state: 'connected', detail: '' })
  const drive = async ([north, east]: number[]) => {
    const fix = { valid: true, lat: 45 + north!, lon: 6 + east!, receivedAt: Date.now() }
    await program.commit('gpsSetFix', fix)
    return selected()
  }
  const reached: number[] = []
  // One after another, as the selection depends on where the car was before. In the second lap,
  // point 4 lies one leg past entry 3, which stays selected; point 5 lies one leg before entry 6,
  // which takes over.
  for (const corner of [...corners, ...corners]) reached.push(await drive(corner))
  expect(reached).toEqual([0, 1, 2, 3, 3, 6, 6, 7])

  // A waypoint that was missed is put into the lap on which the car is.
  await drive([0.001, 0])
  // The car is halfway from corner 3 to corner 0, a leg driven as 3 to 4 and again as 7 to 8.
  // Being in the second lap, the new point gets index 8 and pushes the old end to 9.
  await program.commit('gpsBumpAddWaypointSeq')
  expect(await selected()).toBe(8)
  expect(await drive(corners[0]!)).toBe(9)
})
