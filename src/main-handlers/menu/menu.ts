import { statSync } from 'node:fs'
import { join } from 'node:path'
import type { MenuItemState } from '@/api/channels'
import { applicationMenu } from '@/menu'
import { freshEditor } from '@/menu/editor'
import type { Format } from '@/model/types'
import type { BrowserWindow, Menu as BuiltMenu, MenuItemTemplate } from '@/runtime/runtime'
import type { CustomTileLayer } from '@/types/map'
import type { Core } from '../core'
import { getCurrentWindow } from '../windows/currentWindow'
import { onPageMessage } from '../windows/pageMessages'
import { menuClicks } from './menuClicks'
import { applyMenuUpdates, shouldAcceptMenuUpdate } from './menuStates'
import { menuTemplate } from './menuTemplate'

/** The program comes with an empty collection; whoever has the zones puts them in its place. */
function hasZones(resourcesFolder: string): boolean {
  try {
    return statSync(join(resourcesFolder, 'geodata/apps_zones_pt.geojson')).size > 200
  } catch {
    return false
  }
}

/** The one menu of all windows. Its states are those of the window in front, which tells them. */
export function registerMenu(core: Core): void {
  const { app, BrowserWindow: Windows, ipcMain, Menu } = core.runtime
  const { t } = core.translator
  const click = menuClicks(core)
  const hasRestrictedZones = hasZones(app.resourcesPath)
  let cachedRecentFiles: string[] = []
  let cachedCustomTileLayers: CustomTileLayer[] = []
  let mapWaypointLabelDistance = false
  let roadbookFormat: Format = 'cross_country'
  let lastAcceptedMenuUpdates: MenuItemState[] = []
  let lastFocusedWindowId: number | null = null

  function setApplicationMenuPreservingState(menu: BuiltMenu): void {
    applyMenuUpdates(menu, lastAcceptedMenuUpdates)
    // Also for the menu that is shown: macOS does not reliably redraw an item that has changed.
    Menu.setApplicationMenu(menu)
  }

  function initMenuTemplate(): MenuItemTemplate[] {
    const entries = applicationMenu({
      t,
      version: app.getVersion(),
      isMac: process.platform === 'darwin',
      isDevelopment: !app.isPackaged,
      recentFiles: cachedRecentFiles,
      customTileLayers: cachedCustomTileLayers,
      mapWaypointLabelDistance,
      hasRestrictedZones,
    })
    return menuTemplate(entries, freshEditor(roadbookFormat), t, click)
  }

  const setMenu = () => setApplicationMenuPreservingState(Menu.buildFromTemplate(initMenuTemplate()))

  /** From now on the menu is this window's, which is asked for its states. */
  function turnTo(window: BrowserWindow): void {
    lastFocusedWindowId = window.id
    lastAcceptedMenuUpdates = []
    window.webContents.send('update-menu')
    setMenu()
  }

  onPageMessage(ipcMain, 'menu', (page, text) => {
    const isAuthority = shouldAcceptMenuUpdate({
      senderId: Windows.fromWebContents(page)?.id ?? null,
      focusedId: Windows.getFocusedWindow()?.id ?? null,
      lastFocusedId: lastFocusedWindowId,
      windowCount: Windows.getAllWindows().length,
    })
    if (!isAuthority) return
    lastAcceptedMenuUpdates = JSON.parse(text) as MenuItemState[]
    const carried = Object.assign({}, ...lastAcceptedMenuUpdates) as MenuItemState
    const { distanceMode = mapWaypointLabelDistance, format = roadbookFormat } = carried
    if (distanceMode !== mapWaypointLabelDistance || format !== roadbookFormat) {
      mapWaypointLabelDistance = distanceMode
      roadbookFormat = format
      return setMenu()
    }
    const menu = Menu.getApplicationMenu()
    if (menu) setApplicationMenuPreservingState(menu)
  })
  onPageMessage(ipcMain, 'filename-changed', (page, name) => {
    // The review of drafted tulips has no roadbook of its own, and keeps its title.
    if (!page.getURL().includes('#'))
      Windows.fromWebContents(page)?.setTitle(`${name || 'Untitled.vl2'} - Velmora 2`)
  })
  onPageMessage(ipcMain, 'rerender-menu', (_, paths) => {
    cachedRecentFiles = paths
    setMenu()
  })
  onPageMessage(ipcMain, 'rebuild-menu', (_, layers) => {
    if (layers) cachedCustomTileLayers = layers
    setMenu()
  })

  core.events.on('language-changed', setMenu)
  app.on('browser-window-focus', (_, window) => turnTo(window))
  core.events.on('window-closed', () => {
    // What the closed window has told must not stand in the menu of those that are left.
    const next = getCurrentWindow(core.runtime)
    if (next) turnTo(next)
  })
  void core.preferences.then((file) => {
    const stored = file.read()?.preferences
    cachedRecentFiles = stored?.recentFiles ?? []
    cachedCustomTileLayers = stored?.customTileLayers ?? []
    setMenu()
  })
}
