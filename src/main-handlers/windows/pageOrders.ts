import type { PageClick } from '@/menu/entry'
import type { BrowserWindow, IpcEvent } from '@/runtime/runtime'
import type { Core } from '../core'

let lastId = 0

/** Has a page carry out a message to its end. Gives its warnings; rejects with the reason that it gives. */
export function order(core: Core, window: BrowserWindow, message: PageClick['message']): Promise<string[]> {
  const { ipcMain } = core.runtime
  const id = ++lastId
  return new Promise((resolve, reject) => {
    const ended = ({ sender }: IpcEvent, orderId: unknown, failure: unknown, warnings: unknown) => {
      if (sender !== window.webContents || orderId !== id) return
      ipcMain.removeListener('order-ended', ended)
      if (failure) reject(new Error(String(failure)))
      else resolve(Array.isArray(warnings) ? warnings.map(String) : [])
    }
    ipcMain.on('order-ended', ended)
    const [channel, ...args] = message
    core.inbox.deliver(window, 'order', id, channel, ...args)
  })
}
