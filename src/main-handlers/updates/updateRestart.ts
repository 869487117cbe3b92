import type { BrowserWindow, IpcEvent, WebContentsEvents } from '@/runtime/runtime'
import type { Core } from '../core'
import { revealWindow, sendToEveryPage } from '../windows/currentWindow'
import { onPageMessage } from '../windows/pageMessages'

const ackTimeoutMs = 15_000
const answerTimeoutMs = 30 * 60_000
const INSTALLER_TAKES_OVER_WITHIN_MS = 120_000

/**
 * Asks a window's page whether the program may restart. A window that closes has nothing left to
 * lose; a page that stays silent, ends or loads anew has not agreed.
 */
function askWindow(core: Core, window: BrowserWindow): Promise<boolean> {
  const { ipcMain } = core.runtime
  const page = window.webContents
  const requestId = `${window.id}-${Date.now()}`
  return new Promise((resolve) => {
    const settle = (agrees: boolean) => {
      clearTimeout(acknowledgement)
      clearTimeout(answer)
      ipcMain.removeListener('confirm-restart-for-update-ack', acknowledged)
      ipcMain.removeListener('confirm-restart-for-update-reply', replied)
      window.removeListener('closed', closed)
      page.removeListener('render-process-gone', gone)
      page.removeListener('did-start-navigation', navigated)
      resolve(agrees)
    }
    const isFromPage = ({ sender }: IpcEvent, id: unknown) => sender === page && id === requestId
    const acknowledged = (event: IpcEvent, id: unknown) => {
      if (isFromPage(event, id)) clearTimeout(acknowledgement)
    }
    const replied = (event: IpcEvent, id: unknown, agrees: unknown) => {
      if (isFromPage(event, id)) settle(agrees === true)
    }
    const closed = () => settle(true)
    const gone = () => settle(false)
    const navigated = ({ isMainFrame, isSameDocument }: WebContentsEvents['did-start-navigation'][0]) => {
      if (isMainFrame && !isSameDocument) settle(false)
    }
    const acknowledgement = setTimeout(gone, ackTimeoutMs)
    const answer = setTimeout(gone, answerTimeoutMs)
    ipcMain.on('confirm-restart-for-update-ack', acknowledged)
    ipcMain.on('confirm-restart-for-update-reply', replied)
    window.once('closed', closed)
    page.on('render-process-gone', gone)
    page.on('did-start-navigation', navigated)
    core.inbox.deliver(window, 'confirm-restart-for-update', requestId)
  })
}

/** Some window stays: what others gave up for the restart counts as unsaved again. */
function abandon(core: Core): void {
  core.update = 'none'
  sendToEveryPage(core.runtime, 'restart-for-update-abandoned')
}

/** Ends the program to install the downloaded update, once every window has agreed. */
export async function restartForUpdate(core: Core): Promise<void> {
  const { app, BrowserWindow } = core.runtime
  if (core.update !== 'none') return
  core.update = 'asking'
  for (const window of BrowserWindow.getAllWindows()) {
    if (!revealWindow(window) || (await askWindow(core, window))) continue
    console.log(`[update] restart stopped: window ${window.id} did not agree`)
    return abandon(core)
  }
  core.update = 'agreed'
  app.quit()
}

/** Hands over to the installer when the last window has closed. */
export function registerInstallOnQuit(core: Core): void {
  const { app, autoUpdater, ipcMain } = core.runtime
  let installFallback: NodeJS.Timeout | undefined
  onPageMessage(ipcMain, 'unload-answered', (_, leaves) => {
    // Work that went on after the window had agreed.
    if (!leaves && core.update === 'agreed') abandon(core)
  })
  app.on('will-quit', (event) => {
    if (core.update !== 'agreed') return
    event.preventDefault()
    core.update = 'installing'
    installFallback = setTimeout(() => app.quit(), INSTALLER_TAKES_OVER_WITHIN_MS)
    autoUpdater.quitAndInstall()
  })
  autoUpdater.on('before-quit-for-update', () => clearTimeout(installFallback))
  autoUpdater.on('error', (error) => {
    if (core.update !== 'installing') return
    console.error('Auto-updater error while installing on quit:', error)
    clearTimeout(installFallback)
    app.quit()
  })
}
