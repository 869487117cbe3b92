import { spawn, type ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from '@playwright/test'
import { startProgram } from '../../scripts/program.js'
import { nmeaSentence } from '../../src/utils/gps/nmea'
import type { Route } from '../../src/model/types'
import type { ProgramStore } from '../../src/stores'
import { expect, Program, test } from './program'
import { read } from './route'

/** In the page. */
declare const store: ProgramStore

test('a drive with the simulator is recorded, with a waypoint at each press of the space bar', async ({
  program,
  page,
}) => {
  await program.clickMenu('File', 'GPS Roadbook Recorder')
  const bar = page.getByRole('region', { name: 'GPS Roadbook Recorder' })
  await bar.getByRole('combobox').selectOption('Simulated GPS (demo)')
  await bar.getByRole('button', { name: 'Connect' }).click()
  await expect(bar.getByRole('status')).toHaveAccessibleName('GPS fix')
  await bar.getByRole('button', { name: 'Start Recording' }).click()
  await expect(page.locator('.waypoint')).toHaveCount(1)
  await expect(page.locator('.gps-location-marker')).toBeVisible()

  await expect(async () => {
    await page.keyboard.press('Space')
    await expect(page.locator('.waypoint')).toHaveCount(2, { timeout: 300 })
  }).toPass()
  // Marked at once, it must not keep the map from coming near.
  await expect.poll(() => read(page, ({ view }) => view.mapPosition.zoom)).toBeGreaterThan(15)
  await bar.getByRole('button', { name: 'Stop' }).click()
  await expect(page.getByText('Recording Stopped')).toBeVisible()
  expect(await read(page, ({ roadbook }) => roadbook.needsSave)).toBe(true)

  await program.clickMenu('File', 'GPS Roadbook Validator')
  await expect(bar.getByText('WP 2')).toBeVisible()
  await page.keyboard.press('Space')
  await expect(page.locator('.waypoint')).toHaveCount(3)
})

/** Plays a receiver on a terminal of its own: tells its name, then passes on what it is given. */
const RECEIVER = `
import os, pty, sys, tty
ours, theirs = pty.openpty()
tty.setraw(theirs)
print(os.ttyname(theirs), flush=True)
while data := sys.stdin.buffer.readline(): os.write(ours, data)
`

/** A receiver on its way. */
interface Drive {
  halt(): void
  /** Halts, and takes the receiver away. */
  unplug(): void
}

/** Drives north with a new receiver, and records that from the start. */
async function setOff(program: Program): Promise<Drive> {
  const receiver = spawn('python3', ['-c', RECEIVER], { stdio: ['pipe', 'pipe', 'inherit'] })
  const [name] = (await once(receiver.stdout, 'data')) as [Buffer]
  const driving = driveNorth(receiver)
  await record(program, name.toString().trim())
  const halt = () => clearInterval(driving)
  return {
    halt,
    unplug() {
      halt()
      receiver.kill()
    },
  }
}

/**
 * Ten metres a sentence, with a broken one before each whole one. It tells no speed, by which a waypoint would be
 * placed ahead of a sentence that a busy machine reads late.
 */
function driveNorth(receiver: ChildProcess): NodeJS.Timeout {
  let metres = 0
  return setInterval(() => {
    metres += 10
    const minutes = (metres / 1852).toFixed(4).padStart(7, '0')
    const sentence = nmeaSentence(`GNRMC,101010.00,A,45${minutes},N,00600.0000,E,,0,231226,,`)
    receiver.stdin!.write(`\xff\x00${sentence.slice(0, 20)}\r\n${sentence}\r\n`, 'latin1')
  }, 100)
}

/** Connects, records, and marks a waypoint on the way; over when the safety copy knows of it. */
async function record(program: Program, path: string): Promise<void> {
  const { page, folder } = program
  const recorded = () => read(page, ({ gps }) => gps.recording.trackPointCount)
  // A busy machine may hear the receiver only after the search for its speed has given up.
  await expect(async () => {
    await program.dispatch('gpsConnect', path)
    await expect.poll(() => read(page, ({ gps }) => gps.connectionState), { timeout: 3000 }).toBe('connected')
  }).toPass()
  await program.dispatch('gpsStartRecording')
  await expect.poll(recorded).toBeGreaterThan(1)
  await program.dispatch('gpsMarkWaypoint')
  const copies = () => readdirSync(folder).filter((name) => /^autosave-\d+\.meta/.test(name))
  await expect.poll(copies).toHaveLength(1)
  await expect.poll(recorded).toBeGreaterThan(3)
}

/** Metres north of the first point, without a gap on the way. */
async function lengthOfTrack(page: Page): Promise<number> {
  const lats = await read(page, ({ roadbook }) => roadbook.roadbook.waypoints.map(({ lat }) => lat))
  const legs = lats.slice(1).map((lat, index) => (lat - lats[index]!) * 111_195)
  expect(Math.min(...legs)).toBeGreaterThan(0)
  // Straight on, a point is kept every hundred metres; a second's gap would be as long again.
  expect(Math.max(...legs)).toBeLessThan(150)
  return legs.reduce((sum, leg) => sum + leg, 0)
}

test('a drive goes on through noise and a crash of the page; without a receiver nothing is marked', async ({
  program,
  page,
}) => {
  const drive = await setOff(program)

  const session = await program.running.context.newCDPSession(page)
  void session.send('Page.crash').catch(() => {})
  await expect.poll(() => program.running.output()).toContain('renderer gone')
  const again = await program.running.reconnect()
  await again.getByRole('button', { name: 'OK', exact: true }).click()
  await again.getByRole('button', { name: 'Open', exact: true }).click()
  await expect.poll(() => read(again, ({ gps }) => gps.recording.status)).toBe('recording')
  await expect.poll(() => read(again, ({ gps }) => gps.recording.trackPointCount)).toBeGreaterThan(5)
  await lengthOfTrack(again)

  drive.unplug()
  await expect.poll(() => read(again, ({ gps }) => gps.connectionState)).not.toBe('connected')
  // On a busy machine the last sentences come after a silence.
  await expect.poll(() => again.evaluate(() => store.dispatch('gpsMarkWaypoint'))).toBe('no-fix')
})

/** Leaves a note open in which letters have been typed; over when the safety copy has them. */
async function typeNote({ page, folder }: Program, text: string): Promise<void> {
  const notes = page.locator('.waypoint .notescanvas').first()
  await notes.click({ button: 'right', position: { x: 80, y: 60 } })
  await page.getByRole('menuitem', { name: 'Add Text' }).click()
  await page.keyboard.type(text)
  const copy = readdirSync(folder).find((name) => /^autosave-\d+\.json$/.test(name))!
  await expect.poll(() => readFileSync(join(folder, copy), 'utf8')).toContain(text)
}

test('a drive and what was typed on it are there to the last after the program was killed', async () => {
  test.slow()
  const profileFolder = mkdtempSync(join(tmpdir(), 'velmora-gps-'))
  const profile = { 'view_config.json': { mapPosition: {}, showLanguagePane: false } }
  const start = async () => new Program(await startProgram({ profileFolder, profile }))
  let program = await start()
  const drive = await setOff(program)
  await typeNote(program, 'Ford')
  const lat = await read(program.page, ({ gps }) => gps.fix!.lat)
  await program.running.kill()
  drive.unplug()

  program = await start()
  await program.answer('Open')
  await expect.poll(() => read(program.page, ({ gps }) => gps.recording.status)).toBe('stopped')
  await lengthOfTrack(program.page)
  const last = await read(program.page, ({ roadbook }) => roadbook.roadbook.waypoints.at(-1)!.lat)
  expect(last).toBeGreaterThanOrEqual(lat)
  const notes = await read(program.page, ({ roadbook }) => roadbook.roadbook.waypoints[0]!.notes.elements)
  expect(notes).toMatchObject([{ text: 'Ford' }])
  await program.running.stop()
  rmSync(profileFolder, { recursive: true, force: true, maxRetries: 10 })
})

test('a window closes in the middle of a drive, whose last metres are saved with it', async ({
  program,
  page,
}) => {
  const drive = await setOff(program)
  drive.halt()
  void page.evaluate(() => platformAPI!.window.close()).catch(() => {})
  await program.answer('Save')
  const lat = await read(page, ({ gps }) => gps.fix!.lat)
  const file = join(program.folder, 'drive.vl2')
  await program.chooseFile(file)
  await program.running.exited
  drive.unplug()
  const { route } = JSON.parse(readFileSync(file, 'utf8')) as { route: Route }
  expect(route.waypoints.at(-1)!.lat).toBeGreaterThanOrEqual(lat)
})

test('a drive goes on after another window has disconnected its receiver', async ({ program, page }) => {
  const drive = await setOff(program)
  const other = await program.openWindow(() => page.evaluate(() => platformAPI!.ipc.send('open-window')))
  const points = () => read(page, ({ gps }) => gps.recording.trackPointCount)
  const before = await points()
  await other.evaluate(() => store.dispatch('gpsDisconnect'))
  await expect.poll(points).toBeGreaterThan(before + 3)
  expect(await read(page, ({ gps }) => gps.connectionState)).toBe('connected')
  drive.unplug()
})
