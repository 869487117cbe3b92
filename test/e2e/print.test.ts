/*
 * Prints made-up routes from the running program and judges the outcome by the PDF on disk. The
 * print is started in three ways: through the menu and its dialogs, by a dispatched action, and by
 * a separate command with arguments. Files go under the program's own folder, and pages are
 * counted by searching the file's bytes.
 */
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { serialize } from '../../src/serializers/json/serialize'
import { makeRoute } from '../fixtures/makeRoute'
import { expect, run, test } from './program'
import { read, showRoute } from './route'

/**
 * Latin1 turns every byte into one character, so compressed data can't spoil the search. The tree
 * node `/Type /Pages` doesn't count. Without a match the answer is undefined, not 0.
 */
const pagesOf = (path: string) => readFileSync(path, 'latin1').match(/\/Type \/Page\b(?!s)/g)?.length

/** The file but for when it was made, from which its ID comes too. */
const withoutDate = (path: string) => readFileSync(path, 'latin1').replace(/\(D:\d+Z\)|\/ID \[.*?\]/g, '')

test('a roadbook is printed as its settings say, each time the same, and stays as it was', async ({
  program,
  page,
}) => {
  await showRoute(page, makeRoute({ points: 400, waypoints: 12 }))
  const text = () => read(page, ({ roadbook }) => JSON.stringify(roadbook.roadbook.waypoints))
  const before = await text()

  const print = async (name: string) => {
    await program.clickMenuId('file-print-pdf')
    await page.getByLabel('Paper Size:').selectOption('A4')
    await page.getByText('Save PDF').click()
    await program.chooseFile(join(program.folder, name))
    // The click on the dialog's button doesn't wait for the file, so its arrival is polled for.
    await expect.poll(() => existsSync(join(program.folder, name))).toBe(true)
    return withoutDate(join(program.folder, name))
  }
  const first = await print('first.pdf')
  // The summary, seven rows and five, the closing page and the lexicon.
  expect(pagesOf(join(program.folder, 'first.pdf'))).toBe(6)
  await expect(page.getByText('PDF Exported Successfully').first()).toBeVisible()
  // Comparing first and expecting `true` keeps a failure from printing two whole PDFs.
  expect(first === (await print('second.pdf'))).toBe(true)
  expect(await text()).toBe(before)
})

test('a picture that cannot be read fails the print, and no file is called a success', async ({
  program,
  page,
}) => {
  const route = makeRoute({ points: 100, waypoints: 3 })
  route.settings.customHeaderImage = 'data:image/png;base64,iVBORw0KGgo='
  await showRoute(page, route)
  const path = join(program.folder, 'broken.pdf')
  await expect(program.dispatch('exportPdfAs', { filePath: path })).rejects.toThrow('header image')
  await expect(page.getByText('Failed to Export PDF')).toBeVisible()
  expect(existsSync(path)).toBe(false)
})

test('the command line prints a road rally on pages that its sections begin', async ({ program }) => {
  const folder = join(program.folder, 'unattended')
  // `run` takes this folder as working directory, so it has to exist before the command starts.
  mkdirSync(folder)
  const file = join(program.folder, 'rally.vl2')
  writeFileSync(file, serialize(makeRoute({ points: 400, waypoints: 24, format: 'road_rally' })))
  const path = join(program.folder, 'rally.pdf')
  expect(await run(folder, `--open=${file}`, `--pdf=${path}`, '--pagesize=A5', '--quit')).toMatchObject({
    code: 0,
  })
  expect(pagesOf(path)).toBe(7)
})
