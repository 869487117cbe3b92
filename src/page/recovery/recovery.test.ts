/*
 * Kills pages at chosen moments over an in-memory disk and checks that auto-save and recovery
 * together lose little and delete nothing unasked. startPage installs a fresh platform API and
 * feeds the store's mutations to an AutoSave; setting alive.now to false kills the page, and
 * stageCopies then turns its autosave files into the recovery files that offerRecoveries finds at
 * the next start. The pages of one test share the disk, the locks and the queue of answers. Except
 * in the last test time is fake, so disk work moves on only when a test advances the timers.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createNoopPlatformAPI } from '@/api/noopPlatform'
import type { PlatformAPI } from '@/api/platformAPI'
import { getEmptyRoute } from '@/model/emptyRoute'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { Route } from '@/model/types'
import { serialize } from '@/serializers/json/serialize'
import { createProgramStore } from '@/stores/createProgramStore'
import { toasts } from '@/toasts'
import { sitDown } from '../../../test/fixtures/disk'
import { makeRoute, randomNumbers } from '../../../test/fixtures/makeRoute'
import { AutoSave } from './autoSave'
import { offerRecoveries } from './recovery'

/** The profile folder: it outlives the pages. Every operation takes a moment, as a real one does. */
let files: Map<string, string>
/**
 * Button indexes, taken from the front. Once the queue is empty the answer is 0, the first button
 * of whichever question is shown.
 */
let answers: (number | 'dismissed')[]
let questions: string[]
/** A dead page's operations no longer reach the disk. */
let alive: { now: boolean }

/** The browser's locks, which a page loses when it dies. */
let locks: Map<string, { now: boolean }>
/**
 * The work of a dead page never settles and so never frees its lock. A lock therefore counts only
 * while the token stored with it says that the page lives.
 */
const isHeld = (name: string) => locks.get(name)?.now === true
const lockManager = {
  query: async () => ({ held: [...locks.keys()].filter(isHeld).map((name) => ({ name })) }),
  async request(name: string, _: LockOptions, work: (lock: unknown) => Promise<unknown>) {
    if (isHeld(name)) return work(null)
    locks.set(name, alive)
    return work({ name }).finally(() => locks.delete(name))
  },
}

function connectPage(): void {
  // Each page keeps its own token, because the global one is replaced when the next page connects.
  // Work whose page has died before its delay is over is neither done nor answered, and the code
  // awaiting it goes no further.
  const own = (alive = { now: true })
  const later = <T>(work: () => T, delay = 40): Promise<T> =>
    new Promise((resolve) =>
      setTimeout(() => {
        if (own.now) resolve(work())
      }, delay),
    )
  const api = createNoopPlatformAPI()
  globalThis.platformAPI = {
    ...api,
    app: { ...api.app, windowId: 3 },
    fileSystem: {
      joinPath: (...parts: string[]) => parts.filter(Boolean).join('/'),
      readDir: () => later(() => [...files.keys()]),
      exists: (path: string) => later(() => files.has(path)),
      readFile: (path: string) => later(() => files.get(path)!),
      // A write shows on the disk only at its end: a page killed after 150 of the 200 ms has
      // written nothing.
      writeFile: (path: string, text: string) => later(() => void files.set(path, text), 200),
      appendFile: (path: string, text: string) => later(() => void files.set(path, files.get(path)! + text)),
      unlink: (path: string) => later(() => void files.delete(path)),
      rename: (from: string, to: string) =>
        later(() => {
          files.set(to, files.get(from)!)
          files.delete(from)
        }),
    } as unknown as PlatformAPI['fileSystem'],
    dialog: {
      ...api.dialog,
      showMessageBox: async ({ title = '', cancelId }) => {
        questions.push(title)
        // The question is about a file that is there.
        expect([...files.keys()].some((name) => /^recovery-[\d-]+\.json$/.test(name))).toBe(true)
        const answer = answers.shift() ?? 0
        // A dismissed question gives cancelId, which recovery.ts sets one past the last button:
        // index 2 of two buttons is no answer.
        return { response: answer === 'dismissed' ? cancelId! : answer, checkboxChecked: false }
      },
    },
  }
}

/** What the core does with the copies of a page that has died. */
function stageCopies(): void {
  for (const ending of ['.json', '.meta.json']) {
    const text = files.get(`autosave-3${ending}`)
    files.delete(`autosave-3${ending}`)
    // A page that died before its first auto-save has nothing to move, and an earlier recovery
    // copy stays as it is.
    if (text !== undefined) files.set(`recovery-3${ending}`, text)
  }
}

function startPage() {
  connectPage()
  const store = createProgramStore()
  store.commit('resetRoadbook', store.state.view)
  const opened: { file: string }[] = []
  // Opening reads the disk without delay. Text that is no JSON rejects the dispatch, which makes
  // openRecovery set the copy aside; a good copy puts a new roadbook object into the state, by
  // which openRecovery sees that it was opened.
  vi.spyOn(store, 'dispatch').mockImplementation((async (type: string, file: string) => {
    expect(type).toBe('openFile')
    opened.push({ file })
    const { route } = JSON.parse(files.get(file)!) as { route: Route }
    store.commit('setState', { roadbook: route, filepath: file, needsSave: false })
  }) as never)
  const autoSave = new AutoSave(store, (route) => [JSON.stringify({ route })])
  store.subscribe(({ type }) => autoSave.scheduleAutoSave(type))
  return { store, autoSave, opened }
}

type Page = ReturnType<typeof startPage>
function edit({ store }: Page, customURL: string): void {
  // A recovered roadbook already has a waypoint, so later edits change that one and newestIn finds
  // the latest in waypoint 0.
  if (store.state.roadbook.roadbook.waypoints.length) store.commit('setCustomURL', { id: 0, customURL })
  else store.commit('insertWaypointsAt', { index: 0, waypoints: [{ ...getEmptyWaypoint(), customURL }] })
}
const newestIn = (text: string | undefined) =>
  text === undefined ? undefined : (JSON.parse(text) as { route: Route }).route.waypoints[0]?.customURL

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.stubGlobal('navigator', { locks: lockManager })
  files = new Map()
  locks = new Map()
  answers = []
  questions = []
  toasts.length = 0
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
  globalThis.platformAPI = undefined
})

test('killed at any moment, a page loses half a minute at the most, and each question has its file', async () => {
  const random = randomNumbers(7)
  for (let run = 0; run < 100; run++) {
    const page = startPage()
    answers = [0]
    void offerRecoveries(page.store, page.autoSave)
    await vi.advanceTimersByTimeAsync(1000)
    const edits: { time: number; name: string }[] = []
    const end = Date.now() + random() * 90_000
    while (Date.now() < end) {
      const name = `${run}-${edits.length}`
      edit(page, name)
      edits.push({ time: Date.now(), name })
      // The last step is cut short to stop exactly at the end, so death can also fall into the
      // middle of a write.
      await vi.advanceTimersByTimeAsync(Math.min(end - Date.now(), 50 + random() * 7000))
    }
    alive.now = false
    await vi.advanceTimersByTimeAsync(100_000)
    stageCopies()
    const kept = newestIn(files.get('recovery-3.json'))
    // Killed at 60 s, a page owes the last edit made before 29 s: one at 28 s must be in the copy,
    // one at 30 s may be missing. No copy, or one from an earlier run, gives index -1 and fails.
    const owed = edits.filter(({ time }) => time < end - 31_000).at(-1)
    if (owed) expect(edits.findIndex(({ name }) => name === kept)).toBeGreaterThanOrEqual(edits.indexOf(owed))
  }
  // Without this the test could pass with nothing ever offered. The first run finds an empty
  // folder and asks nothing.
  expect(questions.length).toBeGreaterThan(80)
})

test('a recovered roadbook that kills the page again is offered again', async () => {
  // The waypoint is needed, since openRecovery sets aside a roadbook that has none.
  const copy = { route: { ...getEmptyRoute(), waypoints: [getEmptyWaypoint()] } }
  files.set('recovery-3.json', JSON.stringify(copy))
  // Dead at another point of the opening each time.
  for (let lived = 0; lived < 600; lived += 20) {
    const page = startPage()
    void offerRecoveries(page.store, page.autoSave)
    await vi.advanceTimersByTimeAsync(lived)
    alive.now = false
    await vi.advanceTimersByTimeAsync(60_000)
    stageCopies()
    // Either the old copy is still there or a finished auto-save has just taken its name:
    // openRecovery deletes the one only after the other is written.
    expect(files.has('recovery-3.json')).toBe(true)
  }
})

test('a window opens one copy, and a further window offers the next', async () => {
  const { store, autoSave } = startPage()
  const copy = { route: { ...getEmptyRoute(), waypoints: [getEmptyWaypoint()] } }
  for (const name of ['recovery-3.json', 'recovery-4.json']) files.set(name, JSON.stringify(copy))
  const send = vi.spyOn(platformAPI!.ipc, 'send')
  void offerRecoveries(store, autoSave)
  await vi.advanceTimersByTimeAsync(3000)
  // The window opens its own recovery-3.json. The other copy is left and unlocked, so a further
  // window is called for instead of a second question.
  expect(questions).toHaveLength(1)
  expect(send).toHaveBeenCalledWith('open-window')
  expect(files.has('recovery-4.json')).toBe(true)
})

test('windows that come back together offer each copy once', async () => {
  const copy = { route: { ...getEmptyRoute(), waypoints: [getEmptyWaypoint()] } }
  for (const name of ['recovery-2.json', 'recovery-3.json']) files.set(name, JSON.stringify(copy))
  // Both pages have window id 3 and reach for recovery-3.json first. The second finds it locked
  // and goes on to recovery-2.json.
  const pages = [startPage(), startPage()]
  const send = vi.spyOn(platformAPI!.ipc, 'send')
  for (const { store, autoSave } of pages) void offerRecoveries(store, autoSave)
  await vi.advanceTimersByTimeAsync(3000)
  expect(pages.flatMap(({ opened }) => opened.map(({ file }) => file))).toEqual([
    'recovery-3.json',
    'recovery-2.json',
  ])
  expect(questions).toHaveLength(2)
  // The first page still has recovery-2.json on its list, but that copy is locked by the second
  // page or already gone.
  expect(send).not.toHaveBeenCalled()
})

test('only "Discard" deletes, and what does not open is kept beside earlier failures', async () => {
  const page = startPage()
  const run = async (...given: typeof answers) => {
    answers = given
    void offerRecoveries(page.store, page.autoSave)
    await vi.advanceTimersByTimeAsync(3000)
  }
  files.set('recovery-3.json', 'broken')
  await run('dismissed')
  await run(1, 'dismissed')
  expect(files.get('recovery-3.json')).toBe('broken')

  files.set('recovery-3.failed.json', 'an earlier one')
  await run(0)
  expect(files.has('recovery-3.json')).toBe(false)
  // Contents are compared because the new name carries a time, recovery-3.failed.json being taken.
  expect([...files.values()].sort()).toEqual(['an earlier one', 'broken'])

  files.set('recovery-12.json', 'unwanted')
  // The confirmation has its buttons the other way round, so 1 and then 0 mean "Discard" both
  // times.
  await run(1, 0)
  expect(files.has('recovery-12.json')).toBe(false)
})

test('the copy follows the roadbook, not the map, and goes when the roadbook is saved', async () => {
  const page = startPage()
  edit(page, 'first')
  await vi.advanceTimersByTimeAsync(4000)
  page.store.commit('updateMapPosition', { lat: 1, lon: 1, zoom: 1, pitch: 0, bearing: 0 })
  await vi.advanceTimersByTimeAsync(1500)
  // The edit is 5.5 seconds old here and the map's move 1.5: the move must not have put the copy
  // off.
  expect(newestIn(files.get('autosave-3.json'))).toBe('first')
  expect(JSON.parse(files.get('autosave-3.meta.json')!)).toMatchObject({ filepath: '' })

  page.store.commit('saveBegan')
  page.store.commit('saveSuccessful')
  await vi.advanceTimersByTimeAsync(1000)
  expect([...files.keys()]).toEqual([])
})

test('a disk that fills up is told of once and left no half copy', async () => {
  const { store } = startPage()
  // With two parts the write goes on to appendFile, which fails when the first part is already on
  // the disk and has to go again.
  const autoSave = new AutoSave(store, () => ['first part', 'second part'])
  store.commit('insertWaypointsAt', { index: 0, waypoints: [getEmptyWaypoint()] })
  platformAPI!.fileSystem.appendFile = () => Promise.reject(new Error('ENOSPC'))
  for (let attempt = 0; attempt < 2; attempt++) {
    void autoSave.write()
    await vi.advanceTimersByTimeAsync(1000)
  }
  expect([...files.keys()]).toEqual([])
  expect(toasts.map(({ text }) => text)).toEqual(['Auto-Save Failed. Please Save Manually.'])
})

test('a recording holds back no copy of what is typed meanwhile', async () => {
  const page = startPage()
  const drive = async (seconds: number) => {
    for (; seconds > 0; seconds--) {
      page.store.commit('appendTrackPoint', { lat: seconds, lon: 0, ele: null })
      await vi.advanceTimersByTimeAsync(1000)
    }
  }
  await drive(3)
  edit(page, 'typed')
  // A point arrives every second after the typing, so a copy that waited for a pause would not
  // come.
  await drive(6)
  expect(newestIn(files.get('autosave-3.json'))).toBe('typed')

  // What is driven after a save needs a copy to go on from.
  page.store.commit('saveBegan')
  page.store.commit('saveSuccessful')
  await drive(2)
  expect(files.has('autosave-3.json')).toBe(true)
})

test('a clock that is set back holds up no copy', async () => {
  const page = startPage()
  edit(page, 'before')
  vi.setSystemTime(Date.now() - 3_600_000)
  // Edits every second leave no pause. A wait reckoned as a difference of clock times would stand
  // at 32 - 3600 = -3568 seconds when the loop ends, and no limit would be reached.
  for (let second = 0; second < 32; second++) {
    edit(page, `after ${second}`)
    await vi.advanceTimersByTimeAsync(1000)
  }
  expect(files.has('autosave-3.json')).toBe(true)
})

test.each([
  { savedAt: '2025-03-04T13:00:00.000Z', keeps: true },
  { savedAt: '2025-03-04T14:00:00.000Z', keeps: false },
])('work of $savedAt never replaces what its file has taken since', async ({ savedAt, keeps }) => {
  vi.useRealTimers()
  const desk = sitDown({
    '/home/leg.vl2': 'saved at 13:30',
    '/profile/recovery-3.json': serialize(makeRoute({ points: 5 })),
    '/profile/recovery-3.meta.json': JSON.stringify({ filepath: '/home/leg.vl2', savedAt }),
  })
  platformAPI!.app.getPathSync = () => '/profile'
  desk.buttons = ['Open']
  const store = createProgramStore()
  await offerRecoveries(store, new AutoSave(store, (route) => [serialize(route)]))
  await store.dispatch('saveFile')
  expect(desk.files.get('/home/leg.vl2')).toContain('"route"')
  // A copy of 13:00 knows nothing of the text saved at 13:30, so that text must survive somewhere
  // on the disk; a copy of 14:00 is later and replaces it.
  expect([...desk.files.values()].includes('saved at 13:30')).toBe(keeps)
})
