import { VL_READABLE_VL2_TYPES } from '@/model/fileKinds'
import type { Core } from '../core'
import { createWindow } from './editorWindow'

/** Two clicks on the dock icon within this many milliseconds open a new window. */
const doubleClickDelay = 300

/** macOS: a click on the dock icon brings the program's window back. */
export function registerActivation(core: Core): void {
  const { app, BrowserWindow } = core.runtime
  let lastClickTime = 0
  app.on('activate', () => {
    const now = Date.now()
    const isDoubleClick = now - lastClickTime < doubleClickDelay
    lastClickTime = now
    const [first] = BrowserWindow.getAllWindows()
    first?.show()
    if (!first || isDoubleClick) void createWindow(core)
  })
}

export function buildDockMenu(core: Core): void {
  const { app, Menu } = core.runtime
  const { t } = core.translator
  app.dock?.setMenu(
    Menu.buildFromTemplate([
      {
        label: t('Open VL File In New Window...'),
        click: () => void createWindow(core, ['openFile', { specificType: VL_READABLE_VL2_TYPES }]),
      },
      { label: t('New Cross Country'), click: () => void createWindow(core, ['setStyle', 'cross_country']) },
      { label: t('New Road/Stage Rally'), click: () => void createWindow(core, ['setStyle', 'road_rally']) },
    ]),
  )
}
