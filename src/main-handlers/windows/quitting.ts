import type { Core } from '../core'
import { allWindowsAgree } from './agreement'
import { onPageMessage } from './pageMessages'

/** A quit that a page has held back goes on when its user lets the window go. */
function resumeHeldQuits(core: Core): void {
  const { app, BrowserWindow, ipcMain } = core.runtime
  let isHeld = false
  onPageMessage(ipcMain, 'unload-held', () => {
    isHeld ||= core.isQuitting
    core.isQuitting = false
  })
  onPageMessage(ipcMain, 'unload-answered', (page, leaves) => {
    const wasHeld = isHeld
    isHeld = false
    if (!wasHeld || !leaves) return
    // Windows close for good during a quit, also where they are otherwise only hidden.
    core.isQuitting = true
    BrowserWindow.fromWebContents(page)?.once('closed', () => app.quit())
  })
}

export function registerQuitting(core: Core): void {
  const { app, BrowserWindow } = core.runtime
  app.on('before-quit', (event) => {
    // A single window asks when it closes. Of several, one may refuse: the others must still be there then.
    const isSettled = core.isQuitting || core.unattended || core.update === 'agreed'
    if (isSettled || BrowserWindow.getAllWindows().length < 2) {
      core.isQuitting = true
      return
    }
    event.preventDefault()
    void allWindowsAgree(core).then((agreed) => {
      if (!agreed) return
      core.isQuitting = true
      app.quit()
    })
  })
  app.on('window-all-closed', () => {
    // On macOS a program stays, without a window, until its user quits it.
    // An unattended run ends with its own result.
    if (process.platform !== 'darwin' && !core.unattended) app.quit()
  })
  resumeHeldQuits(core)
}
