import type { BrowserApp } from './app'
import type { DevTools } from './devTools'
import { ORIGIN } from './server'
import type { WindowList } from './windowList'

/** Documents from anywhere else are refused: the page that asked for one stays. */
const isOurs = (url: string) => url.startsWith(`${ORIGIN}/`)

/** Passes the browser's notices about documents on to their pages. */
export function watchPages(devTools: DevTools, windows: WindowList, app: BrowserApp): void {
  devTools.on('Page.loadEventFired', (_, session) => windows.withSession(session)?.webContents.loaded())

  devTools.on('Page.frameStartedNavigating', ({ frameId, url, navigationType }, session) => {
    const page = windows.withSession(session)?.webContents
    if (!page || page.target?.id !== frameId || !isOurs(url)) return
    const isSameDocument = navigationType === 'sameDocument'
    page.emit('did-start-navigation', { url, isSameDocument, isMainFrame: true })
  })

  devTools.on('Page.javascriptDialogOpening', ({ type, hasBrowserHandler }, session) => {
    const page = windows.withSession(session)?.webContents
    if (type === 'beforeunload') {
      // The page asks its own question about unsaved changes; the browser's would come on top.
      void page?.command('Page.handleJavaScriptDialog', { accept: false })
      app.stay()
    } else if (!hasBrowserHandler) void page?.command('Page.handleJavaScriptDialog', { accept: true })
  })
}

/** Lets a window's own document come from the program only. */
export function guardRequests(devTools: DevTools, windows: WindowList): void {
  devTools.on('Fetch.requestPaused', ({ requestId, request, frameId }, session) => {
    const page = windows.withSession(session)?.webContents
    if (!page) return
    const leavesOrigin = frameId === page.target?.id && !isOurs(request.url)
    // "No content" keeps the page. After a request that fails, it would get no more clicks and keys.
    if (leavesOrigin) void page.command('Fetch.fulfillRequest', { requestId, responseCode: 204 })
    else void page.command('Fetch.continueRequest', { requestId })
  })
}
