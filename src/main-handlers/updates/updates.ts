import { settings } from '@/configs/settings'
import type { UpdateInfo } from '@/runtime/runtime'
import type { Core } from '../core'
import { getCurrentWindow } from '../windows/currentWindow'
import { UpdateDownload } from './updateDownload'
import { tellUpdateFailure } from './updateFailure'
import { registerInstallOnQuit } from './updateRestart'

/** Looks for a newer version at the start and when the user asks, where the installation has a feed. */
export function registerUpdates(core: Core): void {
  if (!settings.VL_UPDATE_FEED) return
  const { runtime, translator, events } = core
  const { autoUpdater, dialog } = runtime
  const download = new UpdateDownload(core)
  registerInstallOnQuit(core)

  const check = () => autoUpdater.checkForUpdates()
  /** The check at the start speaks up only when there is an update. */
  let isAsked = false
  events.on('check-for-updates', () => {
    isAsked = true
    check()
  })
  if (!core.unattended) events.once('window-loaded', check)

  function showNotes(info: UpdateInfo): void {
    const window = getCurrentWindow(runtime)
    if (window) core.inbox.deliver(window, 'commit', 'updateReleaseNotes', info)
  }
  autoUpdater.on('update-available', (info) => {
    showNotes(info)
    // Also those that were closed before.
    const window = getCurrentWindow(runtime)
    if (isAsked && window) core.inbox.deliver(window, 'commit', 'showReleaseNotes')
  })
  autoUpdater.on('update-not-available', (info) => {
    if (info && process.platform !== 'linux') showNotes(info)
    if (!isAsked) return
    void dialog.showMessageBox(getCurrentWindow(runtime), {
      message: translator.t('Your Velmora version is current.'),
      buttons: [translator.t('OK')],
    })
  })
  autoUpdater.on('error', (error) => {
    if (core.update === 'installing') return
    console.error('Auto-updater error:', error.message)
    if (download.isRunning) download.fail(error.message)
    else if (isAsked) void tellUpdateFailure(core, getCurrentWindow(runtime), error.message, check)
  })
}
