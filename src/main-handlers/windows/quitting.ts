import type { Core } from '../core'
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
  const { app } = core.runtime
  app.on('before-quit', () => {
    core.isQuitting = true
  })
  app.on('window-all-closed', () => {
    // On macOS a program stays, without a window, until its user quits it.
    // An unattended run ends with its own result.
    if (process.platform !== 'darwin' && !core.unattended) app.quit()
  })
  resumeHeldQuits(core)
}
