import { WINDOW_CHANNELS } from '@/api/channels'
import type { WindowRequests } from '@/api/platformAPI'
import type { Runtime, WebContents } from '@/runtime/runtime'
import { openExternalAddress, openInBrowser } from '../externalAddresses'
import { onPageMessage } from '../windows/pageMessages'
import { handleRequests } from './requests'

export function registerWindowHandlers({ BrowserWindow, ipcMain, shell }: Runtime): void {
  const windowOf = (page: WebContents) => BrowserWindow.fromWebContents(page)

  handleRequests<WindowRequests>(ipcMain, WINDOW_CHANNELS, {
    getTitle: (page) => windowOf(page)?.getTitle() ?? '',
    setTitle: (page, title) => windowOf(page)?.setTitle(title),
    setProgressBar: (page, progress, ...options) => windowOf(page)?.setProgressBar(progress, ...options),
    close: (page) => windowOf(page)?.close(),
    destroy: (page) => windowOf(page)?.destroy(),
    openExternal: (_, address) => openExternalAddress(shell, address, ['http:', 'https:', 'mailto:', 'tel:']),
    getCurrentWindowId: (page) => windowOf(page)?.id ?? -1,
    minimize: (page) => windowOf(page)?.minimize(),
    maximize: (page) => windowOf(page)?.maximize(),
    isMaximized: (page) => windowOf(page)?.isMaximized() ?? false,
    setFullScreen: (page, on) => windowOf(page)?.setFullScreen(on),
    focus: (page) => windowOf(page)?.focus(),
    async capturePage(page, rect) {
      try {
        return (await windowOf(page)?.capturePage(rect)) ?? ''
      } catch (error) {
        console.error('[windowHandlers] capturePage failed:', error)
        return ''
      }
    },
  })
  onPageMessage(ipcMain, 'open-in-browser', (_, address) => openInBrowser(shell, address))
}
