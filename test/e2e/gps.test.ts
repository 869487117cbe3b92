import { spawn, type ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import { nmeaSentence } from '../../src/utils/gps/nmea'
import type { ProgramStore } from '../../src/stores'
import { expect, test } from './program'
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
  await bar.getByRole('button', { name: 'Stop' }).click()
  await expect(page.getByText('Recording Stopped')).toBeVisible()
  expect(await read(page, ({ roadbook }) => roadbook.needsSave)).toBe(true)
})

/** Plays a receiver on a terminal of its own: tells its name, then passes on what it is given. */
const RECEIVER = `
import os, pty, sys, tty
ours, theirs = pty.openpty()
tty.setraw(theirs)
print(os.ttyname(theirs), flush=True)
while data := sys.stdin.buffer.readline(): os.write(ours, data)
`

async function plugIn(): Promise<{ receiver: ChildProcess; path: string }> {
  const receiver = spawn('python3', ['-c', RECEIVER], { stdio: ['pipe', 'pipe', 'inherit'] })
  const [name] = (await once(receiver.stdout!, 'data')) as [Buffer]
  return { receiver, path: name.toString().trim() }
}

test('a receiver on a port is found and read through noise, and its last place is not marked after the cable was pulled', async ({
  program,
  page,
}) => {
  const state = () => read(page, ({ gps }) => gps.connectionState)
  let metres = 0
  const speak = (receiver: ChildProcess) =>
    setInterval(() => {
      metres += 10
      const minutes = (metres / 1853).toFixed(4).padStart(7, '0')
      const sentence = nmeaSentence(`GNRMC,101010.00,A,45${minutes},N,00600.0000,E,100,0,231226,,`)
      receiver.stdin!.write(`\xff\x00${sentence.slice(0, 20)}\r\n${sentence}\r\n`, 'latin1')
    }, 20)

  const { receiver, path } = await plugIn()
  const speaking = speak(receiver)
  await program.dispatch('gpsConnect', path)
  await expect.poll(state).toBe('connected')
  await program.dispatch('gpsStartRecording')
  await expect.poll(() => read(page, ({ gps }) => gps.recording.trackPointCount)).toBeGreaterThan(3)
  await program.dispatch('gpsMarkWaypoint')

  clearInterval(speaking)
  receiver.kill()
  await expect.poll(state).not.toBe('connected')
  expect(await page.evaluate(() => store.dispatch('gpsMarkWaypoint'))).toBe('no-fix')
})
