import type { ProgramStore } from '../..'
import { platform } from '../../../api/platformAPI'
import { toast } from '../../../components/shell/toasts'
import { t } from '../../../configs/i18nPage'
import { compressBlobImageToBase64 } from '../../../utils/pictures/canvas/scaleImage'

/** Pixels; enough for the printed page at its largest. */
const HEIGHT = 800

/** Lets the user pick the picture at the head of the first page. */
export async function chooseHeaderImage(store: ProgramStore): Promise<void> {
  const { fileSystem } = platform
  const { filepath } = store.state.roadbook
  await platform.window.focus()
  const paths = await fileSystem.showOpenDialog({
    defaultPath: filepath ? fileSystem.dirname(filepath) : store.state.view.lastOpenDir,
    filters: [{ name: 'Images', extensions: ['png', 'jpg', 'jpeg'] }],
    properties: ['openFile'],
  })
  if (paths?.length !== 1) return
  try {
    const bytes = await fileSystem.readFileBuffer(paths[0]!)
    const image = await compressBlobImageToBase64(new Blob([bytes]), { resolution: HEIGHT })
    store.commit('setHeaderImage', image)
  } catch (error) {
    console.error('The header image could not be read', error)
    toast.error(t('The picture could not be read'))
  }
}
