/*
 * Tests how gestures on the map edit the route: drawing, dragging, cutting and pasting, measuring
 * and following roads. A local server plays the directions service, and switches on it make it
 * late, silent or unusable while the program runs. Gestures are given in pixels from the middle of
 * the map and go in through the real pointer; the outcome is read from the store, either as a
 * string of letters for the kinds of points or as their exact places. Answers and redraws take
 * time, so the letters are mostly polled before the next gesture builds on them.
 */
import type { Page } from '@playwright/test'
import type { CellContainer } from '../../src/components/cell/cell'
import { serveLocally, type LocalServer } from '../fixtures/localServer'
import { expect, test as base } from './program'
import { read } from './route'

const middle = { lat: 45, lon: 6, zoom: 15, pitch: 0, bearing: 0 }

/** Answers with a way that turns left halfway, or not at all. */
const test = base.extend<{
  /**
   * An option, so that a group of tests can replace single values of the camera with test.use;
   * what it leaves out comes from middle.
   */
  camera: Partial<typeof middle>
  roads: LocalServer & { isDown: boolean; isSilent: boolean; readiness: Promise<void> }
}>({
  camera: [{}, { option: true }],
  roads: async ({}, use) => {
    const state = { isDown: false, isSilent: false, readiness: Promise.resolve() }
    const server = await serveLocally(async (request, response) => {
      // The order of these checks matters: a request first waits for readiness, so a test can hold
      // back answers of every kind. A silent server returns without ending the response, which
      // leaves the request open. One that is down does answer, but with a page that cannot be read
      // as JSON.
      await state.readiness
      if (!request.url?.startsWith('/directions/')) return void response.writeHead(404).end()
      if (state.isSilent) return
      if (state.isDown) return void response.end('<html>Please sign in</html>')
      // The last part of the path holds both ends as longitude, latitude. For example,
      // 6,45;6.01,45.02 becomes [6, 45] and [6.01, 45.02], and the corner between them is [6.01,
      // 45]: first along the parallel, then along the meridian.
      const [from, to] = decodeURIComponent(request.url.split('/').at(-1)!.split('?')[0]!)
        .split(';')
        .map((place) => place.split(',').map(Number) as [number, number])
      const corner = [to![0], from![1]]
      const step = (type: string, instruction: string, ...coordinates: number[][]) => ({
        geometry: { coordinates },
        maneuver: { type, instruction },
      })
      const steps = [
        step('depart', 'Drive east', from!, corner),
        step('turn', 'Turn left', corner, to!),
        step('arrive', 'You have arrived', to!, to!),
      ]
      const annotation = { maxspeed: [{ speed: 70, unit: 'km/h' }] }
      response.end(JSON.stringify({ routes: [{ legs: [{ steps, annotation }] }] }))
    })
    // Object.assign returns state itself with the server's members added. The handler reads that
    // same object, so a test that sets roads.isDown changes the very next answer.
    await use(Object.assign(state, server))
    server.close()
  },
  start: async ({ roads, camera }, use) => {
    const view = { mapPosition: { ...middle, ...camera }, mapAnimations: false, showLanguagePane: false }
    await use({ profile: { 'view_config.json': view }, env: { VL_MAPBOX_SERVER: roads.address } })
  },
})

/** The route as the map shows it: W for an entry, t for a track point, the selected one in brackets. */
const route = (page: Page) =>
  read(page, ({ roadbook }) =>
    roadbook.roadbook.waypoints
      .map(({ show }, index) => {
        const letter = show ? 'W' : 't'
        return index === roadbook.selectedWptId ? `[${letter}]` : letter
      })
      .join(''),
  )
/**
 * Exact places tell what the letters cannot: whether a point has moved while its kind stayed the
 * same.
 */
const places = (page: Page) =>
  read(page, ({ roadbook }) => roadbook.roadbook.waypoints.map(({ lat, lon, show }) => [lat, lon, show]))

/** Clicks and drags at pixels of the map, counted from its middle. */
async function hand(page: Page) {
  const map = page.locator('#map canvas')
  // The map hears the pointer once its buttons are there.
  await page.locator('#map-view-map-control').waitFor()
  // Measured once, so the pixels hold only as long as the map keeps its size and place on the
  // page. A test that resizes it has to call hand again.
  const box = (await map.boundingBox())!
  const at = (x: number, y: number) => [box.x + box.width / 2 + x, box.y + box.height / 2 + y] as const
  const press = async (x: number, y: number) => {
    await page.mouse.move(...at(x, y))
    await page.mouse.down()
  }
  return {
    async click(x: number, y: number, { key, button }: { key?: string; button?: 'right' } = {}) {
      // The mouse methods of Playwright take no modifier keys, so the key is held down around the
      // click.
      if (key) await page.keyboard.down(key)
      await page.mouse.click(...at(x, y), { button })
      if (key) await page.keyboard.up(key)
    },
    doubleClick: (x: number, y: number) => page.mouse.dblclick(...at(x, y)),
    move: (x: number, y: number) => page.mouse.move(...at(x, y), { steps: 4 }),
    // The tests hold for 200 ms when they mean to move a point that is already there, and leave
    // the time at 0 for the line, the bare map and boxes.
    async drag(from: [number, number], to: [number, number], heldMs = 0) {
      await press(...from)
      await page.waitForTimeout(heldMs)
      await page.mouse.move(...at(...to), { steps: 4 })
      await page.mouse.up()
    },
    // Escape is pressed while the button is still down; the release afterwards must not finish the
    // drag after all.
    async giveUpDrag(from: [number, number], to: [number, number]) {
      await press(...from)
      await page.mouse.move(...at(...to), { steps: 4 })
      await page.keyboard.press('Escape')
      await page.mouse.up()
    },
  }
}

test('a stage is drawn by hand, and every gesture can be undone', async ({ page, program }) => {
  const { click, doubleClick, drag, giveUpDrag, move } = await hand(page)
  // The places before each step, in order. Going through them backwards, every undo has to bring
  // back the entry whose turn it is.
  const steps: unknown[] = []
  const did = async (what: () => Promise<void>, result: string) => {
    steps.push(await places(page))
    await what()
    await expect.poll(() => route(page)).toBe(result)
  }
  await did(() => click(-200, 0), 'W')
  await did(() => click(-100, 50), 'Wt')
  await did(() => click(0, 0, { key: 'Alt' }), 'WtW')
  await did(() => click(100, 50), 'WtWt')
  // The letters stay the same when a point moves. What this drag did is checked at the end, when
  // its undo must return to the places recorded here.
  await did(() => drag([100, 50], [110, 60], 200), 'WtWt')
  const drawn = await places(page)
  await giveUpDrag([110, 60], [160, 90])
  await giveUpDrag([-150, 25], [-150, -60])
  expect(await places(page)).toEqual(drawn)
  // A press on the line puts a point there, and the drag moves it: two steps.
  await did(() => drag([-150, 25], [-150, -60]), 'WttWt')
  // Fills the slot of the extra step. The state between putting the point in and moving it is not
  // known here, so the loop below undoes it without comparing.
  steps.push(undefined)
  await did(() => doubleClick(-150, -60), 'W[W]tWt')
  await move(-100, 50)
  // The key acts on the point under the pointer, at index 2, and not on the selected one at index
  // 1.
  await did(() => page.keyboard.press('Space'), 'W[W]WWt')

  // The first point stays an entry, and a selection is no edit.
  const before = await places(page)
  await doubleClick(-200, 0)
  await page.keyboard.press('Shift+>')
  expect(await places(page)).toEqual(before)
  // Five points become three by one key press, and this counts as a single step to undo.
  await did(() => page.keyboard.press('Delete'), '[W]Wt')
  await page.keyboard.press('Escape')
  expect(await route(page)).toBe('WWt')

  for (const step of steps.reverse()) {
    await program.commit('undoEdit')
    // Only the undefined slot is skipped. The first entry is an empty list, which counts as true,
    // so the last undo is checked to leave no points.
    if (step) expect(await places(page)).toEqual(step)
  }

  const north = () => read(page, ({ view }) => Math.abs(view.mapPosition.lat - 45))
  await program.clickMenu('Edit', 'Redo')
  // At zoom 15 and latitude 45 a pixel is about 0.000015 degrees of latitude. One drag of 500
  // pixels moves the map by some 0.0076 degrees, so it takes two to pass 0.01.
  for (let times = 0; times < 2; times++) await drag([0, -250], [0, 250])
  await expect.poll(north).toBeGreaterThan(0.01)
  // The edit lies out of sight by now, and undoing it brings the camera back to it.
  await program.clickMenu('Edit', 'Undo')
  await expect.poll(north).toBeLessThan(0.001)
})

test('roads are followed; where they cannot be asked for, the leg is straight', async ({ page, roads }) => {
  const { click, drag } = await hand(page)
  await page.getByRole('button', { name: 'Follow Roads' }).click()
  await click(-200, 150)
  // A busy machine takes so long for the first row that the service seems to be silent.
  await expect(page.locator('.waypoint')).toBeVisible()
  await click(0, 0, { key: 'Alt' })
  await click(200, -150)
  // Each of the two ways adds its corner as an entry and its end as a track point, which makes
  // five letters with the start.
  await expect.poll(() => route(page)).toBe('WWtWt')
  const notes = await read(page, ({ roadbook }) => roadbook.roadbook.waypoints.map((w) => w.notes.elements))
  // The first way was asked for with Alt held and brings its instruction along as text; the corner
  // of the second, at index 3, stays without one.
  expect(notes[1]).toMatchObject([{ type: 'Text', text: 'Turn left' }])
  expect(notes[3]).toEqual([])

  // This pixel lies on the upright part of the first way, between its corner at [0, 150] and its
  // end at [0, 0].
  await drag([0, 75], [-60, 75])
  await expect.poll(() => route(page)).toBe('WWtttWt')

  roads.isDown = true
  await click(250, 100)
  await expect(page.getByText('The directions service cannot be reached')).toBeVisible()
})

test('a way that comes late goes where it was asked for, or nowhere', async ({ page, program, roads }) => {
  const { click, drag } = await hand(page)
  /** In pixels of the map, as the gestures count them. */
  const track = () =>
    read(page, ({ roadbook }) => {
      // Pixels for one degree of longitude at zoom 15, where the world is 512 times 2 to the 15th
      // wide: about 46603. A degree of latitude is stretched by one over the cosine of 45 degrees,
      // hence the division below.
      const pixels = (512 * 2 ** 15) / 360
      // Rounding a small negative value gives minus zero, which toEqual tells apart from zero;
      // adding 0 turns it into plain zero.
      const tens = (value: number) => Math.round(value / 10) * 10 + 0
      return roadbook.roadbook.waypoints.map(({ lat, lon }) => [
        tens((lon - 6) * pixels),
        tens(((45 - lat) * pixels) / Math.cos(Math.PI / 4)),
      ])
    })
  for (const x of [-200, 0, 200]) await click(x, 0)
  await page.getByRole('button', { name: 'Follow Roads' }).click()
  let answer = () => {}
  // From here on the server holds back its answers until the test calls answer, so all the edits
  // below are made while ways are still on their way.
  roads.readiness = new Promise((resolve) => (answer = resolve))

  // Dragged again before its roads came, a leg goes by the second place alone.
  await drag([-100, 0], [-100, 100])
  // The leg still runs straight from -200 to 0, so this takes hold of the same leg as the drag
  // before. Its first place, [-100, 100], must not turn up in the result.
  await drag([-50, 0], [-60, -150])
  await drag([0, 0], [0, 50], 200)
  // It was to go on from an end that becomes the start.
  await click(200, 200)
  await program.commit('reverseTrack')
  // Now the answers arrive for a route that has been turned round. The corner [-60, 50] is the one
  // the server gives from [0, 50] to [-60, -150], and nothing may lead to [200, 200].
  answer()
  // prettier-ignore
  await expect.poll(track).toEqual([[200, 0], [0, 50], [-60, 50], [-60, -150], [-200, 0]])
})

test('nobody has to wait for a silent service', async ({ page, program, roads }) => {
  const { click, drag } = await hand(page)
  const follow = page.getByRole('button', { name: 'Follow Roads' })
  roads.isSilent = true
  await follow.click()
  await click(-200, 100)
  await click(-100, 0)
  await click(0, 0)
  await expect(page.getByText('Looking for roads')).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(page.getByText('Looking for roads')).toBeHidden()
  // Both clicks were still waiting for their ways, and Escape has dropped them together.
  expect(await route(page)).toBe('W')

  await click(100, 0)
  await click(200, 0)
  // Switching the mode off settles what waits: the two clicks become straight legs instead of
  // being lost.
  await follow.click()
  await expect.poll(() => route(page)).toBe('Wtt')

  // An undo takes back all that waits, as Escape does, and no step before it.
  await follow.click()
  await click(200, 100)
  await drag([150, 0], [150, -100])
  await expect.poll(() => route(page)).toBe('Wtt')
  // If the undo went further than the waiting click and drag, one of the straight legs would be
  // missing afterwards.
  await program.commit('undoEdit')
  expect(await route(page)).toBe('Wtt')
  roads.isSilent = false
  // The service answers again, and the new leg arrives with corner and end. This shows that
  // nothing is left in the queue to block it.
  await click(0, 150)
  await expect.poll(() => route(page)).toBe('WttWt')
})

test('the distance to a point of the track is noted, and follows it', async ({ page }) => {
  const { click, drag } = await hand(page)
  await click(-200, 0)
  await click(0, 0)
  await click(200, 0, { key: 'Alt' })
  await click(0, 0, { button: 'right' })
  await page.getByText('@ Distance + ICON').click()
  const distance = () =>
    read(page, ({ roadbook }) => parseInt(roadbook.roadbook.waypoints[0]!.etDistanceMarkers![0]!.distance!))
  const before = await distance()
  await drag([0, 0], [100, 0], 200)
  // The point moves from 200 to 300 pixels away from the start, so the distance should grow by
  // half; 1.4 leaves room for rounding and for the aim of the pointer.
  await expect.poll(distance).toBeGreaterThan(before * 1.4)
  // What asks the author for an icon does not print.
  const notes = page.locator('.notescanvas').first()
  const svg = await notes.evaluate((cell) => (cell as CellContainer)._drawingComponent!.captureSvg())
  expect(svg).toContain('@')
  expect(svg).not.toContain('Add')

  await page.keyboard.press('Control+z')
  await expect.poll(distance).toBe(before)
  await click(0, 0, { button: 'right' })
  await page.getByText('Remove @ Distance + ICON').click()
  await expect
    .poll(() => read(page, ({ roadbook }) => roadbook.roadbook.waypoints[0]!.notes.elements))
    .toEqual([])
})

test('a box is cut and pasted, and distances are measured', async ({ page, program }) => {
  const { click, drag, move } = await hand(page)
  for (const x of [-200, -100, 0, 100]) await click(x, 0)
  await click(200, 0, { key: 'Alt' })
  expect(await route(page)).toBe('WtttW')

  await program.clickMenu('Edit', 'Box Select')
  // The drag that follows draws a box only when the mode is on; without this wait it could act on
  // the map or the route instead.
  await expect(page.locator('#map-bbox-control')).toHaveAttribute('aria-pressed', 'true')
  // Of the points at -200, -100, 0, 100 and 200, this box holds those at -100 and 0, hence the 2
  // in the toolbar.
  await drag([-150, -50], [50, 50])
  const toolbar = page.getByRole('toolbar').filter({ hasText: 'Copy' })
  await expect(toolbar).toContainText('2')
  await toolbar.getByRole('button', { name: 'Cut' }).click()
  await expect.poll(() => route(page)).toBe('[W]tW')
  await page.keyboard.press('Control+b')
  await expect(page.locator('#map-bbox-control')).toHaveAttribute('aria-pressed', 'true')
  await drag([150, -50], [250, 50])
  await toolbar.getByRole('button', { name: 'Paste' }).click()
  await expect.poll(() => route(page)).toBe('WtttW')
  await expect(toolbar).toBeHidden()

  // The start comes back as the start.
  const whole = await places(page)
  await page.keyboard.press('Control+b')
  await expect(page.locator('#map-bbox-control')).toHaveAttribute('aria-pressed', 'true')
  await drag([-250, -50], [-150, 50])
  await toolbar.getByRole('button', { name: 'Cut' }).click()
  // Four points are left, and the track point that is now first has become an entry. Pasting must
  // undo that as well, since the places are compared together with their kinds.
  await expect.poll(() => route(page)).toBe('WttW')
  await page.keyboard.press('Control+v')
  await expect.poll(() => places(page)).toEqual(whole)

  await page.locator('#roadbook-map').dispatchEvent('toggle-bbox-mode')
  await expect(page.locator('#map-bbox-control')).toHaveAttribute('aria-pressed', 'true')

  await page.getByRole('button', { name: 'Ruler' }).click()
  await click(-200, 100)
  // The base is changed in the middle of a measurement, which has to outlast it.
  await page.getByRole('button', { name: 'Toggle Map Source' }).click()
  await click(0, 100)
  await move(100, 100)
  // All three places are on one line going east, hence 90°. The first part is 200 pixels long,
  // about 0.34 km; the second one follows the pointer.
  await expect(page.locator('.ruler-label')).toHaveText([/0\.\d\d km.*90°/, /90°/])
  await click(100, 200, { button: 'right' })
  await page.keyboard.press('Escape')
  await expect(page.locator('.ruler-label')).toHaveCount(0)
  // The clicks with the ruler must not have drawn any points.
  expect(await route(page)).toBe('WtttW')

  await move(-50, 1)
  await expect(page.getByText('FROM PREVIOUS:')).toBeVisible()
})

test.describe('from afar', () => {
  test.use({ camera: { zoom: 11 } })
  test('a double click takes the corner that is there, and is one step', async ({ page, program }) => {
    const { click, doubleClick } = await hand(page)
    for (const [x, y] of [
      [-200, 0],
      [0, 100],
      [200, 0],
    ] as const)
      await click(x, y)
    const drawn = await places(page)
    // Two pixels beside the corner at [0, 100]. The latitudes stay exactly as they were, so the
    // corner itself is taken and not moved to the pointer.
    await doubleClick(2, 98)
    await expect.poll(() => route(page)).toBe('WWt')
    expect((await places(page)).map(([lat]) => lat)).toEqual(drawn.map(([lat]) => lat))
    await program.commit('undoEdit')
    expect(await places(page)).toEqual(drawn)

    // Where there is none, one is put in.
    await doubleClick(100, 50)
    // Halfway between the second and third point, with no corner near. Putting the point in and
    // making it an entry is undone by one step.
    await expect.poll(() => route(page)).toBe('WtWt')
    await program.commit('undoEdit')
    expect(await places(page)).toEqual(drawn)
  })
})

test.describe('on a tilted map', () => {
  test.use({ camera: { pitch: 80, bearing: 120 } })
  test('the sky is no ground: clicks there do nothing, drags and boxes end at the horizon', async ({
    page,
    program,
  }) => {
    const { click, drag } = await hand(page)
    await click(0, 50)
    await click(50, 100)
    await click(0, -250)
    expect(await route(page)).toBe('Wt')

    await program.clickMenu('Edit', 'Box Select')
    await expect(page.locator('#map-bbox-control')).toHaveAttribute('aria-pressed', 'true')
    // It begins in the sky and still has to catch both points on the ground.
    await drag([-100, -250], [100, 150])
    expect(await read(page, ({ roadbook }) => roadbook.boundingBoxSelection)).toEqual([0, 1])
    await page.keyboard.press('Escape')
    // Bearing 120 looks south of east, so a point pulled up to the horizon loses latitude.
    await drag([50, 100], [50, -250], 200)
    // Ahead, which is to the south-east.
    await expect.poll(async () => (await places(page))[1]![0]).toBeLessThan(44.99)
  })
})
