import type { CoreMessages, PageMessages } from '@/api/channels'
import type { BrowserWindow, IpcMain, WebContents } from '@/runtime/runtime'

/** Hears a one-way message of the pages. */
export function onPageMessage<K extends keyof PageMessages>(
  ipcMain: IpcMain,
  channel: K,
  listener: (page: WebContents, ...args: PageMessages[K]) => void,
): void {
  ipcMain.on(channel, (event, ...args) => listener(event.sender, ...(args as PageMessages[K])))
}

/** Messages for pages that may still be loading: they wait until the page says that it is ready. */
export class PageInbox {
  private readonly ready = new WeakSet<WebContents>()
  private readonly waiting = new WeakMap<WebContents, (() => void)[]>()

  constructor(ipcMain: IpcMain) {
    onPageMessage(ipcMain, 'page-ready', (page) => {
      this.ready.add(page)
      for (const send of this.waiting.get(page) ?? []) send()
      this.waiting.delete(page)
    })
  }

  isReady({ webContents }: BrowserWindow): boolean {
    return this.ready.has(webContents)
  }

  /** A page that loads anew is no longer ready. */
  follow(page: WebContents): void {
    page.on('did-start-navigation', ({ isMainFrame, isSameDocument }) => {
      if (isMainFrame && !isSameDocument) this.ready.delete(page)
    })
  }

  deliver<K extends keyof CoreMessages>(window: BrowserWindow, channel: K, ...args: CoreMessages[K]): void {
    const page = window.webContents
    if (this.ready.has(page)) page.send(channel, ...args)
    else this.waiting.set(page, [...(this.waiting.get(page) ?? []), () => page.send(channel, ...args)])
  }
}
