/*
 * Imports roadbooks of other programs from fixture files and checks what the reader is told about
 * the conversion. The fixtures are copied into two folders of the program's profile: one is
 * complete, the other lacks a section that its workspace refers to. The first test uses both in
 * turn, so a failed import meets a roadbook that is already open.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from './program'
import { read } from './route'

/**
 * The path is relative to the working directory, so the tests have to be run from the root of the
 * project.
 */
const foreign = (name: string) => readFileSync(join('test/fixtures/foreign', name), 'utf8')
const files = ['stage.tprj', 'ridge.tvrx', 'valley.tvrx', 'desert.tlp']

test.use({
  start: {
    profile: {
      ...Object.fromEntries(files.map((name) => [`import/${name}`, foreign(name)])),
      'half/stage.tprj': foreign('stage.tprj'),
      'half/ridge.tvrx': foreign('ridge.tvrx'),
    },
  },
})

test('a stage of RiverNotes becomes one roadbook with editable tulips', async ({ program, page }) => {
  await program.clickMenu('File', 'Import', 'Import RiverNotes 2 Roadbook (.tvrx/.tprj)')
  await program.chooseFile(join(program.folder, 'import/stage.tprj'))
  const notice = page.getByRole('alertdialog')
  await expect(notice).toContainText('RiverNotes 2')
  await expect(notice).toContainText('2 sections merged')
  await notice.getByText('I Understand').click()

  // A tulip counts as drawn when it has more than one element.
  const opened = () =>
    read(page, ({ roadbook: { filepath, needsSave, roadbook } }) => ({
      filepath,
      needsSave,
      name: roadbook.name,
      drawn: roadbook.waypoints.filter(({ tulip }) => tulip.elements.length > 1).length,
    }))
  expect(await opened()).toMatchObject({ filepath: '', needsSave: false, name: 'Stage 4', drawn: 5 })

  // The call may be rejected when the section is missing. That is ignored here, since the message
  // on the page is what counts.
  await program.dispatch('openFile', join(program.folder, 'half/stage.tprj')).catch(() => undefined)
  const message = 'Could Not Read Section File "valley.tvrx" from the RiverNotes Workspace'
  await expect(page.getByText(message)).toBeVisible()
  // The failed import must leave the open roadbook in place.
  expect(await opened()).toMatchObject({ name: 'Stage 4' })
})

test('a roadbook of the Tulip app opens with what is to be checked', async ({ program, page }) => {
  await program.clickMenu('File', 'Import', 'Import Tulip Roadbook (.tlp)')
  await program.chooseFile(join(program.folder, 'import/desert.tlp'))
  const notice = page.getByRole('alertdialog')
  await expect(notice).toContainText('1 glyph(s) had no exact match, kept as notes')
  // The notice can be dismissed by key as well, where the test above clicks its button.
  await page.keyboard.press('Enter')
  await expect(notice).toBeHidden()
  await expect(page.locator('.waypoint')).toHaveCount(4)
})
