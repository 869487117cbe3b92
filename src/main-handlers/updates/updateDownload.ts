/*
 * Runs one download at a time under a watchdog timer and reports to the window that asked for it.
 * Progress renews the timer, while a finished download or a failure clears it and hides the
 * loader. After that the user is offered a restart or another try.
 */
import { phrase } from '@/configs/i18n'
import type { BrowserWindow } from '@/runtime/runtime'
import type { Core } from '../core'
import { onPageMessage } from '../windows/pageMessages'
import { tellUpdateFailure } from './updateFailure'
import { restartForUpdate } from './updateRestart'

const STALLED_AFTER_MS = 5 * 60_000

/** Downloads an update for the window whose user asked for it, and shows there how it goes. */
export class UpdateDownload {
  private window: BrowserWindow | null = null
  /**
   * Doubles as the running flag: it is defined exactly while a download is being watched.
   */
  private downloadTimeout: NodeJS.Timeout | undefined
  private updateReadyPromptOpen = false

  constructor(private readonly core: Core) {
    const { autoUpdater, BrowserWindow, ipcMain } = core.runtime
    onPageMessage(ipcMain, 'download-and-install', (page) => this.start(BrowserWindow.fromWebContents(page)))
    autoUpdater.on('download-progress', ({ percent }) => {
      // Progress that arrives after the end must not arm the timer again, or a finished download
      // would later be reported as stalled.
      if (this.downloadTimeout)
        this.watchFor(phrase('Download stalled'), 'stalled after 5 minutes of no progress')
      this.tellPage('setLoaderText', `${core.translator.t('Downloading...')} ${Math.round(percent)}%`)
    })
    autoUpdater.on('update-downloaded', () => {
      this.end()
      void this.offerRestart()
    })
  }

  get isRunning(): boolean {
    return this.downloadTimeout !== undefined
  }

  fail(detail: string): void {
    // Kept for the retry, because another window may start a download and replace the field while
    // the box is open.
    const { window } = this
    this.end()
    void tellUpdateFailure(this.core, window, detail, () => {
      this.start(window)
      this.tellPage('setLoaderText', this.core.translator.t('Downloading...'))
      this.tellPage('showLoader')
    })
  }

  private start(window: BrowserWindow | null): void {
    this.window = window
    this.watchFor(phrase('Download timed out'), 'timed out after 5 minutes')
    this.core.runtime.autoUpdater.downloadUpdate()
  }

  private watchFor(detail: string, report: string): void {
    // Each call grants a full five minutes anew: progress at 4:59 moves the deadline to 9:59.
    clearTimeout(this.downloadTimeout)
    this.downloadTimeout = setTimeout(() => {
      console.error(`Auto-updater download ${report}`)
      this.fail(detail)
    }, STALLED_AFTER_MS)
  }

  private end(): void {
    clearTimeout(this.downloadTimeout)
    // `clearTimeout` leaves the variable as it was, so `isRunning` would stay true without this.
    this.downloadTimeout = undefined
    this.tellPage('hideLoader')
  }

  private tellPage(mutation: string, ...args: unknown[]): void {
    if (this.window && !this.window.isDestroyed())
      this.core.inbox.deliver(this.window, 'commit', mutation, ...args)
  }

  private async offerRestart(): Promise<void> {
    // A further `update-downloaded` while the box is open adds no second box.
    if (this.updateReadyPromptOpen) return
    this.updateReadyPromptOpen = true
    const { t } = this.core.translator
    try {
      const { response } = await this.core.runtime.dialog.showMessageBox(null, {
        message: t('Update finished.'),
        buttons: [t('Restart App')],
        // Whoever dismisses the box works on.
        cancelId: 1,
      })
      // Index 0 is the only button; dismissal yields the `cancelId` 1, which matches none, and
      // nothing restarts.
      if (response === 0) void restartForUpdate(this.core)
    } catch (error) {
      console.error('[update] the Update finished box failed:', error)
    } finally {
      this.updateReadyPromptOpen = false
    }
  }
}
