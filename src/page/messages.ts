/*
 * Connects messages from the core to the store, the emitter and the document of an editor page.
 * followCore registers one handler for each channel, hands some groups of messages to helpers of
 * their own, and sends the first menu report at the end. Handlers that could overtake text still
 * being typed ask for it to be stored before they act. Some answer the core with a message of
 * their own, after the store has changed.
 */
import { platform } from '@/api/platformAPI'
import { emitter } from '@/emitter'
import type { ProgramStore } from '@/stores'
import { deleteSelection, selectWholeRoute } from '@/stores/roadbook/selectedRange'
import { loadIconTabs } from '@/stores/view/icons/iconTabs'
import { showMapSource } from '@/stores/view/mapSource'
import { track } from '@/services/usage/telemetry'
import { toast, type ToastKind } from '@/toasts'
import { reportMapLayer, reportMapSource } from '@/services/usage/analytics'
import { focusedField, storeDrawnText } from '@/typing/textField'
import { onCoreMessage } from './coreMessages'
import { countSwitches } from './countSwitches'
import { MenuReport } from './menuState'
import { followOrders } from './orders'
import { followTimingCommands } from './timingReport'
import { followTsdSheet } from './tsdSheet'
import { undoOrRedo } from './undo'
import { followUpdateRestart } from './updateRestart'

/**
 * Typed as unknown so that includes accepts whatever kind the core sends; one that is not listed
 * is shown as a success.
 */
const TOAST_KINDS: readonly unknown[] = ['success', 'error', 'warning', 'info'] satisfies ToastKind[]

const MAP_KEYS = { n: 'northUp', r: 'resetMap', z: 'panToRoute', m: 'toggleFullScreenMap' } as const

/** Carries out what menu and core ask of an editor page, and keeps the menu's states up to date. */
export function followCore(store: ProgramStore): void {
  const { view, roadbook } = store.state
  const menu = new MenuReport(store)

  // The names come from outside; the store reports those that it does not know.
  const commit = store.commit.bind(store) as (mutation: string, payload?: unknown) => void
  const dispatch = store.dispatch.bind(store) as (action: string, payload?: unknown) => Promise<unknown>

  onCoreMessage('commit', (mutation, ...args) => {
    storeDrawnText()
    // A mutation takes a single payload, so several arguments travel as one array: 'x', 1, 2
    // commits x with [1, 2], while 'x', 1 commits it with 1. The commit runs inside countSwitches.
    countSwitches(store, () => commit(mutation, ...(args.length > 1 ? [args] : args)))
  })
  onCoreMessage('dispatch', (action, payload) => {
    // It is meant as it stood before the command: a speed in the unit that was shown beside it.
    emitter.emit('store-typing')
    // The promise is returned for those who wait for the end, as followOrders does through obey.
    return dispatch(action, payload)
  })
  onCoreMessage('telemetry-track', track)
  onCoreMessage('icons-changed', () => loadIconTabs(view))
  onCoreMessage('update-menu', () => menu.updateMenu())
  onCoreMessage('show-toast', ({ type, message }) => {
    if (message) toast[TOAST_KINDS.includes(type) ? type : 'success'](message)
  })

  onCoreMessage('undo', () => undoOrRedo(store, 'undo'))
  onCoreMessage('redo', () => undoOrRedo(store, 'redo'))
  onCoreMessage('toggle-bbox-mode', () => emitter.emit('toggle-bbox-mode'))
  onCoreMessage('select-all', () => {
    // With a field in focus the command means its text, not the route.
    const field = focusedField()
    if (field) field.select()
    else selectWholeRoute(store)
  })
  onCoreMessage('delete-selection', () => {
    emitter.emit('store-typing')
    return deleteSelection(store)
  })
  onCoreMessage('show-property-pane', () => {
    // '-1' stands for no selection. The event's name carries the id, so it reaches just the
    // listeners of that waypoint.
    if (roadbook.selectedWptUuid !== '-1')
      document.dispatchEvent(new Event(`show-property-pane-${roadbook.selectedWptUuid}`))
  })

  onCoreMessage('key', (letter) => store.dispatch(MAP_KEYS[letter]))
  onCoreMessage('set-map-source', (request) => {
    const { menuId, source, url, tms } = request
    // A custom-tile request with the menuId 'custom-tile-1', or with none, is the user's own map;
    // one with 'map-src-x' is reported by its menu id.
    const isOwnMap = source === 'custom-tile' && !menuId?.startsWith('map-src-')
    reportMapSource(isOwnMap ? { customUrl: url, tms } : { menuId: menuId ?? source })
    showMapSource(store, request)
  })
  onCoreMessage('remove-custom-tile-layer', (id) => {
    store.commit('removeCustomTileLayer', id)
    // Sent after the removal, so the list no longer has the layer.
    platform.ipc.send('rebuild-menu', [...view.customTileLayers])
  })
  onCoreMessage('toggle-digital-roads-fullzoom', () => {
    store.commit('toggleViewProp', 'showDigitalRoadsOnFullZoom')
    reportMapLayer('digital_roads_full_zoom', view.showDigitalRoadsOnFullZoom ? 'on' : 'off')
    // The flag already has its new value here. Switching it on brings the roads themselves along
    // if they are hidden; switching it off leaves them as they are.
    if (view.showDigitalRoadsOnFullZoom && !view.showDigitalRoads)
      store.commit('toggleViewProp', 'showDigitalRoads')
    platform.ipc.send('force-map-style-reload')
  })
  onCoreMessage('force-map-style-reload', () =>
    document.getElementById('roadbook-map')?.dispatchEvent(new Event('reload-map-style')),
  )

  onCoreMessage('language-changed', (locale) => store.commit('setLanguage', locale))
  onCoreMessage('pdf-preview', (pageSize) => {
    // Without a size the preview keeps the one set before.
    if (pageSize) view.pdfPageSize = pageSize
    store.commit('showPdfPreview')
  })
  // An empty path just closes the preview. It is closed after a failed export too, and the error
  // still goes on to the caller.
  onCoreMessage('pdf-complete', async (path) => {
    try {
      if (path) await store.dispatch('exportPdfAs', { filePath: path })
    } finally {
      store.commit('hidePdfPreview')
    }
  })
  followTsdSheet(store)
  followTimingCommands(store)
  followUpdateRestart(store)
  followOrders()
  // Without this the core would hear nothing of the menu until the first mutation or input.
  menu.updateMenu()
}
