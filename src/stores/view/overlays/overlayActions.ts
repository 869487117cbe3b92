/*
 * Reads files as overlays for the map and adds them to view.overlayFiles, or empties that list.
 * overlayFile takes one path or asks for several, then passes them one by one to show while the
 * loader is up. The arrays that the map draws are derived from the list, so both actions end with
 * rebuildOverlayArrays.
 */
import { markRaw } from 'vue'
import { platform } from '@/api/platformAPI'
import { t } from '@/configs/i18nPage'
import type { ProgramStore } from '@/stores'
import { askForFiles } from '@/stores/roadbook/files/dialogs'
import type { ActionTree } from '@/stores/store'
import { underLoader } from '@/stores/underLoader'
import { toast } from '@/toasts'
import type { OverlayFile } from '@/types/map'
import { classifyOpenFailure, openFailureText } from '@/utils/files/openFailure'
import { overlaysOf } from '@/utils/map/overlayFile'
import { reportMapLayer } from '@/services/usage/analytics'
import type { ViewActions } from '../types'
import { rebuildOverlayArrays } from './overlayMutations'
import { readOverlay } from './readOverlay'

/** Only what the list of overlays shows is reactive; a file may have a hundred thousand points. */
const withRawPoints = (file: OverlayFile): OverlayFile => ({
  ...file,
  markers: markRaw(file.markers),
  tracks: markRaw(file.tracks),
  originalTracks: markRaw(file.originalTracks),
})

async function show({ state: { view } }: ProgramStore, path: string, name: string): Promise<void> {
  // The file is read before the check for duplicates, because the number of its overlays decides
  // whether the check applies: a single overlay from a listed path is dropped, two or more are
  // added again.
  const added = overlaysOf(path, name, await readOverlay(path))
  // A file with several tracks may come again: some of them may have been removed.
  if (added.length === 1 && view.overlayFiles.some(({ filepath }) => filepath === path)) return
  view.overlayFiles = [...view.overlayFiles, ...added.map(withRawPoints)]
  reportMapLayer('overlay_file', 'on')
}

export const overlayActions: ActionTree<ProgramStore, Pick<ViewActions, 'overlayFile' | 'clearOverlay'>> = {
  async overlayFile(store, file) {
    const filters = [
      { name: t('Overlay Files'), extensions: ['gpx', 'kml', 'kmz'] },
      { name: t('All Files'), extensions: ['*'] },
    ]
    // A string counts as the path; anything else leads to the file dialog.
    const paths = typeof file === 'string' ? [file] : await askForFiles(store, filters)
    // An empty choice ends here, before the loader shows.
    if (!paths.length) return
    await underLoader(store, t('Loading...'), async () => {
      // One file at a time, so that the loader names the file being read and the overlays keep the
      // order of the paths.
      for (const path of paths) {
        const filename = platform.fileSystem.basename(path)
        store.commit('setLoaderText', t('Processing {{filename}}...', { filename }))
        try {
          await show(store, path, filename)
        } catch (error) {
          // The others are still wanted.
          console.error(`Error reading ${path}:`, error)
          toast.error(`${filename}: ${openFailureText(classifyOpenFailure(error, path), t)}`)
        }
      }
      // Once for all files is enough, and it also runs when some have failed, since their errors
      // are caught within the loop.
      rebuildOverlayArrays(store.state.view)
    })
  },

  clearOverlay({ state: { view } }) {
    view.overlayFiles = []
    rebuildOverlayArrays(view)
  },
}
