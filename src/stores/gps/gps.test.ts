/*
 * Runs the GPS module of a real store against a fake core. Its ipc object keeps the listeners by
 * channel, answers a few requests and notes each path it is asked to connect to. `tell` plays a
 * message from the core, and `drive` sends a row of fixes, each followed by the state 'connected'.
 * Fake timers make the pauses before a reconnection pass at once. The variables below are shared
 * by the helpers and set anew before each test.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { CoreMessages } from '@/api/channels'
import { createNoopPlatformAPI } from '@/api/noopPlatform'
import type { PlatformAPI } from '@/api/platformAPI'
import type { ProgramStore } from '@/stores'
import { createProgramStore } from '@/stores/createProgramStore'
import type { GpsFix } from '@/utils/gps/fix'
import { makeRoute } from '../../../test/fixtures/makeRoute'

let store: ProgramStore
/** What the core answers, and what it was asked to connect to. */
let ports: string[]
let connected: string[]
let listeners: Map<string, (...args: never[]) => void>
let lat: number
let driven: GpsFix[]

/**
 * A message on a channel that nobody listens to yet is lost, so a test must first dispatch
 * something that creates the receiver's service.
 */
function tell<K extends keyof CoreMessages>(channel: K, ...args: CoreMessages[K]): void {
  listeners.get(channel)?.(...(args as never[]))
}

function drive(metres: number): void {
  // A degree of latitude is about 111,195 m, so a step of 1e-4 is some 11 m: drive(20) sends two
  // fixes, drive(500) sends 45. `lat` ends on the next place not yet sent, so a further drive goes
  // on without a repeat. The clock stands still meanwhile.
  for (const end = lat + metres / 111_195; lat < end; lat += 1e-4) {
    const speed = { speedKmh: 50, headingDeg: 0 }
    const fix = { lat, lon: 6, valid: true, quality: 1, sats: 8, altM: 9, ...speed, fixEpochMs: null }
    driven.push({ ...fix, receivedAt: Date.now() })
    tell('gps:evt:fix', driven.at(-1)!)
    tell('gps:evt:state', 'connected', 'Fix')
  }
}

beforeEach(() => {
  vi.useFakeTimers()
  lat = 45
  ports = ['/dev/ttyUSB0']
  connected = []
  driven = []
  listeners = new Map()
  const answers: Record<string, (path: string) => unknown> = {
    'gps:listPorts': () => ports.map((path) => ({ path, label: path, transport: 'usb' })),
    'gps:connect': (path) => ({ ok: connected.push(path) > 0 }),
    'gps:drivenSince': () => ({ fixes: driven, goesOn: false }),
  }
  // One listener is kept for each channel: a later store that registers takes the messages over
  // from the earlier one.
  const ipc = {
    on: (channel: string, listener: () => void) => (listeners.set(channel, listener), () => undefined),
    invoke: async (channel: string, path = '') => answers[channel]?.(path),
  }
  globalThis.platformAPI = { ...createNoopPlatformAPI(), ipc: ipc as unknown as PlatformAPI['ipc'] }
  store = createProgramStore()
})
afterEach(() => {
  vi.useRealTimers()
  globalThis.platformAPI = undefined
})

const counts = () => {
  const { waypoints } = store.state.roadbook.roadbook
  return [waypoints.length, waypoints.filter(({ show }) => show).length]
}

it('records each place once, however often a recording is started', async () => {
  await store.dispatch('gpsConnect', '/dev/ttyUSB0')
  await store.dispatch('gpsStartRecording')
  drive(20)
  // The second start has to end the first engine, or two of them would record the next 500 m.
  await store.dispatch('gpsStartRecording')
  drive(500)
  await store.dispatch('gpsStopRecording')
  // Driven after the stop, so it must add no point.
  drive(500)
  const [points, entries] = counts()
  expect([points! - entries!, store.state.gps.recording.status]).toEqual([6, 'stopped'])
})

it('ends with the roadbook that it goes into', async () => {
  await store.dispatch('gpsConnect', '/dev/ttyUSB0')
  await store.dispatch('gpsStartRecording')
  drive(500)
  store.commit('setState', { roadbook: makeRoute({ points: 20, waypoints: 4 }) })
  // Follows the change of roadbook without a pause: none of it may reach the new one, which keeps
  // its 20 points, 4 of them shown.
  drive(500)
  await vi.advanceTimersByTimeAsync(0)
  expect([...counts(), store.state.gps.recording.status]).toEqual([20, 4, 'stopped'])
})

it('has the way to where the car stood when its program was killed', async () => {
  await store.dispatch('gpsStartRecording')
  drive(180)
  const { roadbook, gps } = store.state
  // What a killed program leaves behind: the waypoints in an array of their own, cut loose from
  // the old store.
  const copy = { roadbook: { ...roadbook.roadbook, waypoints: [...roadbook.roadbook.waypoints] } }
  const recording = { ...gps.recording }
  await vi.advanceTimersByTimeAsync(10_000)
  store = createProgramStore()
  store.commit('setState', copy)
  // The core returns the driven fixes with goesOn false. Those behind the last recorded point are
  // added, then the recording ends, so its last point is the last fix.
  await store.dispatch('gpsContinueRecording', { recording, savedAt: Date.now() })
  expect(store.state.gps.recording.status).toBe('stopped')
  expect(store.state.roadbook.roadbook.waypoints.at(-1)!.lat).toBe(driven.at(-1)!.lat)
})

it('looks for a lost receiver while it records, also under another name', async () => {
  await store.dispatch('gpsListPorts')
  await store.dispatch('gpsConnect')
  await store.dispatch('gpsStartRecording')
  drive(50)
  tell('gps:evt:state', 'error', 'Connected to the port, but no GPS data is coming from it.')
  expect(await store.dispatch('gpsMarkWaypoint')).toBe('no-fix')
  ports = ['/dev/ttyUSB1']
  // The pause after an error is 5 seconds; then the ports are listed afresh, which brings up the
  // new name.
  await vi.advanceTimersByTimeAsync(5000)
  expect(connected).toEqual(['/dev/ttyUSB0', '/dev/ttyUSB1'])
  expect(store.state.gps.error).toBe('')

  // With no recording, and the recorder not open, a lost receiver is not looked for, even after a
  // minute.
  await store.dispatch('gpsStopRecording')
  tell('gps:evt:state', 'error', 'gone')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(connected.length).toBe(2)
})

it('looks for a lost receiver while a route is driven with it, until its driver lets go of it', async () => {
  // No recording runs in this test, so the search depends on the view and on the receiver having
  // spoken.
  store.commit('toggleGpsValidator')
  await store.dispatch('gpsListPorts')
  await store.dispatch('gpsConnect')
  // One that has never spoken is the wrong one.
  tell('gps:evt:state', 'error', 'gone')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(connected).toHaveLength(1)

  drive(50)
  // Nothing is driven between the two losses: having spoken once is enough for the receiver to be
  // looked for each time.
  for (const length of [2, 3]) {
    tell('gps:evt:state', 'error', 'gone')
    await vi.advanceTimersByTimeAsync(5000)
    expect(connected).toHaveLength(length)
  }
  await store.dispatch('gpsDisconnect')
  tell('gps:evt:state', 'error', 'gone')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(connected).toHaveLength(3)
})

it('has its receiver back when another window has disconnected it', async () => {
  await store.dispatch('gpsListPorts')
  await store.dispatch('gpsConnect')
  await store.dispatch('gpsStartRecording')
  drive(50)
  tell('gps:evt:state', 'disconnected', 'Disconnected')
  // A receiver that was let go of is taken back after one second, not five, and only while a
  // recording runs.
  await vi.advanceTimersByTimeAsync(1000)
  expect(connected).toHaveLength(2)
  drive(50)
  await store.dispatch('gpsStopRecording')
  tell('gps:evt:state', 'disconnected', 'Disconnected')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(connected).toHaveLength(2)
})

it('connects to the simulator in the place of a receiver that keeps silent', async () => {
  await store.dispatch('gpsListPorts')
  tell('gps:evt:state', 'connecting', 'Looking for GPS data…')
  await store.dispatch('gpsToggleSimulator', true)
  // A late word from the receiver that is no longer chosen: it must not overwrite the simulator's
  // 'idle'.
  tell('gps:evt:state', 'disconnected', 'Disconnected')
  expect(store.state.gps.connectionState).toBe('idle')
  await store.dispatch('gpsConnect', 'simulator')
  expect(store.state.gps.connectionState).toBe('connected')
})
