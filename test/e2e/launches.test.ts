/*
 * Starts the program on a profile folder that is in use, was left by a killed run or has served
 * before, and checks what carries over: windows, a roadbook to open, unsaved copies and the
 * browser's cache.
 */
import { mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { startProgram } from '../../scripts/program.js'
import { expect, run, test } from './program'

test('a second launch opens a second window, or hands over its roadbook', async ({ program, page }) => {
  const second = await program.openWindow(async () =>
    expect(await run(program.folder)).toMatchObject({ code: 0 }),
  )
  expect(await second.evaluate('platformAPI.app.windowId')).not.toBe(
    await page.evaluate('platformAPI.app.windowId'),
  )

  for (const window of [page, second])
    await window.evaluate(() => {
      // Kept on the page's global object, as a local would be out of reach for the later evaluate.
      // The listeners must stand before the launch that sends the message.
      const received: unknown[] = []
      Object.assign(self, { received })
      platformAPI!.ipc.on('dispatch', (...message) => received.push(message))
    })
  expect(await run(program.folder, 'Leg 2.vl2')).toMatchObject({ code: 0 })
  const received = () => Promise.all([page, second].map((window) => window.evaluate('received')))
  const handedOver = ['openFile', { file: `${program.folder}/Leg 2.vl2` }]
  await expect.poll(async () => (await received()).flat()).toEqual([handedOver])
})

test.describe('after a program that was killed', () => {
  // Copy 4 has its description and a cut-off temporary file, but no finished autosave-4.json, so
  // nothing of it may be recovered.
  const begun = { 'autosave-4.meta.json': {}, 'autosave-4.json.tmp': '{"route"' }
  test.use({ start: { profile: { 'autosave-3.json': {}, 'autosave-3.meta.json': {}, ...begun } } })

  test('the unsaved roadbook waits as a recovery copy, and half a copy is gone', async ({ program }) => {
    const copies = readdirSync(program.folder).filter((name) => /^(autosave|recovery)/.test(name))
    expect(copies.sort()).toEqual(['recovery-3.json', 'recovery-3.meta.json'])
  })
})

test('a later start finds the page in the cache, but no pictures: an update may have changed them', async () => {
  const profileFolder = mkdtempSync(join(tmpdir(), 'velmora-cache-'))
  const start = async () => {
    const { page, stop } = await startProgram({ profileFolder })
    const fetched = await page.evaluate(async () => {
      await (await fetch('/icons/00f9eee1-3be7-4bee-b16f-ba117c27b3d0.svg')).text()
      const files = performance.getEntriesByType('resource') as PerformanceResourceTiming[]
      // A transferSize of 0 means that the file came from the cache without a request. The picture
      // is fetched by hand above so that it has an entry to look up.
      const sizeOf = (name: RegExp) => files.find((file) => name.test(file.name))!.transferSize
      return { page: sizeOf(/assets.index-.*js$/) > 0, picture: sizeOf(/icons/) > 0 }
    })
    await stop()
    return fetched
  }
  expect(await start()).toEqual({ page: true, picture: true })
  expect(await start()).toEqual({ page: false, picture: true })
  rmSync(profileFolder, { recursive: true, maxRetries: 10 })
})
