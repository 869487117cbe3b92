// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { CoreMessages } from '@/api/channels'
import { createNoopPlatformAPI } from '@/api/noopPlatform'
import { emitter } from '@/emitter'
import { applicationMenu } from '@/menu'
import { never, type MenuEntry } from '@/menu/entry'
import type { ProgramStore } from '@/stores'
import { createProgramStore } from '@/stores/createProgramStore'
import { obey } from './coreMessages'
import { followCore } from './messages'

let store: ProgramStore
let sent: unknown[][]
let heard: string[]
/** Which button the user chooses. */
let answer: number

const tell = <K extends keyof CoreMessages>(channel: K, ...args: CoreMessages[K]) => obey(channel, ...args)

// The platform must be in place before the store and followCore are made, as followCore reports to
// it at once. So sent is not empty when a test starts: it holds the first menu report, and tests
// pick out their channel or look at the last message.
beforeEach(() => {
  sent = []
  heard = []
  const api = createNoopPlatformAPI()
  globalThis.platformAPI = {
    ...api,
    ipc: {
      ...api.ipc,
      send: (...message) => void sent.push(message),
      // Handlers are not kept, just the channel's name: tests reach them through tell, and the
      // menu test compares heard with what the items send.
      on(channel) {
        heard.push(channel)
        return () => {}
      },
    },
    dialog: {
      ...api.dialog,
      // Reads answer when the dialog opens, so a test can change it between two messages. In the
      // tests below, 0 gives the changes up, 1 keeps the window and 2 saves.
      showMessageBox: async () => ({ response: answer, checkboxChecked: false }),
    },
  }
  store = createProgramStore()
  store.commit('resetRoadbook', store.state.view)
  store.commit('initCommandHistory', store.state.view)
  followCore(store)
})
afterEach(() => void (globalThis.platformAPI = undefined))

const replies = () => sent.filter(([channel]) => channel === 'confirm-restart-for-update-reply')

test('a window without changes agrees to a restart; one that is to be kept refuses', async () => {
  // Nothing is unsaved yet, so this request is agreed to whatever answer holds; the second one
  // depends on the choice.
  await tell('confirm-restart-for-update', '1-1')
  store.state.roadbook.needsSave = true
  answer = 1
  await tell('confirm-restart-for-update', '1-2')
  expect(replies().map(([, ...reply]) => reply)).toEqual([
    ['1-1', true],
    ['1-2', false],
  ])
})

test('a text that is still being typed counts as a change before the program ends', async () => {
  // Stands in for a field that hands over its text when asked. Were needsSave read before the
  // event, the window would look unchanged and agree.
  const release = emitter.on('store-typing', () => (store.state.roadbook.needsSave = true))
  answer = 1
  await tell('confirm-restart-for-update', '1-1')
  // The emitter is shared by all tests here, so the listener goes before the expectation, which
  // might throw.
  release()
  expect(replies()).toEqual([['confirm-restart-for-update-reply', '1-1', false]])
})

test('changes given up for a restart that does not come are unsaved again', async () => {
  store.state.roadbook.needsSave = true
  answer = 0
  await tell('confirm-restart-for-update', '1-1')
  expect(store.state.roadbook.needsSave).toBe(false)
  await tell('restart-for-update-abandoned')
  expect(store.state.roadbook.needsSave).toBe(true)
})

test.each([
  ['after this one has agreed', false],
  ['while this one still saves', true],
])('a drive that was saved for a restart goes on when another window refuses %s', async (_, isSaving) => {
  const { roadbook, gps } = store.state
  Object.assign(roadbook, { needsSave: true, filepath: '/home/drive.vl2' })
  gps.recording.status = 'recording'
  answer = 2
  // No real action runs. The mock imitates just the effects that the restart relies on: a save
  // clears needsSave, and stopping the recording changes its status.
  const dispatch = vi.spyOn(store, 'dispatch').mockImplementation(async (...[action]: unknown[]) => {
    if (action === 'saveFile') roadbook.needsSave = false
    // Here the refusal arrives inside the save, before the dispatch has ended; in the other case
    // it comes after the whole request has been answered.
    if (action === 'saveFile' && isSaving) await tell('restart-for-update-abandoned')
    if (action === 'gpsStopRecording') gps.recording.status = 'stopped'
  })
  await tell('confirm-restart-for-update', '1-1')
  if (!isSaving) await tell('restart-for-update-abandoned')
  // Looks at the last call, so going on with the recording must come after the save and any stop.
  expect(dispatch.mock.lastCall).toMatchObject(['gpsContinueRecording', { recording: gps.recording }])
})

// The columns are the source, then the expected mapSatellite and mapSatelliteGoogle: the Google
// imagery sets both flags, the Mapbox one just the first. The preferred source is the menuId, not
// the source's name.
test.each([
  ['mapbox-streets', false, false],
  ['mapbox-satellite-roads', true, false],
  ['google-satellite-roads', true, true],
] as const)('the map source %s brings its imagery', async (source, mapSatellite, mapSatelliteGoogle) => {
  await tell('set-map-source', { source, menuId: 'map-src-x' })
  expect(store.state.view).toMatchObject({
    mapSatellite,
    mapSatelliteGoogle,
    preferredMapSource: 'map-src-x',
  })
  expect(sent).toContainEqual(['force-map-style-reload'])
})

test('a map of the user’s own is chosen, and removed for all windows', async () => {
  store.commit('addCustomTileLayer', { name: 'Club', url: 'https://x/{z}/{x}/{y}' })
  const [layer] = store.state.view.customTileLayers
  const { id: menuId, name, url } = layer!
  await tell('set-map-source', { source: 'custom-tile', menuId, name, url, saveAndRebuildMenu: true })
  expect(store.state.view).toMatchObject({ activeCustomTileLayerId: menuId, preferredMapSource: menuId })
  // Choosing a map that is already in the list must not add it a second time.
  expect(store.state.view.customTileLayers).toHaveLength(1)
  await tell('remove-custom-tile-layer', menuId)
  expect(sent.at(-1)).toEqual(['rebuild-menu', []])
})

test('Select All selects nothing in an empty roadbook', async () => {
  await tell('select-all')
  expect(store.state.roadbook).toMatchObject({ selectedWptId: -1, multiSelectEnd: -1 })
})

test('every item of the menu leads somewhere, or is disabled', () => {
  // Gives the names of the items whose message nobody answers. A submenu is judged by its entries;
  // an item without a message, or one disabled by never, passes.
  const leadsNowhere = ({ click, enabled, label, name, submenu = [] }: MenuEntry): string[] => {
    if (submenu.length) return submenu.flatMap(leadsNowhere)
    if (typeof click !== 'object' || enabled === never) return []
    const [channel, operation] = click.message
    // For commit and dispatch it is not enough that the channel is heard: the operation named
    // after it must exist in the store. A false from here stays false, since ?? falls back to
    // heard just for channels that are not in this table.
    const isAnswered = {
      commit: () => store.hasMutation(operation as string),
      dispatch: () => store.hasAction(operation as string),
    }[channel as string]
    return (isAnswered?.() ?? heard.includes(channel)) ? [] : [name ?? label ?? '']
  }
  // Development mode, a recent file and a custom layer are given so that entries depending on them
  // are checked too.
  const menu = applicationMenu({
    t: (text) => text,
    version: '',
    isMac: false,
    isDevelopment: true,
    recentFiles: ['a.vl2'],
    customTileLayers: [{ id: 'custom-tile-1', name: 'Club', url: 'https://x/{z}/{x}/{y}', tms: false }],
    mapWaypointLabelDistance: false,
    hasRestrictedZones: true,
  })
  expect(menu.flatMap(leadsNowhere)).toEqual([])
})
