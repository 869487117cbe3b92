/*
 * Drives the whole core on a fake runtime through a start, a stalled download and the vote on a
 * restart. The tests play the updater by emitting its events and the pages by sending their
 * messages, then look at the boxes and messages that come out. The setup leaves each test with one
 * loaded window and the check at the start already made.
 */
import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { startCore } from '@/background'
import { settings } from '@/configs/settings'
import { beginLaunch } from '@/main-handlers/launch/beginLaunch'
import { createFakeRuntime, type FakeWindow } from '@/runtime/fake'

let runtime: ReturnType<typeof createFakeRuntime>
let updater: ReturnType<typeof createFakeRuntime>['autoUpdater']
let window: FakeWindow

const boxes = () => runtime.dialog.boxes.map(({ message, detail }) => [message, detail])
/**
 * Keeps just the mutation's name, the first argument of each `commit`.
 */
const committed = (page = window.webContents) => page.received('commit').map(([mutation]) => mutation)

beforeEach(async () => {
  for (const method of ['log', 'warn', 'error'] as const)
    vi.spyOn(console, method).mockImplementation(() => {})
  const folder = mkdtempSync(join(tmpdir(), 'updates-'))
  // Without a feed in the settings no update handlers would be registered, and the setup would
  // wait in vain for the check.
  writeFileSync(
    join(folder, 'settings.json'),
    JSON.stringify({ VL_UPDATE_FEED: 'http://127.0.0.1/feed', VL_WEB_SITE: 'velmora.example' }),
  )
  runtime = createFakeRuntime(folder)
  updater = runtime.autoUpdater
  // The spies must be in place before the core starts, since the first check follows from the
  // window's loading.
  vi.spyOn(updater, 'checkForUpdates')
  vi.spyOn(updater, 'downloadUpdate')
  vi.spyOn(updater, 'quitAndInstall')
  startCore(beginLaunch(runtime)!)
  window = await vi.waitUntil(() => runtime.windows[0])
  window.webContents.tell('page-ready')
  await vi.waitUntil(() => vi.mocked(updater.checkForUpdates).mock.calls.length)
})
afterEach(() => {
  vi.useRealTimers()
  // The settings are one object shared by the module, so values read from the folder would leak
  // into later tests.
  Object.assign(settings, { VL_UPDATE_FEED: '', VL_WEB_SITE: '' })
})

/** The user agrees to the restart that a finished download offers. */
async function restart() {
  updater.emit('update-downloaded')
  // The box opens in answer to the event; there is nothing to respond to until it is listed.
  await vi.waitUntil(() => boxes().length)
  runtime.dialog.respond(0)
}

/**
 * Waits until the page is asked, confirms receipt and returns the question's id, which the reply
 * must carry.
 */
async function question(page = window.webContents) {
  const [id] = await vi.waitUntil(() => page.received('confirm-restart-for-update')[0])
  page.tell('confirm-restart-for-update-ack', id)
  return id
}

test('a start without network is silent; a found update shows its notes', () => {
  // Nobody has asked for a check here, so neither the error nor the lack of an update opens a box.
  updater.emit('error', new Error('offline'))
  updater.emit('update-not-available', undefined)
  expect(boxes()).toEqual([])
  updater.emit('update-available', { version: '2.0.0', releaseNotes: '' })
  expect(committed()).toEqual(['updateReleaseNotes'])
})

test('a download that stalls is told to the window that asked for it, and can be tried again', () => {
  // Faked only now, after the setup has finished its waiting with real timers.
  vi.useFakeTimers()
  const second = new runtime.BrowserWindow({})
  second.webContents.tell('page-ready')
  second.webContents.tell('download-and-install')
  vi.advanceTimersByTime(299_000)
  // One second before the limit of 300: the deadline moves from second 300 to 599. At 598 there is
  // still no box, and the next second brings it, with the detail for a stall instead of the one
  // for a time-out.
  updater.emit('download-progress', { percent: 41.7 })
  expect(second.webContents.received('commit').at(-1)).toEqual(['setLoaderText', 'Downloading... 42%'])
  vi.advanceTimersByTime(299_000)
  expect(boxes()).toEqual([])
  vi.advanceTimersByTime(1000)
  expect(boxes()).toEqual([
    ['Update download failed. Please try again or download from velmora.example.', 'Download stalled'],
  ])
  expect(committed(second.webContents).at(-1)).toBe('hideLoader')
  // The first window asked for nothing and hears nothing of the download.
  expect(committed()).toEqual([])
})

test('the program restarts when every window agrees, and then installs', async () => {
  await restart()
  window.webContents.tell('confirm-restart-for-update-reply', await question(), true)
  await vi.waitUntil(() => runtime.app.ended)
  const event = { preventDefault: vi.fn() }
  // The test emits this itself; the handler holds the quit back once and hands over to the
  // installer.
  runtime.app.emit('will-quit', event)
  expect(
    [event.preventDefault, updater.quitAndInstall].map((call) => vi.mocked(call).mock.calls.length),
  ).toEqual([1, 1])
})

test('one window that refuses keeps all of them; nobody answers for another', async () => {
  const others = [new runtime.BrowserWindow({}), new runtime.BrowserWindow({})].map(
    (other) => other.webContents,
  )
  const [second, third] = others as [FakeWindow['webContents'], FakeWindow['webContents']]
  for (const page of others) page.tell('page-ready')
  await restart()
  window.webContents.tell('confirm-restart-for-update-reply', await question(), true)
  const id = await question(second)
  // An agreement sent by the wrong page under the second window's id. Were it counted, the refusal
  // that follows would come too late.
  third.tell('confirm-restart-for-update-reply', id, true)
  second.tell('confirm-restart-for-update-reply', id, false)
  await vi.waitUntil(() => third.received('restart-for-update-abandoned').length)
  // The window that had already agreed is told as well, so that it can go on working.
  expect(window.webContents.received('restart-for-update-abandoned')).toHaveLength(1)
  // Windows are asked one after another, and the refusal ends the round before the third one's
  // turn.
  expect(third.received('confirm-restart-for-update')).toEqual([])
  expect(runtime.app.ended).toBe(false)
})
