import type { Core } from '../core'
import { allWindowsAgree, takeBackAgreement } from '../windows/agreement'
import { onPageMessage } from '../windows/pageMessages'

const INSTALLER_TAKES_OVER_WITHIN_MS = 120_000

/** Ends the program to install the downloaded update, once every window has agreed. */
export async function restartForUpdate(core: Core): Promise<void> {
  if (core.update !== 'none') return
  core.update = 'asking'
  const mayEnd = await allWindowsAgree(core)
  core.update = mayEnd ? 'agreed' : 'none'
  if (mayEnd) core.runtime.app.quit()
}

/** Hands over to the installer when the last window has closed. */
export function registerInstallOnQuit(core: Core): void {
  const { app, autoUpdater, ipcMain } = core.runtime
  let installFallback: NodeJS.Timeout | undefined
  onPageMessage(ipcMain, 'unload-answered', (_, leaves) => {
    // Work that went on after the window had agreed.
    if (leaves || core.update !== 'agreed') return
    core.update = 'none'
    takeBackAgreement(core)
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
