/*
 * Handles a page's request to save a PDF: brings its window forward, asks for a target and sends
 * the chosen path back as `pdf-complete`. The PDF is not written here. When asking fails, the same
 * message goes out without a path, after the error box has closed.
 */
import { basename, join } from 'node:path'
import type { PageMessages } from '@/api/channels'
import { FILE_KINDS } from '@/model/fileKinds'
import type { WebContents } from '@/runtime/runtime'
import { chooseTarget } from './bridge/fileDialogs'
import type { Core } from './core'
import { onPageMessage } from './windows/pageMessages'

/** Asks where the printed roadbook goes; its page draws it and has it written there. */
export function registerPdfSave({ runtime, translator: { t } }: Core): void {
  const { BrowserWindow, dialog, ipcMain } = runtime

  // The suggestion joins the last folder with the bare file name, so `/a` and `/b/tour.x` give
  // `/a/tour.x`; the folder of `filepath` is dropped.
  async function choosePath(page: WebContents, { lastOpenDir, filepath }: PageMessages['save-pdf'][0]) {
    const window = BrowserWindow.fromWebContents(page)
    window?.focus()
    try {
      const path = await chooseTarget(runtime, page, {
        defaultPath: join(lastOpenDir ?? '', basename(filepath ?? '')),
        filters: [FILE_KINDS.pdf],
        properties: ['showOverwriteConfirmation'],
      })
      if (path) page.send('pdf-complete', path)
    } catch (error) {
      const reason = t('We were unable to save your PDF.\n\nYour computer told us this:\n\n')
      await dialog.showErrorBox(window, t('Something went wrong'), reason + String(error))
      // Ends the page's wait.
      page.send('pdf-complete')
    }
  }
  onPageMessage(ipcMain, 'save-pdf', (page, request) => void choosePath(page, request))
}
