import type { CoreMessages } from '@/api/channels'
import { platform } from '@/api/platformAPI'

type Listener = (...args: unknown[]) => unknown

const listeners = new Map<keyof CoreMessages, Listener>()

/** What a page does on a message of the core. Long work answers with a promise. */
export function onCoreMessage<K extends keyof CoreMessages>(
  channel: K,
  listener: (...args: CoreMessages[K]) => unknown,
): void {
  listeners.set(channel, listener as Listener)
  // What goes wrong is told where it happens; here is nobody left to tell.
  platform.ipc.on(channel, (...args) => void obey(channel, ...args).catch(() => undefined))
}

/** Does what the message asks, and rejects where that fails. */
export async function obey<K extends keyof CoreMessages>(
  channel: K,
  ...args: CoreMessages[K]
): Promise<unknown> {
  const listener = listeners.get(channel)
  if (!listener) throw new Error(`Nothing here answers "${channel}"`)
  return listener(...args)
}
