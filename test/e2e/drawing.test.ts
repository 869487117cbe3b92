/*
 * Draws in the tulip and notes cells of a route with real mouse and keyboard input, and reads the
 * outcome from the store. `Cell` turns places in a drawing into places in the window. Two lists of
 * gestures feed one loop, which performs each, compares the elements, counts the steps in the
 * history, then undoes and redoes; a gesture builds on the drawing left by those before it, so
 * their order matters. The remaining tests set up routes of their own for typing, dragging,
 * printing, scrolling, screen changes, codes and dropped pictures.
 */
import type { Page } from '@playwright/test'
import type { LayeredElement, Point } from '../../src/model/elements'
import type { CellContainer } from '../../src/components/cell/cell'
import type { ProgramStore } from '../../src/stores'
import { icons } from '../fixtures/icons'
import { routeNorth } from '../fixtures/routeNorth'
import { expect, test } from './program'
import { read, showRoute } from './route'

/** A window in which a whole row is in view. */
const TALL = { width: 1280, height: 900 }

/**
 * The names serve twice: in the class of the cell, as in `tulipcanvas`, and as the key of the
 * drawing in a waypoint of the store.
 */
type Drawing = 'tulip' | 'notes'
type At = [x: number, y: number]

/** A drawing of the first row, used as its author would. Places are drawing units. */
class Cell {
  constructor(
    private readonly page: Page,
    readonly kind: Drawing,
  ) {}

  /**
   * A locator is resolved at each use, so it keeps pointing to the first row when the page
   * replaces its elements.
   */
  get container() {
    return this.page.locator('.waypoint').first().locator(`.${this.kind}canvas`)
  }

  /** At once: while the list scrolls smoothly, a gesture would miss. */
  async show(): Promise<void> {
    await this.container.evaluate((element) => element.scrollIntoView({ behavior: 'instant' }))
  }

  /**
   * What comes back is a copy made for the test. Later edits do not change it, which is why the
   * results from before and after a gesture can be compared.
   */
  elements(): Promise<LayeredElement[]> {
    return this.page.evaluate(`store.state.roadbook.roadbook.waypoints[0].${this.kind}.elements`)
  }

  /**
   * Positions count from the top left corner of the cell, one pixel to a drawing unit.
   */
  async click([x, y]: At, options: { button?: 'right'; clickCount?: number } = {}): Promise<void> {
    await this.container.click({ position: { x, y }, ...options })
  }

  /**
   * The first point is where the button goes down, the others are passed in turn before it is
   * released.
   */
  async drag(...[from, ...way]: At[]): Promise<void> {
    // The mouse takes places in the window, so the corner of the cell is added: with a cell at
    // 400, 200 the point 102, 30 becomes 502, 230. The box is null for a cell that is not visible,
    // hence `show` comes first.
    const { x: left, y: top } = (await this.container.boundingBox())!
    const { mouse } = this.page
    await mouse.move(left + from![0], top + from![1])
    await mouse.down()
    // Several moves on each leg, as a real hand makes them, rather than one jump to the end.
    for (const [x, y] of way) await mouse.move(left + x, top + y, { steps: 4 })
    await mouse.up()
  }
}

/** A point within one drawing unit: rows may lie between two pixels. */
const close = (x: number, y: number): Point =>
  ({ x: expect.closeTo(x, -0.3), y: expect.closeTo(y, -0.3) }) as unknown as Point

/**
 * One action of the user that must make exactly one step in the history. `gives` is matched
 * loosely: the number and order of the elements have to agree, but an element may have more fields
 * than are named.
 */
interface Gesture {
  name: string
  act(cell: Cell, page: Page): Promise<void>
  /** What the drawing then holds, the lowest first. */
  gives: object[]
}

/** Each works on what the ones before have drawn; the first tulip's junction lies at 99.5, 84. */
const tulipGestures: Gesture[] = [
  {
    name: 'the way out is turned to the right by its end',
    async act(cell) {
      // Selects the track so that its handles appear. The drag then moves by 50, 54: the end goes
      // from 99.5, 29 to 149.5, 83, which is 50, -1 from the junction.
      await cell.click([99, 55])
      // Taken beside its middle, the handle keeps that distance.
      await cell.drag([102, 30], [152, 84])
    },
    gives: [{ type: 'Track', roadOut: { end: close(50, -1) } }],
  },
  {
    name: 'the way out is bent in its middle',
    async act(cell) {
      // After the gesture before, the way out runs to the right, so it is taken there. Its middle
      // lies 25 from the junction, and the drag lifts it by 24.
      await cell.click([115, 84])
      await cell.drag([124, 84], [124, 60])
    },
    gives: [{ type: 'Track', roadOut: { handles: [close(25, -25)] } }],
  },
  {
    name: 'a crossroads comes with one key',
    async act(cell, page) {
      // A click on an empty corner gives the cell the keyboard. The one key then adds a road to
      // the right and one to the left, both below the track.
      await cell.click([20, 20])
      await page.keyboard.press('4')
    },
    gives: [{ end: close(50, 0) }, { end: close(-50, 0) }, { type: 'Track' }],
  },
  {
    name: 'Alt and the wheel give a road more handles',
    async act(cell, page) {
      // The selected one, wherever the pointer is.
      await cell.click([70, 84])
      await cell.container.hover({ position: { x: 20, y: 20 } })
      await page.keyboard.down('Alt')
      // Two handles divide the road of 50 into thirds, at about 17 and 33 from the junction. The
      // road is the left one, hence the minus signs.
      await page.mouse.wheel(0, -100)
      await page.keyboard.up('Alt')
    },
    gives: [{ end: close(50, 0) }, { handles: [close(-17, 0), close(-33, 0)] }, { type: 'Track' }],
  },
  {
    name: 'a stroke of the pencil lies under the roads',
    async act(cell, page) {
      const toolbar = page.locator('#roadbookpane').getByRole('toolbar').first()
      await toolbar.getByRole('button', { name: 'Click to draw with pencil' }).click()
      await page.getByLabel('Outline Thickness:').fill('5')
      await page.getByRole('button', { name: 'River' }).click()
      // Entered again after River has been chosen, so that the 5 holds even if that choice brings
      // a thickness of its own.
      await page.getByLabel('Outline Thickness:').fill('5')
      await cell.drag([20, 110], [60, 120], [180, 110])
      await page.keyboard.press('Escape')
      await expect(page.getByRole('dialog')).toHaveCount(0)
      // Back to selecting: the gestures that follow click on roads and would otherwise work with
      // the pencil.
      await toolbar.getByRole('button', { name: 'Click to select objects' }).click()
    },
    gives: [
      { type: 'Line', strokeWidth: 5, stroke: '#c0bfcd', fill: '#a9d3ef' },
      { type: 'Road' },
      { type: 'Road' },
      { type: 'Track' },
    ],
  },
  {
    name: 'a road is deleted',
    async act(cell, page) {
      // Takes the left road, at 70, well away from the junction at 99.5, where the roads meet the
      // track.
      await cell.click([70, 84])
      await page.keyboard.press('Delete')
    },
    gives: [{ type: 'Line' }, { type: 'Road' }, { type: 'Track' }],
  },
  {
    name: 'the name of a road is typed in one line',
    async act(cell, page) {
      await cell.click([90, 15], { button: 'right' })
      await page.getByRole('menuitem', { name: 'Add Text' }).click()
      // Letters typed before the text field has the focus would go to the program as shortcuts; a
      // 4, for one, draws roads.
      await expect(page.locator('textarea:focus')).toBeAttached()
      await page.keyboard.type('To the old mine')
      // Escape ends the typing and keeps the text. The width expected for it may differ from 133
      // by up to 5.
      await page.keyboard.press('Escape')
    },
    gives: [{}, {}, {}, { text: 'To the old mine', ...close(90, 15), width: expect.closeTo(133, -1) }],
  },
]

const notesGestures: Gesture[] = [
  {
    name: 'a note is placed and typed, also with letters that are shortcuts elsewhere',
    async act(cell, page) {
      // The place of the click does not decide here: the note ends up at 99.5, 54.5, laid out by
      // the program.
      await cell.click([40, 40], { button: 'right' })
      await page.getByRole('menuitem', { name: 'Add Text' }).click()
      await expect(page.locator('textarea:focus')).toBeAttached()
      await page.keyboard.type('Stop at t44')
      // Has to take away the last 4 and not the whole note, as a key for deleting would outside a
      // text.
      await page.keyboard.press('Backspace')
      await page.keyboard.press('Escape')
    },
    gives: [{ type: 'Text', text: 'Stop at t4', x: 99.5, y: 54.5, fontSize: 34 }],
  },
  {
    name: 'a note is taken between two of its words',
    async act(cell, page) {
      // Close to the middle of the note, where there may be a gap between words instead of a
      // letter. The menu must still be that of the note.
      await cell.click([102, 54], { button: 'right' })
      await page.getByRole('menuitem', { name: 'Text Color' }).hover()
      await page.getByRole('menuitemcheckbox', { name: 'Red' }).click()
    },
    gives: [{ type: 'Text', color: 'red' }],
  },
  {
    name: 'an icon of the palette takes its place above the note',
    async act(cell, page) {
      // Dropped at 30, 30, yet expected at 99.5, 38: the layout centres the icon above the note
      // and shrinks the note from 34 to 24.
      await page.getByTitle('Danger Level 2', { exact: true }).dragTo(cell.container, {
        targetPosition: { x: 30, y: 30 },
        steps: 9,
      })
    },
    gives: [
      { text: 'Stop at t4', fontSize: 24 },
      { type: 'Icon', name: 'Danger Level 2', x: 99.5, y: 38, w: 70 },
    ],
  },
  {
    name: 'what is selected is copied beside itself',
    async act(cell, page) {
      // The icon lies above the note here and is the one that gets selected. Its copy is set off
      // by 15 both ways, from 99.5, 38 to 114.5, 53.
      await cell.click([99, 55])
      await page.keyboard.press('Control+c')
      await page.keyboard.press('Control+v')
    },
    gives: [{ type: 'Text' }, { x: 99.5, y: 38 }, { type: 'Icon', x: 114.5, y: 53 }],
  },
  {
    name: 'an icon is moved by hand, and the note stays',
    // The way is -74, -3, which takes the icon from 114.5, 53 to 40.5, 50. The layout must not
    // pull the other elements along.
    act: (cell) => cell.drag([114, 53], [40, 50]),
    gives: [{ type: 'Text', fontSize: 24 }, { x: 99.5 }, { type: 'Icon', ...close(40.5, 50) }],
  },
  {
    name: 'a shifted arrow key moves by ten, and on while it is held',
    async act(cell, page) {
      await cell.click([41, 55])
      await page.keyboard.down('Shift')
      // Pressing down again without a release counts as a key that repeats. Three times ten take
      // the icon from 40.5 to 70.5, and the loop below accepts this as one step only.
      for (let repeat = 0; repeat < 3; repeat++) await page.keyboard.down('ArrowRight')
      await page.keyboard.up('ArrowRight')
      await page.keyboard.up('Shift')
    },
    gives: [{ type: 'Text' }, { x: 99.5 }, { type: 'Icon', ...close(70.5, 50) }],
  },
  {
    name: 'an icon dragged out of the cell is gone',
    // At 50 just the moved icon can be hit: with a width of 70 it reaches from 35.5 to 105.5,
    // while the other one starts at 64.5.
    act: (cell) => cell.drag([50, 50], [-60, 50]),
    gives: [{ type: 'Text' }, { type: 'Icon', x: 99.5 }],
  },
]

for (const [kind, gestures] of [
  ['tulip', tulipGestures],
  ['notes', notesGestures],
] as const)
  test(`each gesture in the ${kind} is one step, which undo takes back`, async ({ program, page }) => {
    test.slow(true, 'It makes every gesture there is.')
    await page.setViewportSize(TALL)
    await showRoute(page, routeNorth('cross_country', [[0], [1], [2]]))
    const cell = new Cell(page, kind)
    await cell.show()
    // `currentIndex` points at the last step in force, so one more is the number of steps: 0 gives
    // 1 after the first gesture.
    const steps = () => read(page, ({ roadbook }) => roadbook.commandHistory.currentIndex + 1)
    for (const [index, { name, act, gives }] of gestures.entries())
      await test.step(name, async () => {
        const before = await cell.elements()
        await act(cell, page)
        // Places are compared by `closeTo` with a precision of -0.3, which allows a difference of
        // 10^0.3 / 2, just under one unit. For a width, -1 allows 10 / 2 = 5.
        await expect.poll(() => cell.elements()).toMatchObject(gives)
        const after = await cell.elements()
        // The steps before must all be in force still, so a gesture that made two steps, or none,
        // fails here.
        expect(await steps()).toBe(index + 1)
        // Undo and redo are compared exactly, unlike the loose match above. The redo also leaves
        // the drawing ready for the next gesture.
        await program.clickMenuId('undo')
        await expect.poll(() => cell.elements()).toEqual(before)
        await program.clickMenuId('redo')
        await expect.poll(() => cell.elements()).toEqual(after)
      })
  })

test('typing keeps the layout assistant on, moving by hand switches it off', async ({ page }) => {
  await showRoute(page, routeNorth('cross_country', [[0], [1]]))
  const assists = () => read(page, ({ view }) => view.layoutAssistant)
  const notes = new Cell(page, 'notes')
  await notes.show()
  await page
    .locator('#roadbookpane')
    .getByRole('toolbar')
    .first()
    .getByRole('button', { name: 'add text' })
    .click()
  await notes.click([50, 50])
  await expect(page.locator('textarea:focus')).toBeAttached()
  await page.keyboard.type('Gate')
  // A click beside the text ends the typing, and places no other one.
  await notes.click([190, 100])
  // The list has a single entry, so a second text from the click beside the first would fail the
  // match.
  await expect.poll(() => notes.elements()).toMatchObject([{ text: 'Gate' }])
  expect(await assists()).toBe(true)
  await page
    .locator('#roadbookpane')
    .getByRole('toolbar')
    .first()
    .getByRole('button', { name: 'select objects' })
    .click()
  // Takes the note near its middle and moves it down by 26.
  await notes.drag([99, 54], [99, 80])
  await expect.poll(assists).toBe(false)
})

test('a drawing with a part that cannot be shown prints all others, from out of view too', async ({
  page,
}) => {
  const outside: string[] = []
  // Has to listen before the route is shown, or the requests made while it loads would go unseen.
  page.on('request', (request) => outside.push(new URL(request.url()).hostname))
  const far = { type: 'Icon', eId: 'far', src: 'https://pictures.example/x.png', x: 50, y: 50 } as const
  const text = { type: 'Text', eId: 'text', text: 'Well & <pump>', x: 99, y: 99, width: 180 } as const
  const rows = Array.from({ length: 20 }, (_, km) => [km] as [number])
  const route = routeNorth('cross_country', rows)
  // The last of twenty rows, so that it is out of view when the route appears. It holds a picture
  // from another host and a text with characters that mean something in SVG.
  route.waypoints[19]!.notes.elements = [far, text]
  await showRoute(page, route)

  const last = page.locator('.waypoint').last().locator('.notescanvas')
  // A row out of view has no canvas, so the capture below cannot copy one that is already on the
  // screen.
  await expect(last.locator('canvas')).toHaveCount(0)
  const svg = await last.evaluate((element) => (element as CellContainer)._drawingComponent!.captureSvg())
  // The text is there, escaped, although the picture beside it cannot be shown.
  expect(svg).toContain('Well &amp; &lt;pump&gt;')
  expect(outside).not.toContain('pictures.example')

  await last.scrollIntoViewIfNeeded()
  // The canvas comes when the row is scrolled into view and goes again once the row has left it.
  await expect(last.locator('canvas')).toHaveCount(1)
  await page.locator('.waypoint').first().scrollIntoViewIfNeeded()
  await expect(last.locator('canvas')).toHaveCount(0)
})

test('an edit is taken back also in the very instant after it', async ({ page }) => {
  await showRoute(page, routeNorth('cross_country', [[0], [1]]))
  const tulip = new Cell(page, 'tulip')
  await tulip.show()
  // Gives the cell the focus, since the keys below are sent to the active element.
  await tulip.click([20, 20])
  // Both keys are pressed within one call in the page, with no pause in which a delayed save could
  // run. Real key presses from the test would leave such gaps.
  const roads = await page.evaluate(() => {
    const press = (init: KeyboardEventInit) =>
      document.activeElement!.dispatchEvent(
        new KeyboardEvent('keydown', { bubbles: true, cancelable: true, composed: true, ...init }),
      )
    const { store } = window as unknown as { store: ProgramStore }
    press({ key: '6', code: 'Numpad6' })
    // Read at once, without polling: the track and the new road make 2 before the undo is pressed.
    const drawn = store.state.roadbook.roadbook.waypoints[0]!.tulip.elements.length
    press({ key: 'z', code: 'KeyZ', ctrlKey: true })
    return drawn
  })
  expect(roads).toBe(2)
  await expect.poll(() => tulip.elements()).toHaveLength(1)
})

test('a drawing looks the same when the pointer comes to it', async ({ page }) => {
  const start = { type: 'Icon', eId: 'start', gpx_tags: '<dss/>', smartTag: 'dss', x: 30, y: 30 } as const
  const text = { type: 'Text', eId: 'text', text: 'Keep left', x: 100, y: 60, fontSize: 20 } as const
  const route = routeNorth('road_rally', [[0, { notes: { elements: [start] } }], [1], [2]])
  route.waypoints[1]!.tulip.elements.push(text)
  await page.setViewportSize(TALL)
  await showRoute(page, route)
  const tulip = page.locator('.waypoint').nth(1).locator('.tulipcanvas')
  // Whole: the pointer would bring the rest of it into view.
  await tulip.evaluate((cell) => cell.scrollIntoView({ block: 'center', behavior: 'instant' }))
  // Keeps the pointer off the cell, so that the first picture shows the drawing at rest.
  await page.mouse.move(0, 0)
  // This flag is set on the second row after the route is shown. Waiting for it keeps a late
  // change from falling between the two pictures.
  await expect.poll(() => read(page, ({ roadbook }) => roadbook.roadbook.waypoints[1]!.t_ss)).toBe(true)
  await expect(tulip.locator('canvas')).toHaveCount(1)
  const still = await tulip.screenshot()
  await tulip.hover({ position: { x: 5, y: 5 } })
  // Under the pointer the cell has two canvases instead of one. The second picture must wait for
  // that, or it would show the resting drawing again.
  await expect(tulip.locator('canvas')).toHaveCount(2)
  expect(await tulip.screenshot()).toEqual(still)
})

test('a drawing answers in a window that has been taken to a finer screen', async ({ page }) => {
  const icon = { type: 'Icon', eId: 'radio', src: icons.radio.src, x: 150, y: 40 } as const
  const route = routeNorth('cross_country', [[0], [1]])
  route.waypoints[0]!.tulip.elements.push(icon)
  await showRoute(page, route)
  const tulip = new Cell(page, 'tulip')
  await tulip.show()
  await tulip.click([20, 20])
  // The window keeps its size, so the pixel ratio is the one thing that changes.
  const [width, height] = await page.evaluate(() => [innerWidth, innerHeight] as const)
  const screen = await page.context().newCDPSession(page)
  const finer = { width, height, deviceScaleFactor: 2, mobile: false }
  await screen.send('Emulation.setDeviceMetricsOverride', finer)
  // The width attribute counts the pixels of the bitmap. Once it has its new value, the canvas has
  // been set up for the finer screen and the click can follow.
  await expect(tulip.container.locator('.lower-canvas')).toHaveAttribute('width', '796')
  // The icon's own place, in the same units as before: if the canvas mixed up the ratios, the
  // click would miss and Delete would leave the icon.
  await tulip.click([150, 40])
  await page.keyboard.press('Delete')
  await expect.poll(() => tulip.elements()).toMatchObject([{ type: 'Track' }])
})

test('the drawing at which the list stops under the pointer can be used', async ({ page }) => {
  const points = Array.from({ length: 40 }, (_, km): [number] => [km])
  await showRoute(page, routeNorth('cross_country', points))
  const rows = page.locator('.waypoint')
  await rows.nth(1).locator('.notescanvas').hover()
  // The list moves while the pointer rests, so no mouse movement tells the program which row is
  // under it now.
  await page.mouse.wheel(0, 1350)
  // Gives the indices of the rows that hold a drawing ready for use. One row is expected, so those
  // passed on the way must not keep theirs.
  const usable = () =>
    rows.evaluateAll((all) => all.flatMap((row, at) => (row.querySelector('.canvas-container') ? at : [])))
  await expect.poll(usable).toEqual([11])
})

test('the codes in a drawing follow their waypoint', async ({ program, page }) => {
  const icon = { type: 'Icon', src: icons.radio.src, x: 50, y: 50 } as const
  const route = routeNorth('cross_country', [[0, { customURL: 'https://rally.example' }], [1]])
  route.waypoints[0]!.notes.elements = [
    { ...icon, eId: 'position', name: 'QR GPS', qrUrl: 'geo:0,0?q=0,0' },
    { ...icon, eId: 'address', name: 'Custom URL' },
  ]
  await showRoute(page, route)
  const codes = () => read(page, ({ roadbook }) => roadbook.roadbook.waypoints[0]!.notes.elements)
  // The state to which the two undos must lead back, taken before anything is changed.
  const before = await codes()
  // Moves the first waypoint to latitude -0.5. The code for its position must follow with a new
  // address and picture, while the other code stays.
  await program.commit('updateWaypoint', { ...route.waypoints[0]!, lat: -0.5 })
  await expect
    .poll(codes)
    .toMatchObject([{ qrUrl: 'geo:-0.5,0?q=-0.5,0', src: /^data:/ }, { eId: 'address' }])
  // Without the address of its waypoint the code that shows it goes as well, and the code for the
  // position remains.
  await program.commit('deleteWaypointCustomURL', 0)
  await expect.poll(codes).toMatchObject([{ eId: 'position' }])
  // One undo for the removed address and one for the moved waypoint.
  for (const _ of [1, 2]) await program.clickMenu('Edit', 'Undo')
  await expect.poll(codes).toEqual(before)

  // A code made for the first waypoint, at 0,0, is put into the second. It must take on the
  // position there: one kilometre north is about 0.009 degrees of latitude.
  const pasted = { elements: [{ ...before[0]!, eId: 'pasted' }] }
  await program.commit('updateWaypoint', { ...route.waypoints[1]!, notes: pasted })
  await expect
    .poll(() => read(page, ({ roadbook }) => JSON.stringify(roadbook.roadbook.waypoints[1]!.notes)))
    .toMatch(/"qrUrl":"geo:0\.00\d+,0\?/)
})

test('of pictures dropped on a drawing, those that are none are named and the others drawn', async ({
  page,
}) => {
  await showRoute(page, routeNorth('cross_country', [[0], [1]]))
  const notes = new Cell(page, 'notes')
  await notes.show()
  // A cell takes drops once the pointer is near.
  await notes.click([90, 50])
  // The files are made in the page, as a DataTransfer cannot be filled from the test.
  await notes.container.evaluate((element) => {
    const dataTransfer = new DataTransfer()
    const svg =
      '<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"><rect width="9" height="9"/></svg>'
    // Claims to be a PNG by name and type but holds plain text, so it is found out only when its
    // content is read.
    dataTransfer.items.add(new File(['text'], 'broken.png', { type: 'image/png' }))
    dataTransfer.items.add(new File([svg], 'good.svg', { type: 'image/svg+xml' }))
    element.dispatchEvent(new DragEvent('drop', { bubbles: true, cancelable: true, dataTransfer }))
  })
  await expect(page.getByText('broken.png')).toBeVisible()
  await expect
    .poll(() => notes.elements())
    .toMatchObject([{ type: 'Icon', src: expect.stringMatching(/^data:image/) }])
})

/** Empty notes that stay as they are laid out by hand. */
async function emptyNotes(page: Page) {
  await page.setViewportSize(TALL)
  await showRoute(page, routeNorth('cross_country', [[0], [1], [2]]))
  // With the assistant on, a text would be moved away from the click, and the later clicks at 100,
  // 60 could miss it.
  await page.evaluate(`store.commit('setLayoutAssistant', false)`)
  const notes = new Cell(page, 'notes')
  await notes.show()
  const addText = async () => {
    await notes.click([100, 60], { button: 'right' })
    await page.getByRole('menuitem', { name: 'Add Text' }).click()
    // Callers type right after this, so the text field must have the focus by now.
    await expect(page.locator('textarea:focus')).toBeAttached()
  }
  return { notes, addText }
}

test('a text answers to the keys of every other program, and leaves nothing behind where none is typed', async ({
  page,
}) => {
  const { notes, addText } = await emptyNotes(page)
  // Ends the typing once without a key pressed and once after a mere space.
  for (const typed of ['', ' ']) {
    await addText()
    await page.keyboard.type(typed)
    await page.keyboard.press('Escape')
    await expect.poll(() => notes.elements()).toEqual([])
    // A redo must not bring the abandoned text back either.
    await page.keyboard.press('Control+Y')
  }
  expect(await notes.elements()).toEqual([])

  await addText()
  await page.keyboard.type('Ford')
  const typed = page.locator('textarea:focus')
  await page.keyboard.press('Control+Z')
  // A new text starts out as 'Text', which the first letters replace. Undo within the open text
  // leads back to that.
  await expect(typed).toHaveValue('Text')
  await page.keyboard.press('Control+Y')
  await page.keyboard.press('Control+A')
  await page.keyboard.type('Keep left')
  // Goes back one word, to just before 'left', so that 'far ' makes 'Keep far left'.
  await page.keyboard.press('Control+ArrowLeft')
  await page.keyboard.type('far ')
  await page.keyboard.press('Control+A')
  // Home gives up the selection and goes to the start. Were all still selected, 'Then ' would
  // replace the text.
  await page.keyboard.press('Home')
  await page.keyboard.type('Then ')
  // Word by word, and back again.
  await page.keyboard.press('Control+Z')
  await expect(typed).toHaveValue('Keep far left')
  await page.keyboard.press('Control+Z')
  await expect(typed).toHaveValue('Keep left')
  // Two redos put back 'far ' and 'Then ', one word each.
  await page.keyboard.press('Control+Y')
  await page.keyboard.press('Control+Y')
  await expect(typed).toHaveValue('Then Keep far left')
  await page.keyboard.press('Control+A')
  // The same at the other end: the exclamation mark must be added to the text, not replace it.
  await page.keyboard.press('End')
  await page.keyboard.type('!')
  await page.keyboard.press('Escape')
  await expect.poll(() => notes.elements()).toMatchObject([{ text: 'Then Keep far left!' }])
})

test('a drag over letters takes none away, Escape takes every drag back, and fields take what a note says', async ({
  program,
  page,
}) => {
  const { notes, addText } = await emptyNotes(page)
  await addText()
  await page.keyboard.type('Keep far left')
  await page.keyboard.press('Escape')

  // A drag over letters selects them, wherever it begins.
  await notes.click([100, 60], { clickCount: 2 })
  // The text is open for typing, so this drag may select letters but must not move the text or
  // remove any of it.
  await notes.drag([100, 60], [130, 100])
  await page.keyboard.press('Escape')
  const [before] = await notes.elements()
  expect(before).toMatchObject({ text: 'Keep far left' })

  const escapeFromDrag = async () => {
    await notes.container.hover({ position: { x: 100, y: 60 } })
    await page.mouse.down()
    await notes.container.hover({ position: { x: 60, y: 90 } })
    // Pressed with the mouse button still down. The move and the release that follow must not take
    // up the drag again, so the text has to equal `before` in place and content.
    await page.keyboard.press('Escape')
    await notes.container.hover({ position: { x: 40, y: 90 } })
    await page.mouse.up()
    await expect.poll(() => notes.elements()).toEqual([before])
  }
  // Selected, but not open: a figure is no road.
  await page.keyboard.press('6')
  // The same escape is tried in three states: with the text selected, open for typing, and under
  // the pencil, where a drag would draw a stroke.
  await escapeFromDrag()
  await notes.click([100, 60], { clickCount: 2 })
  await escapeFromDrag()
  await program.commit('setActiveTool', { name: 'pencil', opt: {} })
  const settings = page.getByRole('dialog')
  await expect(settings).toBeVisible()
  await page.keyboard.press('Escape')
  // The dialog takes the first Escape. It must be gone before the next drag, whose Escape is meant
  // for the drawing.
  await expect(settings).toHaveCount(0)
  await escapeFromDrag()
  await program.commit('setActiveTool', { name: 'select', opt: {} })

  await page.keyboard.press('Escape')
  await notes.click([100, 60])
  // Not awaited, so that the paste is pressed right behind the cut and has to cope with a
  // clipboard that may still be filling.
  const cut = page.keyboard.press('Control+X')
  await page.keyboard.press('Control+V')
  await cut
  // The pasted text has an `eId` of its own, hence the false, and it is the only element: the cut
  // has removed the original.
  const texts = async () =>
    (await notes.elements()).map((one) => [one.eId === before!.eId, 'text' in one && one.text])
  await expect.poll(texts).toEqual([[false, 'Keep far left']])
  await expect.poll(() => page.evaluate(() => platformAPI!.clipboard.readRTF())).toContain('Keep far left')
  const name = page.getByPlaceholder('Type Roadbook Name Here')
  await name.fill('')
  // An ordinary field gets the words of the note, not the data behind them.
  await page.keyboard.press('Control+V')
  await expect(name).toHaveValue('Keep far left')
})

test('a road sign dropped where it stands already opens at once, and never later', async ({ page }) => {
  const { notes } = await emptyNotes(page)
  const name = page.getByPlaceholder('Type Roadbook Name Here')
  await page.getByPlaceholder('Search', { exact: true }).fill('Written Town Sign')
  const sign = page.getByTitle('Written Town Sign', { exact: true })
  // The second sign lands exactly on the first, and must open for typing just the same.
  for (const _ of [1, 2]) {
    await sign.dragTo(notes.container, { targetPosition: { x: 90, y: 60 }, steps: 9 })
    await expect(page.locator('textarea:focus')).toHaveValue('Text')
    await page.keyboard.press('Escape')
  }
  // Typed letter by letter: if a sign opened late, it would take the focus and some of these
  // letters with it.
  await name.pressSequentially('Stage 4')
  await expect(name).toHaveValue('Stage 4')
})
