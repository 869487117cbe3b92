import { join } from 'node:path'
import { secretOf, TOKEN_SECRET } from '@/configs/signInSecret'
import type { Runtime } from '@/runtime/runtime'
import { onPageMessage } from '../windows/pageMessages'
import { PreferencesFile } from './preferencesFile'

/** What holds for the whole program and not for a window: the other windows take it over at once. */
const SHARED_KEYS = [
  'user',
  'theme',
  'recentFiles',
  'customTileLayers',
  'folderNames',
  'trackPointPromptDismissed',
] as const

/** Files of older versions hold the sign-in token; it moves to the credential storage. */
async function moveToken(runtime: Runtime, file: PreferencesFile): Promise<void> {
  const user = file.read()?.preferences.user
  if (user && file.exposedToken && !(await runtime.secrets.get(TOKEN_SECRET)))
    await runtime.secrets.set(TOKEN_SECRET, secretOf({ ...user, authentication_token: file.exposedToken }))
  file.removeExposedToken()
}

/** Keeps the preferences of all windows in one file of the profile folder. */
export async function registerPreferences(runtime: Runtime): Promise<PreferencesFile> {
  const { app, BrowserWindow, ipcMain } = runtime
  const file = new PreferencesFile(join(app.getPath('userData'), 'view_config.json'), app.getPath('home'))

  onPageMessage(ipcMain, 'preferences-changed', (page, given) => {
    const changes = typeof given === 'object' && given ? given : {}
    file.change(changes)
    const shared = SHARED_KEYS.filter((key) => key in changes)
    if (!shared.length) return
    const held = file.read()?.preferences
    const news = Object.fromEntries(shared.map((key) => [key, held?.[key] ?? null]))
    for (const window of BrowserWindow.getAllWindows())
      if (window.webContents.id !== page.id) window.webContents.send('commit', 'adoptPreferences', news)
  })

  await moveToken(runtime, file).catch((error: unknown) =>
    console.warn('The sign-in token could not be moved to the credential storage', error),
  )
  return file
}
