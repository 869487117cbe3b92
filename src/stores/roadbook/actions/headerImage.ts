import { platform } from '@/api/platformAPI'
import { t } from '@/configs/i18nPage'
import type { ProgramStore } from '@/stores'
import { askForFile } from '@/stores/roadbook/files/dialogs'
import { toast } from '@/toasts'
import { compressBlobImageToBase64 } from '@/utils/pictures/canvas/scaleImage'

/** Enough for the printed page at its largest. */
const RESOLUTION = 800

/** Lets the user pick the picture at the head of the first page. */
export async function chooseHeaderImage(store: ProgramStore): Promise<void> {
  const path = await askForFile(store, [{ name: t('Images'), extensions: ['png', 'jpg', 'jpeg'] }])
  if (!path) return
  try {
    const bytes = await platform.fileSystem.readFileBuffer(path)
    const image = await compressBlobImageToBase64(new Blob([bytes]), { resolution: RESOLUTION })
    store.commit('setHeaderImage', image)
  } catch (error) {
    console.error('The header image could not be read', error)
    toast.error(t('The picture could not be read'))
  }
}
