/*
 * Tests the review window in a fake runtime, where the script that reads the editor is replaced by
 * a fixed result. Events on the core ask for the window, and the fake page tells what it received.
 */
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, it, vi } from 'vitest'
import { createFakeRuntime } from '@/runtime/fake'
import { createCore } from '../core'
import { registerPreferences } from '../preferences/preferences'
import { registerReviewWindow } from './reviewWindow'

it('opens one window, and shows there the roadbook of the editor each time it is asked for', async () => {
  const runtime = createFakeRuntime(mkdtempSync(join(tmpdir(), 'velmora-review-')))
  const core = createCore(runtime, registerPreferences(runtime), false)
  registerReviewWindow(core)
  const editor = new runtime.BrowserWindow({})
  const waypoints = [{ t_uuid: 'a' }]
  editor.webContents.executeJavaScript = async () => waypoints as never

  core.events.emit('review-tulips')
  core.events.emit('review-tulips')
  // The empty title is the editor's; the second event added no window.
  expect(runtime.windows.map(({ title }) => title)).toEqual(['', 'Tulipwise Review (Dev)'])
  const review = runtime.windows[1]!.webContents
  review.tell('page-ready')
  await expect.poll(() => review.received('auto-tulip-review:context')).toEqual([[{ waypoints }]])

  // The warning about the failed reading is expected, so it is kept out of the test's output.
  vi.spyOn(console, 'warn').mockReturnValue()
  editor.webContents.executeJavaScript = async () => Promise.reject(new Error('gone'))
  core.events.emit('review-tulips')
  // An editor that cannot be read gives an empty list, which replaces the roadbook shown before.
  await expect.poll(() => review.received('auto-tulip-review:context').at(-1)).toEqual([{ waypoints: [] }])
})
