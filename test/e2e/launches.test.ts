import { spawn } from 'node:child_process'
import { readdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { expect, test, type Program } from './program'

const START = fileURLToPath(new URL('../../scripts/start.js', import.meta.url))

/** Starts the program once more on the same profile; answers its exit code. */
const launchAgain = (program: Program, ...args: string[]) =>
  new Promise((resolve) =>
    spawn(process.execPath, [START, ...args], {
      cwd: program.folder,
      env: { ...process.env, VL_DIAG_USERDATA: program.folder },
    }).on('exit', resolve),
  )

test('a second launch opens a second window, or hands over its roadbook', async ({ program, page }) => {
  const { context } = program.running
  const opened = context.waitForEvent('page')
  expect(await launchAgain(program)).toBe(0)
  const second = await opened
  await expect.poll(() => second.evaluate("'store' in self").catch(() => false)).toBe(true)
  expect(await second.evaluate('platformAPI.app.windowId')).not.toBe(
    await page.evaluate('platformAPI.app.windowId'),
  )

  for (const window of [page, second])
    await window.evaluate(() => {
      const received: unknown[] = []
      Object.assign(self, { received })
      platformAPI!.ipc.on('dispatch', (...message) => received.push(message))
    })
  expect(await launchAgain(program, 'Leg 2.vl2')).toBe(0)
  const received = () => Promise.all([page, second].map((window) => window.evaluate('received')))
  const handedOver = ['openFile', { file: `${program.folder}/Leg 2.vl2` }]
  await expect.poll(async () => (await received()).flat()).toEqual([handedOver])
})

test.describe('after a program that was killed', () => {
  test.use({ start: { profile: { 'autosave-3.json': {}, 'autosave-3.meta.json': {} } } })

  test('the unsaved roadbook waits as a recovery copy', async ({ program }) => {
    expect(readdirSync(program.folder)).toEqual(
      expect.arrayContaining(['recovery-3.json', 'recovery-3.meta.json']),
    )
  })
})
