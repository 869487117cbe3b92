/*
 * Runs the page's API against a fake runtime, with each test opening a page of its own so that no
 * listeners or handlers carry over. Calls go in through the API and are observed on the runtime's
 * side, or messages are sent from the page object and counted at the listeners.
 */
import { tmpdir } from 'node:os'
import { expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { createFakeRuntime } from '@/runtime/fake'
import { createBridgeAPI } from './bridge'
import { THEME_BROADCASTS } from './channels'

function openPage() {
  const runtime = createFakeRuntime(tmpdir())
  const page = new runtime.BrowserWindow({}).webContents
  return { runtime, page, api: createBridgeAPI(page.port) }
}

test('a page whose core does not answer at start has empty facts', () => {
  const { api } = openPage()
  expect([api.app.windowId, api.app.version, api.app.getPathSync('home')]).toEqual([0, '', ''])
})

test('reactive values leave the page as plain records, byte views as exactly their bytes', async () => {
  const { runtime, api } = openPage()
  const received = vi.fn()
  runtime.ipcMain.handle('platform:zip:createKmz', (_, entries) => received(entries))
  // The view covers only the middle two of these four bytes, so a received buffer of length 2
  // shows that the outer nines stayed behind.
  const pool = new Uint8Array([9, 1, 2, 9])
  await api.zip.createKmz(reactive([{ name: 'a', data: pool.subarray(1, 3), click() {} }]))
  const [[entry]] = received.mock.calls[0] as [[{ data: Uint8Array }]]
  expect(entry).toStrictEqual({ name: 'a', data: new Uint8Array([1, 2]) })
  expect(entry.data.buffer.byteLength).toBe(2)
})

test('theme listeners share one subscription, and one that fails stops nobody', () => {
  const { page, api } = openPage()
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  const [bad, good] = [
    vi.fn(() => {
      throw new Error('no')
    }),
    vi.fn(),
  ]
  api.theme.onThemeChanged(bad)
  const remove = api.theme.onThemeChanged(good)
  // Adding the same function again changes nothing: the listeners are a set, so `good` still
  // counts one call.
  api.theme.onThemeChanged(good)
  page.send(THEME_BROADCASTS.CHANGED_EVENT, {})
  expect([bad, good].map((listener) => listener.mock.calls.length)).toEqual([1, 1])

  remove()
  api.theme.removeThemeListener(bad)
  page.send(THEME_BROADCASTS.CHANGED_EVENT, {})
  // With both listeners gone the second message reached nobody; this one must subscribe anew,
  // which brings `good` to two calls.
  api.theme.onThemeChanged(good)
  page.send(THEME_BROADCASTS.CHANGED_EVENT, {})
  expect(good).toHaveBeenCalledTimes(2)
})

test('message listeners come and go one by one', () => {
  const { page, api } = openPage()
  const [always, once] = [vi.fn(), vi.fn()]
  const remove = api.ipc.on('pdf-complete', always)
  api.ipc.once('pdf-complete', once)
  // Has no effect on a `once` listener, which therefore still receives '/a'.
  api.ipc.removeListener('pdf-complete', once)
  page.send('pdf-complete', '/a')
  page.send('pdf-complete', '/b')
  remove()
  page.send('pdf-complete', '/c')
  expect(always.mock.calls).toEqual([['/a'], ['/b']])
  expect(once.mock.calls).toEqual([['/a']])
})
