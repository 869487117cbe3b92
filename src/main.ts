/*
 * Starts a page of the program: it builds the store, loads the state, mounts one of two views and
 * reports to the core. The hash of the address chooses between the tulip review and the editor,
 * and only the editor gets the menu and the typing and clipboard handlers. State is loaded before
 * the view is mounted, and the core is followed before the page reports itself ready. In an
 * attended editor each store mutation then reaches the auto-save, which a lost focus or an order
 * from the core can hurry.
 */
import './styles/index.css'
import { createApp } from 'vue'
import { track } from '@/services/usage/telemetry'
import { platform } from './api/platformAPI'
import AutoTulipReview from './components/autoTulip/AutoTulipReview.vue'
import App from './components/shell/App.vue'
import { initMenu } from './components/shell/HTMLMenu'
import { emitter } from './emitter'
import { debugCurrentFormat, setCurrentFormat, setTulipLoweredLayout, testTulipWidth } from './formatGeometry'
import { AutoSave } from './page/recovery/autoSave'
import { followDrafting } from './page/autoTulip'
import { onCoreMessage } from './page/coreMessages'
import { answerElevationRequests } from './page/elevationRequests'
import { checkFirstInstalled } from './page/firstInstall'
import { gently } from './page/recovery/gentleWriter'
import { keepCodes } from './page/keepCodes'
import { followLanguage } from './page/language'
import { followCore } from './page/messages'
import { offerRecoveries } from './page/recovery/recovery'
import { checkSignIn } from './page/signInCheck'
import { followTheme } from './page/theme'
import { followTulipReview } from './page/tulipReview'
import { guardUnload } from './page/unload'
import { pasteLettersIntoFields, storeTypedFields } from './typing/textField'
import { keepTypedWords } from './typing/typedWords'
import { answerWarningRequests } from './page/warningRequests'
import { handleSelectionKeys, handleWaypointClipboard } from './page/waypointClipboard'
import { textParts } from './serializers/json/serialize'
import { createProgramStore } from './stores/createProgramStore'
import { storeKey } from './stores/useStore'

/** The review of drafted tulips has a window of its own, without a roadbook to keep. */
const IS_AUTO_TULIP_REVIEW_WINDOW = location.hash.includes('#auto-tulip-review')

const store = createProgramStore()
const { view, roadbook } = store.state

// Every cell is drawn at the widths of the open roadbook's format.
const openRoute = () => {
  // Reading the counter makes both watchers below depend on it: when it changes they read their
  // setting again, and their callbacks run only if that value differs.
  void roadbook.revisions.route
  return roadbook.roadbook
}
// With `sync` the widths change within the mutation itself, before anything is drawn again.
store.watch(() => openRoute().current_style, setCurrentFormat, { immediate: true, flush: 'sync' })
store.watch(
  () => openRoute().settings.tulipLoweredLayout,
  (lowered) => setTulipLoweredLayout(lowered === true),
  { immediate: true, flush: 'sync' },
)

if (platform.app.unattended) store.commit('disableStatePersistence')
store.commit('loadState')
store.commit('resetRoadbook', view)
store.commit('initCommandHistory', view)
followTheme(store)
followLanguage()

if (!IS_AUTO_TULIP_REVIEW_WINDOW) {
  if (!platform.app.unattended) checkFirstInstalled(store)
  handleWaypointClipboard(store)
  handleSelectionKeys(store)
  pasteLettersIntoFields()
  storeTypedFields()
  keepTypedWords(store)
  answerElevationRequests(store)
  answerWarningRequests()
  keepCodes(store)
  initMenu(store.state)
}
createApp(IS_AUTO_TULIP_REVIEW_WINDOW ? AutoTulipReview : App)
  .provide(storeKey, store)
  .mount('#app')
Object.assign(globalThis, { store, debugCurrentFormat, testTulipWidth })

followCore(store)
// The core's `PageInbox` sends all waiting messages when this arrives. The handlers further down
// are still in time, because this module runs to its end before a message can come in.
platform.ipc.send('page-ready')
track('main_window_open')

if (!IS_AUTO_TULIP_REVIEW_WINDOW && !platform.app.unattended) {
  checkSignIn(store)
  const autoSave = new AutoSave(store, (route) => gently(textParts(route)))
  store.subscribe(({ type }) => autoSave.scheduleAutoSave(type))
  // A place that the driver has marked cannot be found again.
  store.watch(
    ({ gps }) => gps.markSeq,
    () => void autoSave.hurry(),
  )
  const keepCopy = (isWindowLeft = false) => {
    emitter.emit('store-typing', isWindowLeft)
    return autoSave.hurry()
  }
  // Whoever leaves the window may be about to log out, or to end the program from its terminal.
  addEventListener('blur', () => void keepCopy(true))
  // At a shutdown the core gives this order to every ready window and waits at most 5000 ms, so
  // the promise of the copy is handed back.
  onCoreMessage('keep-copy', () => {
    store.commit('saveState')
    return keepCopy()
  })
  guardUnload(store, autoSave)
  followDrafting(store)
  followTulipReview(store)
  void offerRecoveries(store, autoSave)
}
