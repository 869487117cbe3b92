/*
 * Answers what pages ask about the program itself: version, folders, language, bundled resources,
 * quitting and restarting. Two blocking channels answer through event.returnValue, one with the
 * snapshot that syncAppInfo gathers, the other with a resource's text. All other requests go
 * through handleRequests. Resource paths are resolved by resolveResource against the program's
 * resources folder in both ways of asking.
 */
import { readFileSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { APP_CHANNELS, APP_SYNC_CHANNELS } from '@/api/channels'
import { exactBytes } from '@/api/plainValue'
import { SYNC_PATH_NAMES, type AppRequests, type SyncAppInfo } from '@/api/platformAPI'
import { settings } from '@/configs/settings'
import type { App, WebContents } from '@/runtime/runtime'
import type { Core } from '../core'
import { resolveResource } from '../resources'
import { handleRequests } from './requests'

/**
 * getPath may throw for a single name; the empty text keeps the other paths of the snapshot
 * usable.
 */
function folderOrEmpty(app: App, name: string): string {
  try {
    return app.getPath(name)
  } catch {
    return ''
  }
}

/**
 * The preferences are a promise, so the asking page stays blocked until they have settled. They
 * are read anew for each request.
 */
async function syncAppInfo(core: Core, page: WebContents): Promise<SyncAppInfo> {
  const { unattended, preferences, runtime, translator } = core
  const { app } = runtime
  return {
    paths: Object.fromEntries(SYNC_PATH_NAMES.map((name) => [name, folderOrEmpty(app, name)])),
    version: app.getVersion(),
    name: app.getName(),
    appPath: app.getAppPath(),
    workingFolder: process.cwd(),
    windowId: page.id,
    unattended,
    isDevelopment: !app.isPackaged,
    settings,
    preferences: (await preferences).read(),
    rewordedTexts: translator.rewordedTexts(),
  }
}

export function registerAppHandlers(core: Core): void {
  const { app, ipcMain } = core.runtime
  const resource = (kind: unknown, path: unknown) => resolveResource(app.resourcesPath, kind, path)

  ipcMain.on(APP_SYNC_CHANNELS.GET_SYNC_INFO, async (event) => {
    event.returnValue = await syncAppInfo(core, event.sender)
  })
  ipcMain.on(APP_SYNC_CHANNELS.READ_RESOURCE_SYNC, (event, kind, path) => {
    try {
      event.returnValue = readFileSync(resource(kind, path) ?? '', 'utf8')
    } catch {
      // A blocked page needs some value to go on with, so a failed read becomes null.
      event.returnValue = null
    }
  })

  handleRequests<AppRequests>(ipcMain, APP_CHANNELS, {
    getVersion: () => app.getVersion(),
    getName: () => app.getName(),
    getUserDataPath: () => app.getPath('userData'),
    getPath: (_, name) => app.getPath(name),
    getAppPath: () => app.getAppPath(),
    quit() {
      // Quitting now would cut the installing short, so the request is dropped; in the states
      // before it the program still quits.
      if (core.update !== 'installing') app.quit()
    },
    addRecentDocument: (_, path) => app.addRecentDocument(path),
    clearRecentDocuments: () => app.clearRecentDocuments(),
    getLocale: () => app.getLocale(),
    relaunch: () => app.relaunch(),
    exit: (_, code) => app.exit(code),
    readResource: (_, kind, path) => readFile(resource(kind, path) ?? '', 'utf8').catch(() => null),
    // The second function of then answers null for a failed read only; an error in exactBytes
    // would still reject.
    readResourceBuffer: (_, kind, path) => readFile(resource(kind, path) ?? '').then(exactBytes, () => null),
  })
}
