import { platform } from '@/api/platformAPI'
import { phrase } from '@/configs/i18n'
import { GpsIpcProxy } from '@/services/gps/GpsIpcProxy'
import { GPSSimulator } from '@/services/gps/GPSSimulator'
import type { GpsFix } from '@/utils/gps/fix'
import { reasonOf } from '@/utils/data/reasonOf'
import { metresBetween } from '@/utils/gps/geometry'
import { RecordingEngine } from '@/utils/gps/recordingEngine'
import type { GpsService } from '@/utils/gps/service'
import { reportFeature } from '@/services/usage/analytics'
import type { Position } from '@/utils/route/track/greatCircle'
import type { ProgramStore } from '..'
import type { ActionTree, Module } from '../store'
import { gpsMutations } from './mutations'
import { recordingSink } from './recording'
import { gpsConnected, gpsIsRecording, type GpsActions, type GpsModuleState } from './types'

/** Pause before a lost receiver is looked for again, and before a recording takes back the one that another window has let go. */
const SEARCH_AGAIN_MS = 5000
const TAKE_BACK_MS = 1000

/** A straight is recorded at its end: this long after its first point at the latest, unless the car stands. */
const LONGEST_LEG_MS = 120_000

/** Which of the fixes up to this time lies nearest to a point. */
function indexAt(fixes: readonly GpsFix[], point: Position, time: number): number {
  let nearest = -1
  let shortest = Infinity
  fixes.forEach((fix, index) => {
    const distance = metresBetween(fix, point)
    if (fix.receivedAt > time || distance > shortest) return
    nearest = index
    shortest = distance
  })
  return nearest
}

const newState = (): GpsModuleState => ({
  connectionState: 'idle',
  statusDetail: '',
  fix: null,
  lastSentence: '',
  ports: [],
  selectedPath: '',
  error: '',
  useSimulator: false,
  recording: { status: 'idle', elapsedMs: 0, distanceKm: 0, trackPointCount: 0, waypointCount: 0 },
  markSeq: 0,
  recenterSeq: 0,
  addWaypointSeq: 0,
})

/** The page's receiver and its recording. */
export function createGpsModule() {
  /** Both kinds of receiver, once they were chosen. */
  const services = new Map<boolean, GpsService>()
  let engine: RecordingEngine | undefined
  let stopWatching = () => {}

  /** The chosen receiver. What it reports shows in the store while it is the chosen one. */
  function chosenService(store: ProgramStore): GpsService {
    const { gps } = store.state
    const isSimulator = gps.useSimulator
    const known = services.get(isSimulator)
    if (known) return known
    const service = isSimulator ? new GPSSimulator() : new GpsIpcProxy()
    services.set(isSimulator, service)
    const isChosen = () => gps.useSimulator === isSimulator
    service.on('fix', (fix) => isChosen() && store.commit('gpsSetFix', fix))
    service.on('sentence', (line) => isChosen() && store.commit('gpsSetSentence', line))
    service.on('state', (state, detail) => {
      if (!isChosen()) return
      store.commit('gpsSetConnection', { state, detail })
      isWanted ||= gpsConnected(gps)
      searchAgain(store)
    })
    return service
  }

  let search: ReturnType<typeof setTimeout> | undefined
  /** Of the newest attempt to connect: not every receiver stands in the list of ports. */
  let lastPath = ''
  /** The receiver has spoken, and its user has neither let go of it nor chosen another since. */
  let isWanted = false
  /**
   * A cable that has come loose must not end a drive: the receiver is looked for until it is back. Nor must another
   * window that disconnects end a recording.
   */
  function searchAgain(store: ProgramStore): void {
    const { gps, view } = store.state
    const isLost = () =>
      gpsIsRecording(gps)
        ? ['error', 'disconnected'].includes(gps.connectionState)
        : isWanted && view.gpsRecorderOpen && gps.connectionState === 'error'
    clearTimeout(search)
    if (!isLost()) return
    const look = async () => {
      // It may come back under another name.
      await store.dispatch('gpsListPorts')
      const path = gps.selectedPath || lastPath
      if (isLost() && path) await connect(store, path)
      else searchAgain(store)
    }
    search = setTimeout(look, gps.connectionState === 'error' ? SEARCH_AGAIN_MS : TAKE_BACK_MS)
  }

  async function connect(store: ProgramStore, path: string): Promise<void> {
    lastPath = path
    try {
      await chosenService(store).connect(path)
      // A receiver that has come back has nothing to complain of.
      store.commit('gpsSetError', '')
    } catch (error) {
      store.commit('gpsSetError', reasonOf(error))
    }
  }

  /** For a recording into the open roadbook; the one before ends. */
  function newEngine(store: ProgramStore): RecordingEngine {
    engine?.stop()
    engine = new RecordingEngine(
      chosenService(store),
      recordingSink(store),
      (stats) => store.commit('gpsSetRecordingStats', stats),
      { turnAwareSampling: true },
    )
    // What is driven from here on belongs to the roadbook that is gone.
    stopWatching()
    stopWatching = store.watch(
      ({ roadbook }) => roadbook.roadbook,
      () => void store.dispatch('gpsStopRecording'),
    )
    return engine
  }

  const actions: ActionTree<ProgramStore, GpsActions> = {
    async gpsListPorts(store) {
      chosenService(store)
      try {
        store.commit('gpsSetPorts', await platform.ipc.invoke('gps:listPorts'))
      } catch (error) {
        store.commit('gpsSetError', reasonOf(error))
      }
    },
    async gpsDiagnostics(store) {
      if (store.state.gps.useSimulator) return ''
      return platform.ipc
        .invoke('gps:diagnostics')
        .catch((error: unknown) => `diagnostics unavailable: ${reasonOf(error)}`)
    },
    async gpsConnect(store, path = store.state.gps.selectedPath) {
      if (!path) return store.commit('gpsSetError', phrase('No GPS port selected'))
      store.commit('gpsSetError', '')
      isWanted &&= path === lastPath
      await connect(store, path)
    },
    gpsDisconnect(store) {
      isWanted = false
      return chosenService(store).disconnect()
    },
    async gpsToggleSimulator(store, on) {
      const before = chosenService(store)
      isWanted = false
      store.commit('gpsSetSimulator', on)
      if (chosenService(store) !== before) {
        // What the other one was doing says nothing of this one.
        store.commit('gpsSetConnection', { state: 'idle', detail: '' })
        void before.disconnect().catch(() => undefined)
      }
      await store.dispatch('gpsListPorts')
    },
    async gpsStartRecording(store) {
      newEngine(store).start()
      reportFeature('gps_recorder', store.state.roadbook.roadbook.current_style)
    },
    async gpsContinueRecording(store, { recording, savedAt }) {
      const { fixes, goesOn } = await platform.ipc.invoke('gps:drivenSince', savedAt - LONGEST_LEG_MS)
      const last = store.state.roadbook.roadbook.waypoints.at(-1)
      // Also where the car has only stood since the copy: the last metres before that are no point yet.
      if (!last || !fixes.length) return
      const resumed = newEngine(store)
      resumed.continue(recording, last, fixes.slice(indexAt(fixes, last, savedAt) + 1))
      if (!goesOn) resumed.stop()
      else if (!store.state.view.gpsRecorderOpen) store.commit('toggleGpsRecorder')
    },
    gpsPauseRecording: async () => engine?.pause(),
    gpsResumeRecording: async () => engine?.resume(),
    gpsStopRecording: async () => engine?.stop(),
    gpsMarkWaypoint: async () => engine?.mark() ?? 'no-fix',
  }
  return { state: newState(), mutations: gpsMutations, actions } satisfies Module
}
