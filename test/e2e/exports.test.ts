/*
 * Exports a small route through the menu and looks into the files that were written. Both KMZ and
 * XLSX are zip archives, so one helper unpacks either and gives the name of each entry with three
 * of its first bytes. The files go to the program's own folder, at the path given to the file
 * dialog.
 */
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { strFromU8, unzipSync } from 'fflate'
import { createSafetyIcon } from '../../src/model/safety/items'
import { makeRoute } from '../fixtures/makeRoute'
import { expect, test } from './program'
import { showRoute } from './route'

/**
 * The name holds characters that XML needs escaped, and the safety icon gives the KMZ a picture to
 * carry.
 */
function plannedRoute() {
  const route = makeRoute({ points: 60, waypoints: 5 })
  const [first] = route.waypoints
  first!.geoSafetyItems = [createSafetyIcon('post-chief', { lat: first!.lat, lng: first!.lon })]
  return { ...route, name: 'A & <B>' }
}

/** The entries of an archive; a PNG that is none has another first letter. */
const entriesOf = (path: string) =>
  Object.entries(unzipSync(readFileSync(path))).map(([name, bytes]) => [
    name,
    strFromU8(bytes.subarray(1, 4)),
  ])

test('the menu writes a KMZ with its pictures, and the TSD sheet', async ({ program, page }) => {
  await showRoute(page, plannedRoute())
  const map = join(program.folder, 'leg.kmz')
  await program.clickMenuId('file-export-kmz')
  await program.chooseFile(map)
  await expect(page.getByText('KMZ Exported Successfully')).toBeVisible()
  expect(entriesOf(map)).toContainEqual(['images/safety-post-chief.png', 'PNG'])

  const sheet = join(program.folder, 'leg.xlsx')
  await program.clickMenuId('file-export-tsd')
  await page.locator('.file-dialog').getByRole('button', { name: 'Cancel' }).click()
  // A cancelled dialog must end the export as well: the notice goes away and no file is left.
  await expect(page.getByText('Preparing TSD')).toBeHidden()
  expect(existsSync(sheet)).toBe(false)
  await program.clickMenuId('file-export-tsd')
  await program.chooseFile(sheet)
  await expect(page.getByText('TSD Sheet Export Complete: leg.xlsx')).toBeVisible()
  expect(entriesOf(sheet).length).toBeGreaterThan(8)
})
