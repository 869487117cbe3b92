import type { Core } from './core'

export function registerQuitting(core: Core): void {
  const { app } = core.runtime
  app.on('before-quit', () => {
    core.quitting = true
  })
  app.on('window-all-closed', () => {
    // On macOS a program stays, without a window, until its user quits it.
    if (process.platform !== 'darwin') app.quit()
  })
}
