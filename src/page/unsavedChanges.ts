import { platform } from '@/api/platformAPI'
import { t } from '@/configs/i18nPage'
import type { ProgramStore } from '@/stores'
import { gpsIsRecording } from '@/stores/gps/types'
import { isUnsaved } from '@/stores/roadbook/files/saving'

const CLOSE_WITHOUT_SAVING = 0
const CANCEL = 1
const SAVE = 2

/** Asks what becomes of unsaved changes when their window is about to go. */
export async function askAboutChanges(store: ProgramStore): Promise<'saved' | 'given up' | 'kept'> {
  if (!(await isUnsaved(store))) return 'saved'
  const { response } = await platform.dialog.showMessageBox({
    type: 'warning',
    message: t('You have unsaved changes'),
    buttons: [t('Close without saving'), t('Cancel'), t('Save')],
    cancelId: CANCEL,
    defaultId: SAVE,
  })
  if (response === CLOSE_WITHOUT_SAVING) return 'given up'
  if (response !== SAVE) return 'kept'
  const { roadbook, gps } = store.state
  await store.dispatch(roadbook.filepath ? 'saveFile' : 'saveFileAs')
  // A recording ends with its window. It has gone on during the save, and its last metres belong to the file too.
  if (roadbook.filepath && gpsIsRecording(gps)) {
    await store.dispatch('gpsStopRecording')
    if (roadbook.needsSave) await store.dispatch('saveFile')
  }
  return roadbook.needsSave ? 'kept' : 'saved'
}
