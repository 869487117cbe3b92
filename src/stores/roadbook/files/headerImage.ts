/*
 * Lets the user choose a picture file, scales it down to base64 text and commits that as the
 * roadbook's header. A cancelled dialog changes nothing.
 */
import { platform } from '@/api/platformAPI'
import { toast } from '@/components/shell/toasts'
import { t } from '@/configs/i18nPage'
import type { ProgramStore } from '@/stores'
import { compressBlobImageToBase64 } from '@/utils/pictures/canvas/scaleImage'
import { askForFile } from './dialogs'

const HEIGHT = 800

/** Gives the roadbook's header a picture of the author's. */
export async function chooseHeaderImage(store: ProgramStore): Promise<void> {
  const path = await askForFile(store, [{ name: t('Images'), extensions: ['png', 'jpg', 'jpeg'] }])
  if (!path) return
  try {
    // Reading and scaling are both awaited inside the `try`, so either failure ends in the notice
    // and the old header stays.
    const picture = new Blob([await platform.fileSystem.readFileBuffer(path)])
    store.commit('setHeaderImage', await compressBlobImageToBase64(picture, { resolution: HEIGHT }))
  } catch (error) {
    console.warn('No header picture', error)
    toast.error(t('The picture could not be read.'))
  }
}
