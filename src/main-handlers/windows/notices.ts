import type { Runtime } from '@/runtime/runtime'
import { sendToRenderer } from './currentWindow'
import { onPageMessage } from './pageMessages'

/** Small messages of a page that come back to a page. */
export function registerNotices(runtime: Runtime): void {
  const { ipcMain } = runtime
  onPageMessage(ipcMain, 'show-notification', (page, { title, body }) =>
    page.send('show-toast', { type: 'success', message: body ? `${title}: ${body}` : title }),
  )
  onPageMessage(ipcMain, 'force-map-style-reload', () => sendToRenderer(runtime, 'force-map-style-reload'))
}
