import { platform } from '@/api/platformAPI'
import { t } from '@/configs/i18nPage'
import type { ProgramStore } from '@/stores'

const CLOSE_WITHOUT_SAVING = 0
const CANCEL = 1
const SAVE = 2

/** Asks what becomes of unsaved changes when their window is about to go. */
export async function askAboutChanges(store: ProgramStore): Promise<'saved' | 'given up' | 'kept'> {
  const { response } = await platform.dialog.showMessageBox({
    type: 'warning',
    message: t('You have unsaved changes'),
    buttons: [t('Close without saving'), t('Cancel'), t('Save')],
    cancelId: CANCEL,
    defaultId: SAVE,
  })
  if (response === CLOSE_WITHOUT_SAVING) return 'given up'
  if (response !== SAVE) return 'kept'
  await store.dispatch(store.state.roadbook.filepath ? 'saveFile' : 'saveFileAs')
  return store.state.roadbook.needsSave ? 'kept' : 'saved'
}
