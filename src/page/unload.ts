import { platform } from '@/api/platformAPI'
import { t } from '@/configs/i18nPage'
import type { ProgramStore } from '@/stores'
import type { AutoSave } from './autoSave'

const CLOSE_WITHOUT_SAVING = 0
const CANCEL = 1
const SAVE = 2

async function askAboutChanges(store: ProgramStore, autoSave: AutoSave): Promise<void> {
  const { dialog, ipc, window } = platform
  const { response } = await dialog.showMessageBox({
    type: 'warning',
    message: t('You have unsaved changes'),
    buttons: [t('Close without saving'), t('Cancel'), t('Save')],
    cancelId: CANCEL,
    defaultId: SAVE,
  })
  if (response === SAVE) await store.dispatch(store.state.roadbook.filepath ? 'saveFile' : 'saveFileAs')
  const isSaved = response === SAVE && !store.state.roadbook.needsSave
  if (!isSaved && response !== CLOSE_WITHOUT_SAVING) return ipc.send('unload-answered', false)

  ipc.send('unload-answered', true)
  if (isSaved) return window.close()
  // A copy written from now on would come back as a recovered roadbook.
  await autoSave.stop()
  await window.destroy()
}

/** Keeps the preferences and asks about unsaved changes before the page goes. */
export function guardUnload(store: ProgramStore, autoSave: AutoSave): void {
  let asking = false
  window.addEventListener('beforeunload', (event) => {
    store.commit('saveState')
    if (!store.state.roadbook.needsSave) return
    event.preventDefault()
    platform.ipc.send('unload-held')
    if (asking) return
    asking = true
    askAboutChanges(store, autoSave)
      .catch((error: unknown) => {
        console.warn('The window stays open:', error)
        platform.ipc.send('unload-answered', false)
      })
      .finally(() => (asking = false))
  })
}
