/*
 * Answers the pages' messages about the account: it passes questions on to the account server,
 * prompts a later sign-in check, and downloads the account's roadbooks into a folder that the user
 * picks. A download runs from the folder dialog through the sign-in lookup to the fetch, then
 * imports the icon set and reports by toast. Errors thrown on that path end in one handler, which
 * logs them and shows a dialog.
 */
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { TOKEN_SECRET, tokenFor } from '@/configs/signInSecret'
import type { BrowserWindow } from '@/runtime/runtime'
import { reasonOf } from '@/utils/data/reasonOf'
import { answerRequest } from '../bridge/requests'
import type { Core } from '../core'
import { getCurrentWindow, revealWindow } from '../windows/currentWindow'
import { onPageMessage } from '../windows/pageMessages'
import { order } from '../windows/pageOrders'
import { askAccount } from './accountServer'
import { makeDownloadFolder, RoadbookDownload } from './roadbookDownload'

const RECHECK_AFTER_MS = 6000

/**
 * The stored user together with the signature that the download needs; undefined if either the
 * user or the token is absent.
 */
async function signedIn({ preferences, runtime }: Core) {
  const user = (await preferences).read()?.preferences.user
  const token = user && tokenFor(user.email, await runtime.secrets.get(TOKEN_SECRET))
  return token ? { ...user, signature: { email: user.email, token } } : undefined
}

/** Asks for a folder and fills it with what the account holds. */
async function fetchAccountRoadbooks(core: Core, window: BrowserWindow): Promise<void> {
  const { runtime, translator, inbox } = core
  const { t } = translator
  const toast = (type: 'info' | 'success' | 'warning', message: string) =>
    inbox.deliver(window, 'show-toast', { type, message })

  const { filePaths, canceled } = await runtime.dialog.showOpenDialog(window, {
    title: t('Where shall we save these roadbooks?'),
    defaultPath: join(runtime.app.getPath('home'), 'Downloads'),
    properties: ['openDirectory'],
  })
  // Closing the dialog is no failure, so it ends quietly, whereas a missing sign-in throws and
  // leads to the error dialog.
  if (canceled || !filePaths[0]) return
  const user = await signedIn(core)
  if (!user) throw new Error('Nobody is signed in')

  const folder = await makeDownloadFolder(filePaths[0], t('Exported Roadbooks'))
  toast('info', `${t('Download Started')}. ${t("We'll notify you when the download is complete.")}`)
  const download = new RoadbookDownload(folder, user.signature)
  await download.fetchAll(user.user_id)
  // The import is awaited before the closing toast, and skipped when the download left no icon
  // set.
  if (existsSync(download.iconSet)) await order(core, window, ['dispatch', 'importIcons', download.iconSet])
  // Single failures don't throw; they are collected, and the rest of the download is kept.
  if (download.downloadErrors.length) toast('warning', t('Download Complete with errors. See errors.txt.'))
  else toast('success', t('Download Complete'))
}

/** Speaks with the account service for the pages. */
export function registerAccount(core: Core): void {
  const { runtime, translator } = core
  const { ipcMain, dialog, BrowserWindow } = runtime
  answerRequest(ipcMain, 'account:ask', askAccount)
  onPageMessage(ipcMain, 'check-sign-in-later', () =>
    setTimeout(() => {
      // The window is looked up when the time is up, not when the message comes, as another may be
      // current by then. Without one the check is dropped.
      const window = getCurrentWindow(runtime)
      if (window) core.inbox.deliver(window, 'check-sign-in')
    }, RECHECK_AFTER_MS),
  )

  // Shared by all windows: while one download runs, a request from any window is ignored without a
  // message. It is set before the first await, so two requests can't both get past the test.
  let isDownloading = false
  onPageMessage(ipcMain, 'fetch-account-roadbooks', async (page) => {
    const window = BrowserWindow.fromWebContents(page)
    if (!window || isDownloading) return
    isDownloading = true
    window.setProgressBar(0, { mode: 'indeterminate' })
    revealWindow(window)
    try {
      await fetchAccountRoadbooks(core, window)
    } catch (error) {
      console.error('[account] download failed:', reasonOf(error))
      await dialog.showErrorBox(
        window,
        translator.t('Download failed.'),
        translator.t('Please try again later.'),
      )
    } finally {
      // Also reached after a cancelled dialog or an error; otherwise no further download could
      // start until a restart.
      isDownloading = false
      // The window may have been closed during the download, so this is tested before the progress
      // bar is taken away with -1.
      if (!window.isDestroyed()) window.setProgressBar(-1)
    }
  })
}
