/*
 * Shows message boxes, error boxes and file dialogs on the window of the page that asks. The file
 * dialogs are left to chooseFiles and chooseTarget.
 */
import { DIALOG_CHANNELS } from '@/api/channels'
import type { DialogRequests } from '@/api/platformAPI'
import type { Runtime } from '@/runtime/runtime'
import { crashNoticeRead } from '../windows/pageRecovery'
import { chooseFiles, chooseTarget } from './fileDialogs'
import { handleRequests } from './requests'

export function registerDialogHandlers(runtime: Runtime): void {
  const { BrowserWindow, dialog, ipcMain } = runtime
  handleRequests<DialogRequests>(ipcMain, DIALOG_CHANNELS, {
    async showMessageBox(page, request) {
      // The box opens only after this has settled for the page.
      await crashNoticeRead(page)
      const answer = await dialog.showMessageBox(BrowserWindow.fromWebContents(page), request)
      // A missing checkbox answer becomes false, so the page gets a plain boolean.
      return { response: answer.response, checkboxChecked: Boolean(answer.checkboxChecked) }
    },
    showErrorBox: (page, title, content) =>
      dialog.showErrorBox(BrowserWindow.fromWebContents(page), title, content),
    showOpenDialog: (page, request) => chooseFiles(runtime, page, request),
    showSaveDialog: (page, request) => chooseTarget(runtime, page, request),
  })
}
