import { platform } from '@/api/platformAPI'
import { t } from '@/configs/i18nPage'
import { emitter } from '@/emitter'
import { FILE_KINDS } from '@/model/fileKinds'
import type { Route } from '@/model/types'
import { serialize } from '@/serializers/json/serialize'
import type { ProgramStore } from '@/stores'
import { toast } from '@/toasts'
import { writeFailureText } from '@/utils/files/openFailure'
import { askWhereToWrite } from './dialogs'
import { keepForeignChanges, rememberVersion, writtenVersion } from './fileVersions'
import { addRecentFile } from './recentFiles'
import { writeFilePromise } from './writeFilePromise'

/** Writes a roadbook. What is edited while the file is being written stays unsaved. */
async function write(store: ProgramStore, path: string, route: Route): Promise<void> {
  const { roadbook: state, view } = store.state
  // Another roadbook may have been opened before the user or the disk answers.
  const isOpen = () => state.roadbook === route
  emitter.emit('store-typing')
  if (isOpen()) store.commit('saveBegan')
  try {
    const text = serialize(route)
    if (isOpen() && path === state.filepath) await keepForeignChanges(route, path)
    await writeFilePromise(path, text)
    rememberVersion(route, await writtenVersion(path, text))
  } catch (error) {
    console.error('Error saving file', error)
    if (isOpen()) store.commit('saveFailed')
    const advice = t('Failed to Save File. Please Check Disk Space and Try Again.')
    toast.error(`${advice} (${writeFailureText(error, t)})`)
    throw error
  }
  if (isOpen()) {
    store.commit('setState', { filepath: path })
    store.commit('saveSuccessful')
  }
  view.preferredFormat = route.current_style
  addRecentFile(store, path)
  store.commit('saveState')
  toast.success(t('File Saved Successfully'))
}

/** The save that is being written; an export has none. */
let running: Promise<void> | undefined

function save(store: ProgramStore, path: string, route = store.state.roadbook.roadbook): Promise<void> {
  running = write(store, path, route).finally(() => (running = undefined))
  return running
}

/** Whether something is left to save once a save under way has ended: nobody needs to be asked about what it writes. */
export async function isUnsaved(store: ProgramStore): Promise<boolean> {
  await running?.catch(() => undefined)
  return store.state.roadbook.needsSave
}

export const saveFile = (store: ProgramStore) => saveOrTell(store)

/** `tellMore` speaks of a failure before another place is offered. */
async function saveOrTell(store: ProgramStore, tellMore?: (error: unknown) => Promise<void>): Promise<void> {
  const { saving, filepath } = store.state.roadbook
  // The file that is being named will hold all there is; whoever names none is not asked again.
  if (saving) return isNaming ? undefined : saveWhatIsLeft(store)
  try {
    await (filepath ? save(store, filepath) : saveFileAs(store))
  } catch (error) {
    if (filepath)
      await platform.dialog.showErrorBox(
        t('Error Saving File'),
        `${t('There was an error saving file. Please try again.')} (${writeFailureText(error, t)})`,
      )
    await tellMore?.(error)
    // Another place may take what this one refuses; whoever waits for the save learns of the failure now.
    if (filepath) void saveFileAs(store).catch(() => undefined)
    throw error
  }
}

/** Saving while a save or an export is being written, or closing the window, means also what is not in the file yet. */
async function saveWhatIsLeft(store: ProgramStore): Promise<void> {
  const isWritten = await (running ?? exportEnded(store)).then(
    () => true,
    () => false,
  )
  if (!isWritten) return
  emitter.emit('store-typing')
  if (store.state.roadbook.needsSave) await saveFile(store)
}

const exportEnded = (store: ProgramStore) =>
  new Promise<void>((resolve) => {
    const stop = store.watch(
      ({ roadbook }) => roadbook.saving,
      () => {
        stop()
        resolve()
      },
    )
  })

/** The user is asked where to save. */
let isNaming = false

export async function saveFileAs(store: ProgramStore): Promise<void> {
  const { saving, roadbook: route } = store.state.roadbook
  if (saving) return
  store.commit('saveBegan')
  isNaming = true
  let path: string | undefined
  try {
    path = await askWhereToWrite(store, FILE_KINDS.roadbook)
  } finally {
    isNaming = false
    store.commit('saveEnded')
  }
  if (!path) return
  await save(store, path, route)
  store.state.view.lastOpenDir = platform.fileSystem.dirname(path)
}

const SAVE = 0
const DISCARD = 1

/** Asks about unsaved changes before another roadbook takes their place; rejects when it must not. */
export async function showSaveMessage(store: ProgramStore): Promise<void> {
  emitter.emit('store-typing')
  if (!(await isUnsaved(store))) return
  const { response } = await platform.dialog.showMessageBox({
    type: 'warning',
    title: t('Unsaved Changes'),
    message: t('There are unsaved changes to the current file, save?'),
    buttons: [t('Save'), t('Discard'), t('Cancel')],
    defaultId: SAVE,
    cancelId: 2,
  })
  if (response === DISCARD) return
  if (response !== SAVE) throw new Error('cancelled')
  await saveOrTell(store, (error) =>
    platform.dialog.showErrorBox(t('Error saving file'), writeFailureText(error, t)),
  )
  if (store.state.roadbook.needsSave) throw new Error('cancelled')
}
