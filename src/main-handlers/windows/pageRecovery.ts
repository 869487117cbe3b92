import type { BrowserWindow, WebContents } from '@/runtime/runtime'
import type { Core } from '../core'
import { stageAutosavesForRecovery } from './autosaves'
import { logCrash } from './crashLog'

/** A page that dies this often before it is ready would only die again. */
const MAX_FAILED_STARTS = 3

const notices = new WeakMap<WebContents, Promise<void>>()

/** Ends once the user has read that the page has crashed: what it asks about its copies comes after. */
export const crashNoticeRead = (page: WebContents): Promise<void> | undefined => notices.get(page)

/** Reloads a page whose process has ended, with its last auto-save staged for it. */
export function recoverFromCrashes(core: Core, window: BrowserWindow): void {
  const { app, dialog } = core.runtime
  const { t } = core.translator
  const page = window.webContents
  let crashDialogOpen = false
  let failedStarts = 0

  async function showNotice() {
    if (core.isQuitting || window.isDestroyed() || !window.isVisible() || crashDialogOpen) return
    crashDialogOpen = true
    try {
      await dialog.showMessageBox(window, {
        type: 'warning',
        message: t('Velmora recovered from an error and reloaded.'),
        detail: t('If you had unsaved changes, Velmora will offer its last autosaved copy of your roadbook.'),
        buttons: [t('OK')],
      })
    } catch (error) {
      console.error('[crash] failed to show the recovery dialog:', error)
    } finally {
      crashDialogOpen = false
    }
  }

  async function giveUp() {
    console.error(`[crash] window ${window.id} fails at every start; not reloading it again`)
    if (core.isQuitting || window.isDestroyed()) return
    await dialog.showErrorBox(
      window,
      t('Something went wrong'),
      t(
        'This window fails again and again. Close it and open a new one: Velmora will offer the last autosaved copy of your roadbook.',
      ),
    )
  }

  page.on('render-process-gone', (_, { reason, exitCode }) => {
    if (reason === 'clean-exit') return
    console.error(`[crash] window ${window.id} renderer gone: reason=${reason} exitCode=${exitCode}`)
    logCrash(
      app,
      `renderer gone: window=${window.id} webContents=${page.id} (recovery copy id) reason=${reason} exitCode=${exitCode} minidumps=${app.getPath('crashDumps')}`,
    )
    stageAutosavesForRecovery(app.getPath('userData'), page.id)

    failedStarts = core.inbox.isReady(window) ? 0 : failedStarts + 1
    if (failedStarts >= MAX_FAILED_STARTS) return void giveUp()

    page.once('did-finish-load', () => {
      if (!core.isQuitting && !window.isDestroyed()) core.events.emit('usage', `renderer_crash_${reason}`)
    })
    page.reload()
    // A second crash while the notice is still open shows no other.
    if (!crashDialogOpen) notices.set(page, showNotice())
  })
}

/** Asks what to do about a page that no longer answers, and takes the question back when it does. */
export function askAboutHangs(core: Core, window: BrowserWindow): { wasUnresponsive: () => boolean } {
  const { app, dialog } = core.runtime
  const { t } = core.translator
  const page = window.webContents
  let wasUnresponsive = false
  let unresponsiveAbort: AbortController | undefined

  async function ask(signal: AbortSignal): Promise<void> {
    const { response } = await dialog.showMessageBox(window, {
      type: 'warning',
      message: t('Velmora is not responding.'),
      detail: t(
        'It may be busy with a large roadbook and finish on its own. Reloading will lose any unsaved changes.',
      ),
      buttons: [t('Keep Waiting'), t('Reload and Lose Changes')],
      defaultId: 0,
      cancelId: 0,
      signal,
    })
    if (response !== 1 || signal.aborted || window.isDestroyed()) return
    console.warn(`[hang] window ${window.id}: user chose to reload; forcing a new renderer process`)
    // The end of the process is handled like any other: staged, reloaded, told.
    page.forcefullyCrashRenderer()
  }

  window.on('unresponsive', () => {
    console.warn(`[hang] window ${window.id} became unresponsive`)
    logCrash(app, `renderer unresponsive: window=${window.id} webContents=${page.id}`)
    wasUnresponsive = true
    if (core.isQuitting || window.isDestroyed() || unresponsiveAbort) return
    unresponsiveAbort = new AbortController()
    ask(unresponsiveAbort.signal)
      .catch((error: unknown) => console.error('[hang] failed to show the unresponsive dialog:', error))
      .finally(() => (unresponsiveAbort = undefined))
  })
  window.on('responsive', () => {
    console.log(`[hang] window ${window.id} responsive again`)
    wasUnresponsive = false
    unresponsiveAbort?.abort()
  })
  return { wasUnresponsive: () => wasUnresponsive }
}
