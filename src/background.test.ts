/*
 * Runs the application core against a fake desktop runtime and a real temporary profile folder,
 * and checks what reaches the disk, the dialogs and the pages. Each test starts the core through
 * start(), then plays the part of the system by emitting app, window or power events, and that of
 * a page through tell(). Effects are read back from the folder's file names, from the messages a
 * page has received and from the boxes of the fake dialog. Many of them come asynchronously, so
 * the tests wait or poll before they look.
 */
import { existsSync, mkdtempSync, readFileSync, readdirSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DIALOG_CHANNELS } from './api/channels'
import { startCore } from './background'
import { beginLaunch } from './main-handlers/launch/beginLaunch'
import { createFakeRuntime, type FakeWindow } from './runtime/fake'

let profile: string
let runtime: ReturnType<typeof createFakeRuntime>

const launch = { preventDefault: () => undefined }
/**
 * The text defaults to the file's own name; tests pass another where they must tell two files
 * apart.
 */
const put = (name: string, text = name) => writeFileSync(join(profile, name), text)
const recoveries = () => readdirSync(profile).filter((name) => name.startsWith('recovery'))

/**
 * Works only where beginLaunch wins the lock, since its result is taken as present. The first
 * window opens some time after startCore has returned, hence the wait.
 */
async function start(): Promise<FakeWindow> {
  startCore(beginLaunch(runtime)!)
  return vi.waitUntil(() => runtime.windows[0])
}

beforeEach(() => {
  // A new folder for each test, because several compare the complete list of recovery files.
  profile = mkdtempSync(join(tmpdir(), 'profile-'))
  runtime = createFakeRuntime(profile)
  for (const method of ['log', 'warn', 'error'] as const)
    vi.spyOn(console, method).mockImplementation(() => {})
})
// Two tests switch to fake timers. Left in force, these would stall later tests that wait on a
// real setTimeout.
afterEach(() => void vi.useRealTimers())

test('a launch that loses the lock ends at once and leaves the auto-saves of the running program', async () => {
  put('autosave-7.json')
  runtime.app.isFirst = false
  // The elements are evaluated from left to right, so ended and the folder are read after the
  // launch has been tried.
  expect([beginLaunch(runtime), runtime.app.ended, recoveries()]).toEqual([undefined, true, []])
})

test('a start turns every leftover auto-save into a recovery copy, beside earlier ones', async () => {
  put('autosave-7.json')
  put('autosave-7.meta.json')
  put('autosave-8.json.tmp')
  put('autosave-9.json', 'newer')
  put('recovery-9.json', 'older')
  await start()
  const names = recoveries()
  expect(names).toEqual(
    expect.arrayContaining([
      'recovery-7.json',
      'recovery-7.meta.json',
      expect.stringMatching(/^recovery-9-\d+\.json$/),
    ]),
  )
  // The four are both files of 7, the older recovery-9.json and the numbered copy of the newer 9.
  // So autosave-8.json.tmp has yielded none.
  expect(names).toHaveLength(4)
  expect(readFileSync(join(profile, 'recovery-9.json'), 'utf8')).toBe('older')
})

test('a logout waits for the copies of the pages, but not for ever', async () => {
  const { webContents: page } = await start()
  page.tell('page-ready')
  const end = vi.fn()
  vi.spyOn(runtime.app, 'exit').mockImplementation(end)
  runtime.powerMonitor.emit('shutdown', launch)
  // A short real wait gives a premature exit the time to show: by then the page has its order, but
  // exit has not been called.
  await new Promise((resolve) => setTimeout(resolve, 20))
  // The inner default lets a missing order fail in the comparison below instead of throwing here.
  const [[id] = []] = page.received('order')
  expect([page.received('order'), end.mock.calls]).toEqual([[[id, 'keep-copy']], []])
  put(`autosave-${page.id}.json`)
  // The answer carries the id of the order, and it is sent after the auto-save is written, so that
  // there is a file to turn into a recovery copy.
  page.tell('order-ended', id!, '')
  await vi.waitFor(() => expect(end).toHaveBeenCalledOnce())
  expect(recoveries()).toEqual([`recovery-${page.id}.json`])

  // A page that hangs.
  vi.useFakeTimers()
  runtime.powerMonitor.emit('shutdown', launch)
  // This time the page does not answer. Ten seconds of fake time must be enough for the exit; the
  // count of 2 includes the first logout.
  await vi.advanceTimersByTimeAsync(10_000)
  expect(end).toHaveBeenCalledTimes(2)
})

test('a crashed page finds its copy staged when it comes back, without a stale sidecar', async () => {
  const { webContents: page } = await start()
  page.tell('page-ready')
  put(`autosave-${page.id}.json`)
  // A sidecar left from another roadbook would describe the wrong file, so staging the new copy
  // has to remove it.
  put(`recovery-${page.id}.meta.json`, 'of another roadbook')
  put('autosave-5.json')
  page.crash('crashed')
  expect(page.reloads).toBe(1)
  expect(recoveries()).toEqual([`recovery-${page.id}.json`])
  // Only the crashed page's own auto-save is staged; that of number 5 may belong to a page still
  // at work.
  expect(existsSync(join(profile, 'autosave-5.json'))).toBe(true)
  expect(runtime.dialog.boxes.map(({ message }) => message)).toEqual([
    'Velmora recovered from an error and reloaded.',
  ])
  expect(readFileSync(join(profile, 'logs', 'crashes.log'), 'utf8')).toMatch(
    /^\S+Z v1\.2\.3 \w+ renderer gone: window=\d+ webContents=\d+ .*reason=crashed/,
  )

  // The new page's question about that copy comes after the notice that announces it.
  void page.port.invoke(DIALOG_CHANNELS.SHOW_MESSAGE_BOX, { message: 'An unsaved roadbook was found.' })
  await new Promise((resolve) => setTimeout(resolve, 20))
  // Still one box: the page's question is held back until the notice has been answered.
  expect(runtime.dialog.boxes).toHaveLength(1)
  runtime.dialog.respond(0)
  await vi.waitFor(() => expect(runtime.dialog.boxes).toHaveLength(2))
})

test('a page that dies at every start is not reloaded for ever', async () => {
  const { webContents: page } = await start()
  page.tell('page-ready')
  // Ten crashes without a pause between them bring three reloads; the other seven bring none.
  for (let i = 0; i < 10; i++) page.crash('crashed')
  expect(page.reloads).toBe(3)
})

test('the hang question goes away when the page answers again; a hung page keeps its auto-save', async () => {
  const window = await start()
  put(`autosave-${window.webContents.id}.json`)
  window.emit('unresponsive')
  // A second event while the question is open must not ask again.
  window.emit('unresponsive')
  expect(runtime.dialog.boxes).toHaveLength(1)
  window.emit('responsive')
  expect(runtime.dialog.boxes[0]?.signal?.aborted).toBe(true)
  // The event is emitted anew on each try, as the withdrawn question may take a moment to settle.
  await vi.waitFor(() => {
    window.emit('unresponsive')
    expect(runtime.dialog.boxes).toHaveLength(2)
  })
  runtime.dialog.respond(1)
  await vi.waitFor(() => expect(window.webContents.reloads).toBe(1))

  // Written again, so that the check below does not depend on what the reload did with the first
  // one. No 'responsive' has come since the last hang, so destroying the window must spare the
  // file.
  put(`autosave-${window.webContents.id}.json`)
  window.destroy()
  expect(existsSync(join(profile, `autosave-${window.webContents.id}.json`))).toBe(true)
})

test('a window that closes as its user wished leaves no auto-save', async () => {
  const window = await start()
  for (const ending of ['json', 'meta.json', 'json.tmp']) put(`autosave-${window.webContents.id}.${ending}`)
  window.destroy()
  expect(readdirSync(profile).filter((name) => name.startsWith('autosave'))).toEqual([])
})

test('a later launch hands over its roadbook, from its own folder, once the page can take it', async () => {
  const { webContents: page } = await start()
  runtime.app.emit('second-instance', launch, ['node', 'velmora', 'Leg 2.VL2'], '/elsewhere')
  // Nothing is sent before page-ready; the file waits and then arrives ahead of the later one.
  expect(page.received('dispatch')).toEqual([])
  page.tell('page-ready')
  runtime.app.emit('second-instance', launch, ['node', '--open=track.gpx'], '/elsewhere')
  expect(page.received('dispatch')).toEqual([
    ['openFile', { file: '/elsewhere/Leg 2.VL2' }],
    ['openFile', { file: '/elsewhere/track.gpx' }],
  ])

  // The same name without --open= leads to a second window.
  runtime.app.emit('second-instance', launch, ['node', 'track.gpx'], '/elsewhere')
  await vi.waitUntil(() => runtime.windows.length === 2)
})

test('bounds are reported once, when the window has come to rest', async () => {
  const window = await start()
  window.webContents.tell('page-ready')
  vi.useFakeTimers()
  window.emit('move')
  vi.advanceTimersByTime(600)
  expect(window.webContents.received('commit')).toEqual([])
  window.maximized = false
  // The resizes come 400 ms apart, so a wait that starts over with each of them does not run out
  // in between. After the last one 400 + 500 = 900 ms pass, and one commit results.
  for (let i = 0; i < 5; i++) {
    window.emit('resize')
    vi.advanceTimersByTime(400)
  }
  vi.advanceTimersByTime(500)
  expect(window.webContents.received('commit')).toEqual([['setWindowBounds', window.bounds]])
})

test('the language chosen in one window reaches every window', async () => {
  const first = await start()
  runtime.app.emit('second-instance', launch, [], '/')
  const second = await vi.waitUntil(() => runtime.windows[1])
  first.webContents.tell('language-loaded', 'fr')
  for (const { webContents } of [first, second])
    expect(webContents.received('language-changed')).toEqual([['fr']])
})

test('the menu shows the state of a window that is left, not of the one that has closed', async () => {
  const { webContents: left } = await start()
  runtime.app.emit('second-instance', launch, [], '/')
  // It closes before its page has loaded.
  while (!runtime.windows[1]) await Promise.resolve()
  // The loop above yields only to microtasks, so the window goes as soon as it is seen, before any
  // page-ready from it.
  runtime.windows[1].destroy()
  expect(left.received('update-menu')).toHaveLength(1)
})
