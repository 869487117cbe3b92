/*
 * Answers three one-way messages of the pages: one opens an editor window, one goes back to its
 * sender as a toast, and one is passed to the current window, whichever page sent it.
 */
import type { Core } from '../core'
import { sendToRenderer } from './currentWindow'
import { createWindow } from './editorWindow'
import { onPageMessage } from './pageMessages'

/** Small messages of a page that lead to a page. */
export function registerNotices(core: Core): void {
  const { runtime } = core
  const { ipcMain } = runtime
  onPageMessage(ipcMain, 'open-window', () => void createWindow(core))
  onPageMessage(ipcMain, 'show-notification', (page, { title, body }) =>
    page.send('show-toast', { type: 'success', message: body ? `${title}: ${body}` : title }),
  )
  onPageMessage(ipcMain, 'force-map-style-reload', () => sendToRenderer(runtime, 'force-map-style-reload'))
}
