import type { ProgramStore } from '..'
import { platform } from '@/api/platformAPI'
import { toast } from '@/components/shell/toasts'
import { t } from '@/configs/i18nPage'
import type { ActionTree } from '../store'
import { iconLibrary, reloadIconTabs } from './iconLibrary'
import type { ViewActions } from './types'

const ICON_SET = { name: 'Velmora JSON', extensions: ['json'] }
const signal = () => undefined

export const viewActions: ActionTree<ProgramStore, Omit<ViewActions, 'overlayFile'>> = {
  toggleFullScreenMap({ state: { view } }, showRoadbook) {
    const wasFull = !view.roadbookVisible
    view.roadbookVisible = showRoadbook ?? !view.roadbookVisible
    view.toolsVisible = showRoadbook ?? !view.toolsVisible
    if (view.roadbookVisible) {
      if (wasFull) view.layout = view.toolsPosition === 'down' ? 'laptop' : 'large'
      return
    }
    view.toolsPosition = view.layout === 'laptop' ? 'down' : 'side'
    view.layout = 'large'
  },

  panToRoute: signal,
  northUp: signal,
  resetMap: signal,
  setMapPitch: signal,

  clearOverlay({ state: { view } }) {
    view.overlayMarkers = []
    view.overlayTracks = []
    view.overlayFiles = []
  },

  refreshIconLibrary({ state: { view } }) {
    setTimeout(() => reloadIconTabs(view), 500)
  },
  async addCustomIcon(store, folderId = '__MY_ICONS') {
    const { filepath } = store.state.roadbook
    await platform.window.focus()
    const paths = await platform.dialog.showOpenDialog({
      defaultPath: filepath ? platform.fileSystem.dirname(filepath) : platform.app.getPathSync('home'),
      properties: ['openFile', 'multiSelections'],
      filters: [{ name: t('Supported Icon Formats'), extensions: ['png', 'jpg', 'jpeg', 'gif', 'svg'] }],
    })
    const icons = await iconLibrary().addIconFile(paths ?? [], t, folderId)
    void store.dispatch('refreshIconLibrary')
    return icons
  },
  async importIcons(store) {
    await platform.window.focus()
    const paths = await platform.dialog.showOpenDialog({
      defaultPath: platform.app.getPathSync('downloads'),
      properties: ['openFile'],
      filters: [ICON_SET],
    })
    if (paths?.length !== 1) return
    await iconLibrary().importIconLibrary(paths[0]!, t, store.state.view.folderNames)
    void store.dispatch('refreshIconLibrary')
    toast.success(t('Icon Library Imported Successfully'))
  },
  async exportIcons() {
    await platform.window.focus()
    const path = await platform.dialog.showSaveDialog({
      defaultPath: platform.fileSystem.joinPath(platform.app.getPathSync('downloads'), 'myIcons.json'),
      properties: ['showOverwriteConfirmation'],
      filters: [ICON_SET],
    })
    if (!path) return
    await iconLibrary().exportMyIconTab(path)
    toast.success(t('Icon Library Exported Successfully'))
  },
}
