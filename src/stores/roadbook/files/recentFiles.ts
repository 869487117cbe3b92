import { platform } from '@/api/platformAPI'
import type { ProgramStore } from '@/stores'

/** Lists a roadbook as the newest one in the menu and in the system's own list. */
export function addRecentFile(store: ProgramStore, path: string): void {
  const { view } = store.state
  if (view.recentFiles.at(-1) !== path) {
    view.recentFiles = [...view.recentFiles, path]
    store.commit('rerenderMenu', view.recentFiles)
  }
  void platform.app.addRecentDocument(path).catch(() => undefined)
}
