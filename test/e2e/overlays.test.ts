/*
 * Loads a track file as an overlay on the map and follows it through the pane that lists it. The
 * file is written into the program's folder, chosen in the dialog, and then judged by the list,
 * the camera and the overlay data in the store. The two tracks lie at longitudes 7 and 9, so the
 * rounded centre of the map tells which of them is shown.
 */
import { writeFileSync } from 'node:fs'
import { makeRoute } from '../fixtures/makeRoute'
import { expect, test } from './program'
import { read, showRoute } from './route'

/**
 * From latitude 45 to 45.03 is 0.03 degrees, the 3.3 km that the list has to show. An empty name
 * makes the pane fall back on the file name and the number of the track.
 */
const track = (name: string, lon: number) =>
  `<trk><name>${name}</name><trkseg>${[45, 45.01, 45.03].map((lat) => `<trkpt lat="${lat}" lon="${lon}"/>`).join('')}</trkseg></trk>`

test('files lie on the map beside the roadbook, each with its colour, until they are taken off', async ({
  page,
  program,
}) => {
  await showRoute(page, makeRoute())
  const path = `${program.folder}/recce.gpx`
  writeFileSync(
    path,
    `<gpx><wpt lat="45.02" lon="7"><name>Fuel</name></wpt>${track('Monday', 7)}${track('', 9)}</gpx>`,
  )
  const manage = page.getByRole('button', { name: 'Manage Map Overlays' })
  const pane = page.getByRole('dialog', { name: 'MAP OVERLAYS' })
  await manage.click()
  // Escape closes only what lies on top, wherever the focus is.
  await pane.getByRole('button', { name: 'Add Overlay' }).click()
  await expect(page.locator('.file-dialog')).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(page.locator('.file-dialog')).toBeHidden()
  await expect(pane).toBeVisible()
  await page.locator('#map canvas').focus()
  await page.keyboard.press('Escape')
  await expect(pane).toBeHidden()
  await manage.click()
  await pane.getByRole('button', { name: 'Add Overlay' }).click()
  await program.chooseFile(path)
  await expect(pane.getByRole('listitem')).toHaveText([/Monday.*1 waypoint, 3.3 km/, /recce.gpx \(Track 2\)/])

  const centre = () => read(page, ({ view }) => Math.round(view.mapPosition.lon))
  await pane.getByText('recce.gpx (Track 2)').click()
  await expect.poll(centre).toBe(9)

  const first = pane.getByRole('listitem').first()
  await first.getByRole('button', { name: 'Change track color' }).click()
  await page.getByRole('button', { name: '#0080FF' }).click()
  // Choosing a colour also brings the map back to that overlay, from 9 to 7.
  await expect.poll(centre).toBe(7)
  // The waypoint takes the colour of the first track.
  expect(await read(page, ({ view }) => view.overlayMarkers[0]!.color)).toBe('#0080FF')
  await first.getByRole('checkbox').uncheck()
  // One of the two tracks is left, as an unchecked overlay is taken out of what the map gets.
  expect(await read(page, ({ view }) => view.overlayTracks.length)).toBe(1)
  // None of it belongs to the roadbook.
  expect(await read(page, ({ roadbook }) => roadbook.needsSave)).toBe(false)

  await pane.getByRole('button', { name: 'Clear All' }).click()
  await expect(pane).toBeHidden()
  expect(await read(page, ({ view }) => view.overlayTracks.length)).toBe(0)
})
