/*
 * Lets a page steer the window it is shown in, and open addresses outside the program. The window
 * is looked up from the asking page at each call, so a page can't name another one. Without a
 * window commands do nothing and questions get a neutral answer, such as false or an empty title.
 */
import { WINDOW_CHANNELS } from '@/api/channels'
import type { WindowRequests } from '@/api/platformAPI'
import type { Runtime, WebContents } from '@/runtime/runtime'
import { openExternalAddress, openInBrowser } from '../externalAddresses'
import { onPageMessage } from '../windows/pageMessages'
import { handleRequests } from './requests'

export function registerWindowHandlers({ BrowserWindow, ipcMain, shell }: Runtime): void {
  const senderWindow = (page: WebContents) => BrowserWindow.fromWebContents(page)

  handleRequests<WindowRequests>(ipcMain, WINDOW_CHANNELS, {
    getTitle: (page) => senderWindow(page)?.getTitle() ?? '',
    setTitle: (page, title) => senderWindow(page)?.setTitle(title),
    setProgressBar: (page, progress, ...options) => senderWindow(page)?.setProgressBar(progress, ...options),
    close: (page) => senderWindow(page)?.close(),
    destroy: (page) => senderWindow(page)?.destroy(),
    // Mail and telephone links are accepted here besides web addresses.
    openExternal: (_, address) => openExternalAddress(shell, address, ['http:', 'https:', 'mailto:', 'tel:']),
    getCurrentWindowId: (page) => senderWindow(page)?.id ?? -1,
    minimize: (page) => senderWindow(page)?.minimize(),
    maximize: (page) => senderWindow(page)?.maximize(),
    isMaximized: (page) => senderWindow(page)?.isMaximized() ?? false,
    setFullScreen: (page, on) => senderWindow(page)?.setFullScreen(on),
    focus: (page) => senderWindow(page)?.focus(),
    async capturePage(page, rect) {
      try {
        // No window and a failed capture both give an empty text, so the page has no rejection to
        // handle.
        return (await senderWindow(page)?.capturePage(rect)) ?? ''
      } catch (error) {
        console.error('[windowHandlers] capturePage failed:', error)
        return ''
      }
    },
  })
  // Comes as a page message instead of a request, and opens web addresses only.
  onPageMessage(ipcMain, 'open-in-browser', (_, address) => openInBrowser(shell, address))
}
