/*
 * Routes calls from pages to functions registered under a channel name. A channel has at most one
 * handler, whose result or exception goes straight back to the caller of `request`. It can have
 * several listeners, which share one event object in `tell` and answer by writing to it.
 */
import type { IpcEvent, IpcMain, WebContents } from '../runtime'

type Handler = (event: IpcEvent, ...args: unknown[]) => unknown

/** The core's handlers and listeners by channel. A page reaches nothing but these. */
export class PageIpc implements IpcMain {
  private readonly handlers = new Map<string, Handler>()
  private readonly listeners = new Map<string, Handler[]>()

  handle(channel: string, handler: Handler): void {
    if (this.handlers.has(channel)) throw new Error(`Attempted to register a second handler for '${channel}'`)
    this.handlers.set(channel, handler)
  }

  on(channel: string, listener: Handler): void {
    this.listeners.set(channel, [...(this.listeners.get(channel) ?? []), listener])
  }

  removeListener(channel: string, listener: Handler): void {
    // Builds a new array, so a listener that removes itself during `tell` makes it skip nobody.
    // One registered twice loses both entries.
    const rest = (this.listeners.get(channel) ?? []).filter((other) => other !== listener)
    this.listeners.set(channel, rest)
  }

  request(sender: WebContents, channel: string, args: unknown[]): unknown {
    const handler = this.handlers.get(channel)
    if (!handler) throw new Error(`No handler registered for '${channel}'`)
    return handler({ sender, returnValue: undefined }, ...args)
  }

  /** Tells every listener at once; answers what one of them has set when all have finished. */
  async tell(sender: WebContents, channel: string, args: unknown[]): Promise<unknown> {
    const event: IpcEvent = { sender, returnValue: undefined }
    // The async wrapper also catches what a listener throws synchronously, so `Promise.all` does
    // not reject and the others still run.
    const heard = (this.listeners.get(channel) ?? []).map(async (listener) => {
      try {
        await listener(event, ...args)
      } catch (error) {
        console.error(`[ipc] listener of '${channel}' failed:`, error)
      }
    })
    await Promise.all(heard)
    // If several listeners set it, the last assignment in time wins.
    return event.returnValue
  }
}
