/*
 * Keeps the open windows, the message boxes and the window last focused, and makes a window class
 * bound to that list. A window of this class enters the list when it is constructed; taking it out
 * is up to whoever calls `remove`. Message boxes are kept apart: `all` and the static look-ups
 * pass over them, while the look-ups by target, session or page key find them too.
 */
import type { BrowserWindow, BrowserWindowConstructor, BrowserWindowOptions, WebContents } from '../runtime'
import { AppWindow, type WindowHooks } from './appWindow'
import type { PageSurroundings } from './pageContents'

/** Every open window, and which one has the focus. */
export class WindowList {
  private readonly windows: AppWindow[] = []
  /** Windows that hold only a message box. */
  private readonly boxes = new Set<AppWindow>()
  /**
   * The last window that reported the focus. It is not cleared when the focus is lost, so
   * `focused` asks the window itself before naming it.
   */
  private focusedWindow: AppWindow | null = null

  get all(): AppWindow[] {
    // A copy, so a caller can close windows while it loops, although `remove` shortens the inner
    // array.
    return [...this.windows]
  }

  get focused(): AppWindow | null {
    return this.focusedWindow?.isFocused() ? this.focusedWindow : null
  }

  add(window: AppWindow): void {
    this.windows.push(window)
  }

  remove(window: AppWindow): void {
    this.windows.splice(this.windows.indexOf(window), 1)
  }

  addBox(window: AppWindow): void {
    this.boxes.add(window)
  }

  removeBox(window: AppWindow): void {
    this.boxes.delete(window)
  }

  /** A window that gains the focus takes it from the one before, whose own notice may come later. */
  setFocused(window: AppWindow): void {
    this.focusedWindow = window
  }

  private find(matches: (window: AppWindow) => boolean): AppWindow | undefined {
    return [...this.windows, ...this.boxes].find(matches)
  }

  withTarget(id: string): AppWindow | undefined {
    return this.find(({ webContents }) => webContents.target?.id === id)
  }

  withSession(session: string | undefined): AppWindow | undefined {
    return this.find(({ webContents }) => webContents.target?.session === session)
  }

  withPageKey(key: string): AppWindow | undefined {
    return this.find(({ webContents }) => webContents.key === key)
  }
}

/** The core's way to make and find windows. */
export function windowConstructor(
  list: WindowList,
  around: PageSurroundings,
  hooks: WindowHooks,
): BrowserWindowConstructor {
  // The static members need the list without an instance, so each call makes a class that closes
  // over its own.
  return class EditorWindow extends AppWindow {
    constructor(options: BrowserWindowOptions) {
      super(options, around, hooks)
      list.add(this)
    }
    static getAllWindows(): BrowserWindow[] {
      // A destroyed window stays in the list until `remove` is called for it.
      return list.all.filter((window) => !window.isDestroyed())
    }
    static getFocusedWindow(): BrowserWindow | null {
      return list.focused
    }
    static fromWebContents(contents: WebContents): BrowserWindow | null {
      return list.all.find(({ webContents }) => webContents === contents) ?? null
    }
    static fromId(id: number): BrowserWindow | null {
      return list.all.find((window) => window.id === id) ?? null
    }
  }
}
