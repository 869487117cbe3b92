/*
 * Checks that typing in fields, typing in drawn notes and edits of the roadbook are undone in one
 * common order. Each test makes a known series of steps, then goes back and forth through them by
 * key or menu and compares the state after each move. The counts matter: one step too many or too
 * few shifts all that follow.
 */
import { icons } from '../fixtures/icons'
import { routeNorth } from '../fixtures/routeNorth'
import { expect, test } from './program'
import { read, showRoute } from './route'

test('an undo takes back the last word or the last edit, and never a field that was left', async ({
  program,
  page,
}) => {
  await showRoute(page, routeNorth('cross_country', [[0], [5]]))
  const [start, finish] = [
    page.getByLabel('START', { exact: true }),
    page.getByLabel('FINISH', { exact: true }),
  ]
  const search = page.getByRole('search').getByRole('combobox')
  // The route starts at 0° and runs north, so its first waypoint lies above the equator only while
  // the track is reversed.
  const northmost = () => read(page, ({ roadbook }) => roadbook.roadbook.waypoints[0]!.lat > 0)
  await search.pressSequentially('Old mine')
  await start.fill('Bivouac')
  await finish.fill('')
  // Typed key by key into an emptied field, yet one undo below brings back the coordinates `0°02`,
  // not `Camp `.
  await finish.pressSequentially('Camp two')
  await program.commit('reverseTrack')
  await expect(finish).toHaveValue('Bivouac')

  await program.clickMenuId('undo')
  await expect(finish).toHaveValue('Camp two')
  expect(await northmost()).toBe(false)
  await page.keyboard.press('Control+z')
  await expect(finish).toHaveValue(/^0°02/)
  await expect(start).toHaveValue('Bivouac')
  await expect(search).toHaveValue('Old mine')
  // The next undo changes `start` although the search has the focus: the order of the edits
  // decides, not the focused field.
  await search.focus()
  await page.keyboard.press('Control+z')
  await expect(start).toHaveValue(/^0°00/)
  await page.keyboard.press('Control+z')
  await expect(search).toHaveValue('Old ')

  await page.keyboard.press('Control+y')
  await expect(search).toHaveValue('Old mine')
  // These two bring back the names of start and finish. The reversal is the fourth step and is
  // left to the menu.
  for (let times = 0; times < 2; times++) await page.keyboard.press('Control+y')
  await expect(finish).toHaveValue('Camp two')
  await program.clickMenuId('redo')
  await expect(finish).toHaveValue('Bivouac')
  expect(await northmost()).toBe(true)
})

test('an undo leaves the text of a drawing when all its words are taken back, and a redo brings them again', async ({
  program,
  page,
}) => {
  await showRoute(page, routeNorth('cross_country', [[0], [5]]))
  const notes = page.locator('.notescanvas').first()
  const state = () =>
    read(page, ({ roadbook: { roadbook } }) => {
      const [text] = roadbook.waypoints[0]!.notes.elements
      return [roadbook.settings.units, text && 'text' in text && text.text]
    })
  await notes.scrollIntoViewIfNeeded()
  // Puts a step beneath the drawing, so that the last undo can show that it goes on past the text.
  await program.commit('toggleRoadbookUnits', 'statute')
  await program.commit('setActiveTool', { name: 'text', opt: {} })
  await notes.click({ position: { x: 90, y: 60 } })
  const typed = page.locator('textarea:focus')
  await expect(typed).toHaveValue('Text')
  // Replaces the initial `Text` instead of following it.
  await page.keyboard.type('Keep left')
  await program.clickMenu('Roadbook', 'Distance Units', 'Metric (km)')
  await expect.poll(state).toEqual(['metric', 'Keep left'])
  await page.keyboard.press('Control+z')
  await expect.poll(state).toEqual(['statute', 'Keep left'])
  // One word goes with each undo: `Keep left`, `Keep `, then the initial `Text`. One more takes
  // away the drawing itself.
  for (const text of ['Keep ', 'Text']) {
    await page.keyboard.press('Control+z')
    await expect(typed).toHaveValue(text)
  }
  await page.keyboard.press('Control+z')
  await expect.poll(state).toEqual(['statute', undefined])
  await page.keyboard.press('Control+z')
  await expect.poll(state).toEqual(['metric', undefined])
  await page.keyboard.press('Control+y')
  // The first redo restores the units, the second the drawing with both its words at once.
  await page.keyboard.press('Control+y')
  await expect.poll(state).toEqual(['statute', 'Keep left'])
})

test('a note that is being typed is complete before a command, and leaving it adds no step', async ({
  program,
  page,
}) => {
  // The same spot that `type` double-clicks, so that the click opens this note.
  const place = { x: 90, y: 60, width: 120, fontSize: 18, lineHeight: 0.8 }
  const note = { type: 'Text', eId: 'note', text: 'Keep left', ...place } as const
  const fields = { notes: { elements: [note] }, waypointIcon: { ...icons.waypointMasked, eId: 'icon' } }
  await showRoute(page, routeNorth('cross_country', [[0, fields], [5]]))
  const notes = page.locator('.notescanvas').first()
  const state = () =>
    read(page, ({ roadbook: { roadbook } }) => {
      const [text] = roadbook.waypoints[0]!.notes.elements
      return [roadbook.waypoints.length, roadbook.settings.units, text && 'text' in text && text.text]
    })
  const type = async (text: string) => {
    await notes.dblclick({ position: { x: 90, y: 60 } })
    // Waits until the note is open, or select all and the new text would go elsewhere. The pattern
    // fits both `Keep left` and `Keep z`.
    await expect(page.locator('textarea:focus')).toHaveValue(/Keep/)
    await page.keyboard.press('Control+a')
    await page.keyboard.type(text)
  }
  await notes.scrollIntoViewIfNeeded()
  await type('Keep z')
  await program.clickMenu('Roadbook', 'Distance Units', 'Statute (mi)')
  // Leaves the note. Had that added a step, the undo below would take it back and the units would
  // stay statute.
  await page.getByRole('heading', { name: 'ELEVATION PROFILE' }).click()
  await expect.poll(state).toEqual([2, 'statute', 'Keep z'])
  await page.keyboard.press('Control+z')
  await expect.poll(state).toEqual([2, 'metric', 'Keep z'])

  await type('x')
  await page.keyboard.press('Backspace')
  // The window loses focus while the note is empty; the typing that follows must still reach it.
  await page.evaluate(() => dispatchEvent(new Event('blur')))
  await page.keyboard.type('Keep on')
  await program.clickMenu('Edit', 'Delete Selected')
  await expect.poll(state).toEqual([1, 'metric', undefined])
  await page.keyboard.press('Control+z')
  // The waypoint returns with `Keep on`, so the text was stored before the deletion.
  await expect.poll(state).toEqual([2, 'metric', 'Keep on'])
})
