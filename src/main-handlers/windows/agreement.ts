import type { BrowserWindow, IpcEvent, WebContentsEvents } from '@/runtime/runtime'
import type { Core } from '../core'
import { revealWindow, sendToEveryPage } from './currentWindow'

const ackTimeoutMs = 15_000
const answerTimeoutMs = 30 * 60_000

/**
 * Asks a window's page whether the program may end. A window that closes has nothing left to lose; a
 * page that stays silent, ends or loads anew has not agreed.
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

/** Some window stays: what others gave up for the end counts as unsaved again. */
export const takeBackAgreement = ({ runtime }: Core): void =>
  sendToEveryPage(runtime, 'restart-for-update-abandoned')

const asking = new WeakSet<Core>()

/** Asks the windows one after the other whether the program may end, so that either all close or none. */
export async function allWindowsAgree(core: Core): Promise<boolean> {
  if (asking.has(core)) return false
  asking.add(core)
  try {
    for (const window of core.runtime.BrowserWindow.getAllWindows()) {
      if (!revealWindow(window) || (await askWindow(core, window))) continue
      console.log(`[windows] the program stays: window ${window.id} did not agree to its end`)
      takeBackAgreement(core)
      return false
    }
    return true
  } finally {
    asking.delete(core)
  }
}
