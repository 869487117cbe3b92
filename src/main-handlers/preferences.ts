import { join } from 'node:path'
import { PREFERENCES_CHANNELS } from '@/api/channels'
import type { SyncReply } from '@/api/platformAPI'
import { TOKEN_SECRET, type PreferenceChanges } from '@/configs/preferences'
import type { Runtime } from '@/runtime/runtime'
import { PreferencesFile } from './preferencesFile'

/** What belongs to the user and not to a window: the other windows take it over at once. */
const SHARED_KEYS = [
  'user',
  'recentFiles',
  'customTileLayers',
  'folderNames',
  'trackPointPromptDismissed',
] as const

const answer = <T>(work: () => T): SyncReply<T> => {
  try {
    return { ok: true, value: work() }
  } catch (error) {
    return { ok: false, error: error instanceof Error ? error.message : String(error) }
  }
}

/** Files of older versions hold the sign-in token; it moves to the credential storage. */
async function moveToken(runtime: Runtime, file: PreferencesFile): Promise<void> {
  if (file.exposedToken && !(await runtime.secrets.get(TOKEN_SECRET)))
    await runtime.secrets.set(TOKEN_SECRET, file.exposedToken)
  file.removeExposedToken()
}

/** Keeps the preferences of all windows in one file of the profile folder. */
export async function registerPreferences(runtime: Runtime): Promise<PreferencesFile> {
  const { app, BrowserWindow, ipcMain } = runtime
  const file = new PreferencesFile(join(app.getPath('userData'), 'view_config.json'), app.getPath('home'))

  ipcMain.on(PREFERENCES_CHANNELS.READ_SYNC, (event) => {
    event.returnValue = answer(() => file.read())
  })
  ipcMain.on(PREFERENCES_CHANNELS.CHANGE_SYNC, (event, given) => {
    const changes = (typeof given === 'object' && given ? given : {}) as PreferenceChanges
    event.returnValue = answer(() => file.change(changes))
    const shared = SHARED_KEYS.filter((key) => key in changes)
    if (!shared.length) return
    const held = file.read()?.preferences
    const news = Object.fromEntries(shared.map((key) => [key, held?.[key] ?? null]))
    for (const window of BrowserWindow.getAllWindows())
      if (window.webContents.id !== event.sender.id)
        window.webContents.send('commit', 'adoptPreferences', news)
  })

  await moveToken(runtime, file).catch((error: unknown) =>
    console.warn('The sign-in token could not be moved to the credential storage', error),
  )
  return file
}
