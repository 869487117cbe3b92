import { platform } from '@/api/platformAPI'
import { t } from '@/configs/i18nPage'
import type { ProgramStore } from '@/stores'
import type { AutoSave } from './autoSave'

const CLOSE_WITHOUT_SAVING = 0
const CANCEL = 1
const SAVE = 2

async function askAboutChanges(store: ProgramStore, autoSave: AutoSave): Promise<void> {
  const { response } = await platform.dialog.showMessageBox({
    type: 'warning',
    message: t('You have unsaved changes'),
    buttons: [t('Close without saving'), t('Cancel'), t('Save')],
    cancelId: CANCEL,
    defaultId: SAVE,
  })
  if (response === CLOSE_WITHOUT_SAVING) {
    // A copy written from now on would come back as a recovered roadbook.
    await autoSave.stop()
    await platform.window.destroy()
  }
  if (response !== SAVE) return
  await store.dispatch(store.state.roadbook.filepath ? 'saveFile' : 'saveFileAs')
  if (!store.state.roadbook.needsSave) await platform.window.close()
}

/** Keeps the preferences and asks about unsaved changes before the page goes. */
export function guardUnload(store: ProgramStore, autoSave: AutoSave): void {
  let asking = false
  window.addEventListener('beforeunload', (event) => {
    store.commit('saveState')
    if (!store.state.roadbook.needsSave) return
    event.preventDefault()
    if (asking) return
    asking = true
    askAboutChanges(store, autoSave)
      .catch((error: unknown) => console.warn('The window stays open:', error))
      .finally(() => (asking = false))
  })
}
