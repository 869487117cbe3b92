import { platform } from '@/api/platformAPI'
import { t } from '@/configs/i18nPage'
import { emitter } from '@/emitter'
import { isNative, isTrack, kindOf } from '@/model/fileKinds'
import type { ProgramStore } from '@/stores'
import { elevateImport } from '@/stores/roadbook/backgroundElevation'
import type { OpenRequest } from '@/stores/roadbook/types'
import { askForPicturesAnew } from '@/stores/webPictures'
import { toast } from '@/toasts'
import {
  importFormatOfPath,
  reportImport,
  reportRoadbookOpened,
  visibleWaypointCount,
} from '@/services/usage/analytics'
import type { ImportPrefs } from '@/types/importPrefs'
import { copyAside, rememberVersion, versionOf } from './fileVersions'
import { chooseRoadbook } from './importFileDialog'
import { offerThinning } from './offerThinning'
import { addOwnIconHeights } from './ownIconHeights'
import { tellPlanRemoval } from './planNotice'
import { tellWhatIsMissing, whileReading } from './reading'
import { addRecentFile } from './recentFiles'
import { readRoadbook, type ReadRoadbook } from './readRoadbook'

const RECOVERY_COPY = /(^|[/\\])recovery-\d+(-\d+)?\.json$/

/** Asks about unsaved changes; false when the open roadbook is to stay. */
async function mayReplace(store: ProgramStore): Promise<boolean> {
  try {
    await store.dispatch('showSaveMessage')
    return true
  } catch (error) {
    console.warn('The open roadbook stays:', error)
    return false
  }
}

/** Opens a file in place of the open roadbook, which stays as it is when the user or the file refuses. */
export async function openFile(store: ProgramStore, request: string | OpenRequest = {}): Promise<void> {
  const { file, prefs, ...choice } = typeof request === 'string' ? { file: request } : request
  if (!(await mayReplace(store))) return
  const answeredFor = store.state.roadbook.revisions.route
  const path = file ?? (await chooseRoadbook(store, choice, 'lastOpenDir'))
  if (!path) return
  const isOpen = await whileReading(store, path, () => open(store, path, answeredFor, prefs))
  if (!isOpen) return
  void store.dispatch('panToRoute')
  void askForPicturesAnew(store.state.roadbook.roadbook.waypoints)
  if (!isNative(path)) return
  tellPlanRemoval(store.state.roadbook.roadbook)
  // The answer may take its time; the roadbook is open all the while.
  void offerThinning(store, path)
}

/** False when the user has gone on with the open roadbook after the revision that he gave up, and keeps it. */
async function open(
  store: ProgramStore,
  path: string,
  answeredFor: number,
  prefs?: ImportPrefs,
): Promise<boolean> {
  const { view } = store.state
  // Before the file is read: a change while it is being read counts as one.
  const version = isNative(path) ? await versionOf(path) : undefined
  const read = await readRoadbook(path, prefs)
  const { route } = read
  // Half a roadbook must not look like a whole one to a script.
  if (read.isCut && platform.app.unattended) throw new Error('The file breaks off before its end.')
  if (isTrack(path)) route.current_style = prefs?.style ?? view.preferredFormat
  if (isNative(path)) await addOwnIconHeights(route)
  if (isNative(path) && view.backupOnOpen) await backUp(path)

  emitter.emit('store-typing')
  if (store.state.roadbook.revisions.route !== answeredFor && !(await mayReplace(store))) return false
  replaceRoadbook(store, read, path, prefs)
  rememberVersion(route, version)
  if (!isTrack(path)) view.preferredFormat = route.current_style
  if (isNative(path)) addRecentFile(store, path)
  store.commit('saveState')
  if (!RECOVERY_COPY.test(path)) report(read, path)
  if (isTrack(path) || kindOf(path) === 'rivernotes') elevateImport(store, route.waypoints)
  toast.success(t('File Opened Successfully'))
  if (read.importWarning) Object.assign(view, { importWarning: read.importWarning, showImportWarning: true })
  tellWhatIsMissing(store, read)
  return true
}

/** Puts the roadbook in place with everything that follows from it, or leaves the one that was there. */
function replaceRoadbook(
  store: ProgramStore,
  { route, isCut }: ReadRoadbook,
  path: string,
  prefs?: ImportPrefs,
): void {
  const before = { ...store.state.roadbook }
  try {
    store.commit('resetRoadbook', store.state.view)
    if (prefs) store.commit('updateImportPrefs', prefs)
    // Neither a track's own file nor one that may still be mended is written over.
    store.commit('setState', { roadbook: route, filepath: isNative(path) && !isCut ? path : '' })
  } catch (error) {
    const { state } = store
    Object.assign(state.roadbook, before)
    // It is worked out already, and nothing must follow the next mutation.
    state.roadbook.revisions.follow(before.roadbook)
    throw error
  }
}

async function backUp(path: string): Promise<void> {
  try {
    await copyAside(path)
  } catch (error) {
    console.warn('No backup of the opened file', error)
    toast.warning(t('The backup copy could not be written.'))
  }
}

function report({ route }: ReadRoadbook, path: string): void {
  const importedFrom = importFormatOfPath(path)
  reportRoadbookOpened({
    format: route.current_style,
    waypointCount: visibleWaypointCount(route),
    importedFrom,
  })
  if (importedFrom !== 'vl2') reportImport(importedFrom)
}
