/*
 * Sends a roadbook out as a JSON dataset and reads the same file back in. The export dialog is
 * filled step by step, because some fields react to others and a missing one is named.
 */
import { readFile } from 'node:fs/promises'
import { makeRoute } from '../fixtures/makeRoute'
import { expect, test } from './program'
import { read, showRoute } from './route'

test.use({ start: { env: { ORGANIZER_SUITE: 'on' } } })

test('a roadbook goes out as an FIA dataset and comes back', async ({ program, page }) => {
  await showRoute(page, makeRoute({ points: 60, waypoints: 5 }))
  await program.clickMenu('File', 'Export', 'FIA Rally Dataset (.json)...')
  const dialog = page.getByRole('alertdialog', { name: 'Export FIA Rally Dataset' })
  await dialog.getByLabel('Event Name').fill('Desert Cup')
  await dialog.getByLabel('Start Date').fill('2031-04-24')
  // Leaving the field and coming back starts the typing at its first part. The digits are then
  // taken as 05, 04 and 2031, and the end date, which is not filled in here, follows to
  // 2031-05-04.
  await dialog.getByLabel('Event Name').focus()
  await dialog.getByLabel('Start Date').focus()
  await page.keyboard.type('05042031')
  await expect(dialog.getByLabel('End Date')).toHaveValue('2031-05-04')
  await dialog.getByLabel('Location').fill('Tozeur')
  await expect(dialog.getByText('Still needed: country code')).toBeVisible()
  // Typed in small letters, written as TUN.
  await dialog.getByLabel('Country (IOC Code)').fill('tun')
  await dialog.getByRole('button', { name: 'Export' }).click()
  const file = `${program.folder}/DC_FIA_ALL.json`
  await program.chooseFile(file)
  await expect(page.getByText('FIA Dataset Exported Successfully')).toBeVisible()
  expect(JSON.parse(await readFile(file, 'utf8'))).toMatchObject({ information: { iocCountryCode: 'TUN' } })

  await program.clickMenu('File', 'Import', 'Import FIA Rally Dataset (.json)')
  await program.chooseFile(file)
  await program.answer('Discard')
  await expect(page.getByText('Imported 5 waypoints')).toBeVisible()
  // The name comes from the event, and the path is empty because an import is not tied to the file
  // it came from.
  expect(await read(page, ({ roadbook: { roadbook, filepath } }) => [roadbook.name, filepath])).toEqual([
    'Desert Cup',
    '',
  ])
})
