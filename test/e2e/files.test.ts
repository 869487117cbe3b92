/*
 * Follows roadbook files through opening, saving, importing and exporting, in the window and from
 * the command line. Window tests work in the program's folder, where start can lay out files
 * beforehand, and compare the file on disk with the path and the needsSave mark in the state.
 * Command line tests make a temporary folder of their own, start the program once per conversion
 * and remove the folder even when a check fails.
 */
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from '@playwright/test'
import { serialize } from '../../src/serializers/json/serialize'
import { serveLocally } from '../fixtures/localServer'
import { makeRoute } from '../fixtures/makeRoute'
import { expect, run, test } from './program'
import { firstObject, read } from './route'

const roadbook = serialize(makeRoute({ points: 60, waypoints: 5 }))
/**
 * A missing file reads as empty text, so a poll can wait for a file that is yet to be written
 * instead of failing on it.
 */
const text = (path: string) => (existsSync(path) ? readFileSync(path, 'utf8') : '')
const opened = (page: Page) =>
  read(page, ({ roadbook: { filepath, needsSave, roadbook } }) => ({
    filepath,
    needsSave,
    format: roadbook.current_style,
    points: roadbook.waypoints.length,
  }))

test('a background on the web is asked for once its reader has agreed', async ({ program }) => {
  const web = await serveLocally((_, response) => response.end())
  const route = makeRoute({ points: 2, waypoints: 2 })
  route.waypoints[0]!.notes.backgroundImageUrl = `${web.address}/background.png`
  const path = join(program.folder, 'leg.vl2')
  writeFileSync(path, serialize(route))
  for (const answer of ['Leave Out', 'Load']) {
    // Checked at the start of both rounds: the second time it shows that leaving the background
    // out sent no request.
    expect(web.requests).toEqual([])
    await program.dispatch('openFile', path)
    await program.answer(answer)
  }
  await expect.poll(() => web.requests).toEqual(['GET /background.png'])
  web.close()
})

test.describe('a roadbook', () => {
  test.use({ start: { profile: { 'stick/Leg 2.vl2': roadbook } } })

  test('is opened, edited and saved; when its folder is gone, elsewhere', async ({ program, page }) => {
    const stick = join(program.folder, 'stick')
    const path = join(stick, 'Leg 2.vl2')
    await program.clickMenu('File', 'Open VL File...')
    await program.chooseFile(path)
    await expect(page.getByText('File Opened Successfully')).toBeVisible()

    const rename = (name: string) => program.commit('editRoadbookHeader', { property: 'name', text: name })
    await rename('Dunes')
    await page.keyboard.press('Control+s')
    await expect.poll(() => text(path)).toContain('"Dunes"')
    await expect.poll(() => opened(page)).toMatchObject({ filepath: path, needsSave: false })

    // With its folder gone the file can't be written, so the save fails and the program asks for
    // another place.
    rmSync(stick, { recursive: true })
    await rename('More dunes')
    await page.keyboard.press('Control+s')
    await expect(page.getByText('Failed to Save File')).toBeVisible()
    await program.answer('OK')
    const refuge = join(program.folder, 'Refuge.vl2')
    await program.chooseFile(refuge)
    await expect.poll(() => text(refuge)).toContain('"More dunes"')
    // The new path replaces the old one in the state, so the roadbook now belongs to the file that
    // was really written.
    await expect.poll(() => opened(page)).toMatchObject({ filepath: refuge, needsSave: false })
  })

  test('is saved with the text that is being typed on its paper', async ({ program, page }) => {
    const path = join(program.folder, 'stick/Leg 2.vl2')
    await program.dispatch('openFile', path)
    const notes = page.locator('.waypoint .notescanvas').nth(1)
    // A click selects the text, the next one opens it.
    await expect(async () => {
      await notes.click({ position: await firstObject(notes) })
      // The short limit makes a try that only selected the text fail quickly, so that toPass
      // clicks again.
      await expect(page.locator('textarea[data-fabric]')).toBeFocused({ timeout: 300 })
    }).toPass()
    await page.keyboard.type('HIDDEN WELL ')
    // Pressed while the text field is still open: the save has to take in text that no click
    // elsewhere has finished.
    await page.keyboard.press('Control+s')
    await expect.poll(() => text(path)).toContain('HIDDEN WELL')
    // Goes on in the same field, so the save must not have closed it or moved the cursor. The
    // words join up as HIDDEN WELL AHEAD.
    await page.keyboard.type('AHEAD')
    // The result is dropped, because closing first waits for the question answered on the next
    // line.
    await page.evaluate(() => void platformAPI!.window.close())
    await program.answer('Save')
    // Once the program has ended the file is complete, so it is read once without polling.
    await program.running.exited
    expect(text(path)).toContain('HIDDEN WELL AHEAD')
  })

  test('goes to a rally computer with its drawings', async ({ program, page }) => {
    await program.dispatch('openFile', join(program.folder, 'stick/Leg 2.vl2'))
    await program.clickMenu('File', 'Export To Rally Device', 'IRIS...')
    const path = join(program.folder, 'iris.gpx')
    await program.chooseFile(path)
    await expect(page.getByText('GPX Exported Successfully')).toBeVisible()
    // Five waypoints with a tulip and a notes picture each make 10.
    expect(text(path).match(/<openrally:(tulip|notes)><!\[CDATA\[data:image\/png;base64,/g)).toHaveLength(10)
  })
})

const track = [0, 1, 2, 3].map((step) => `<trkpt lat="45.${step}" lon="7"/>`).join('')

test.describe('a recorded track', () => {
  // The waypoint lies beside the track, between its points at 45.1 and 45.2.
  const gpx = `<gpx><wpt lat="45.15" lon="7.01"/><trk><trkseg>${track}</trkseg></trk></gpx>`
  test.use({ start: { profile: { 'track.gpx': gpx } } })

  test('becomes a roadbook as its import options say', async ({ program, page }) => {
    await program.clickMenu('File', 'Import', 'Import GPX/KML/KMZ File')
    await program.chooseFile(join(program.folder, 'track.gpx'))
    await page.getByLabel('Roadbook Format:').selectOption('Road & Stage Rally')
    await page.getByLabel('Remove Extra Track Points').uncheck()
    await page.keyboard.press('Enter')
    // The four track points are kept because their removal was unchecked, and the waypoint beside
    // the track makes the fifth.
    await expect
      .poll(() => opened(page))
      .toEqual({ filepath: '', needsSave: false, format: 'road_rally', points: 5 })
  })
})

test('the command line exports without a window and says what it could not write', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'velmora-export-'))
  // A folder with the name of the output makes that one export fail.
  mkdirSync(join(folder, 'taken.kml'))
  writeFileSync(join(folder, 'leg.vl2'), roadbook)
  const convert = (...args: string[]) => run(folder, '--open=leg.vl2', ...args, '--quit')
  try {
    const outputs = ['--gpx=a.gpx', '--plain-gpx=b.gpx', '--kml=c.kml', '--kmz=d.kmz', '--tsd=e.xlsx']
    expect(await convert(...outputs)).toMatchObject({ code: 0 })
    // Both formats are zip archives, which start with the letters PK.
    for (const name of ['d.kmz', 'e.xlsx']) expect(text(join(folder, name))).toMatch(/^PK/)
    const written = ['a.gpx', 'b.gpx', 'c.kml'].map((name) => text(join(folder, name)))
    expect(written.map((content) => content.includes('45.'))).toEqual([true, true, true])
    const failed = await convert('--kml=taken.kml', '--plain-gpx=f.gpx')
    expect(failed).toMatchObject({
      code: 1,
      said: expect.stringMatching(/taken\.kml: Failed to Export KML File/),
    })
    // The failed KML turns the exit code to 1 but doesn't stop the export that comes after it.
    expect(text(join(folder, 'f.gpx'))).toContain('<gpx')
  } finally {
    rmSync(folder, { recursive: true, force: true })
  }
})

test('the command line writes the same texts with an editor and without', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'velmora-texts-'))
  const { waypoints } = makeRoute({ points: 60, waypoints: 5 })
  const points = waypoints.map(({ lat, lon }) => `<trkpt lat="${lat}" lon="${lon}"><ele>900</ele></trkpt>`)
  writeFileSync(join(folder, 'leg.vl2'), roadbook)
  writeFileSync(join(folder, 'track.gpx'), `<gpx><trk><trkseg>${points.join('')}</trkseg></trk></gpx>`)
  const convert = async (file: string, ...others: string[]) => {
    // Every run writes to the same two names, so the runs go one after another and the texts are
    // read before the next one starts.
    const outputs = ['--kml=a.kml', '--plain-gpx=a.gpx', ...others]
    const result = await run(folder, `--open=${file}`, ...outputs, '--quit')
    return { ...result, texts: ['a.kml', 'a.gpx'].map((name) => text(join(folder, name))) }
  }
  try {
    const files = ['leg.vl2', 'track.gpx']
    const alone = [await convert(files[0]!), await convert(files[1]!)]
    // Has to be checked before the runs below, which create this folder by starting an editor.
    expect(existsSync(join(folder, 'browser'))).toBe(false)
    // Its pictures take an editor.
    const edited = [await convert(files[0]!, '--gpx=full.gpx'), await convert(files[1]!, '--gpx=full.gpx')]
    expect(existsSync(join(folder, 'browser'))).toBe(true)
    // Compares all that run returns along with both texts, not the texts alone.
    expect(alone).toEqual(edited)
    // Two runs that failed alike would also be equal, so success and the kind of content are
    // checked separately.
    expect(alone).toMatchObject(
      files.map(() => ({ code: 0, texts: [/<kml/, /<gpx/].map(expect.stringMatching) })),
    )
  } finally {
    rmSync(folder, { recursive: true, force: true })
  }
})
