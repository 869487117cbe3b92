import type { CoreMessages } from '@/api/channels'
import type { BrowserWindow, Runtime } from '@/runtime/runtime'

/** The focused window, else the first one; it may be hidden. */
export function getCurrentWindow({ BrowserWindow }: Runtime): BrowserWindow | null {
  return BrowserWindow.getFocusedWindow() ?? BrowserWindow.getAllWindows()[0] ?? null
}

/** Sends a message to the current window's page; without a window nothing happens. */
export function sendToRenderer<K extends keyof CoreMessages>(
  runtime: Runtime,
  channel: K,
  ...args: CoreMessages[K]
): void {
  getCurrentWindow(runtime)?.webContents.send(channel, ...args)
}

export function sendToEveryPage<K extends keyof CoreMessages>(
  { BrowserWindow }: Runtime,
  channel: K,
  ...args: CoreMessages[K]
): void {
  for (const { webContents } of BrowserWindow.getAllWindows()) webContents.send(channel, ...args)
}

/** Brings a window to the front; false when it is gone. */
export function revealWindow(window: BrowserWindow | null): boolean {
  if (!window || window.isDestroyed()) return false
  if (window.isMinimized()) window.restore()
  // Showing a visible window takes the focus from a sheet that it owns on macOS.
  if (!window.isVisible()) window.show()
  window.focus()
  return true
}
