import { EventEmitter } from 'node:events'
import { Queue } from '@/utils/data/queue'
import { preventable } from '../preventable'
import type { BrowserWindow, BrowserWindowEvents, BrowserWindowOptions, Rectangle } from '../runtime'
import { PageContents, type PageSurroundings } from './pageContents'
import type { HostSide } from './wire/desktop'

type WindowState = 'normal' | 'minimized' | 'maximized' | 'fullscreen'

export interface WindowHooks {
  /** What this window's page may ask of the host. */
  desktop(window: AppWindow): Omit<HostSide, 'focusChanged' | 'placeChanged'>
  connected(window: AppWindow): void
  focused(window: AppWindow): void
  closed(window: AppWindow): void
}

let lastId = 0

/** An application window of the browser: no tabs, no address bar. */
export class AppWindow extends EventEmitter<BrowserWindowEvents> implements BrowserWindow {
  readonly id = ++lastId
  readonly webContents: PageContents
  private bounds: Rectangle
  private state: WindowState = 'normal'
  private title: string
  private focusedNow = false
  private destroyed = false
  /** Commands run in the order given, the first once the window is open. */
  private readonly steps = new Queue()
  private opening: Promise<void>

  constructor(
    options: BrowserWindowOptions,
    private readonly around: PageSurroundings,
    private readonly hooks: WindowHooks,
  ) {
    super()
    this.title = options.title ?? ''
    this.bounds = { x: 0, y: 0, width: 0, height: 0, ...options }
    this.webContents = new PageContents(around, {
      desktop: {
        ...hooks.desktop(this),
        focusChanged: (focused) => this.setFocused(focused),
        placeChanged: () => void this.readPlace(),
      },
      connected: () => {
        if (this.title) this.tellTitle()
        hooks.connected(this)
      },
      hangChanged: (hangs) => void this.emit(hangs ? 'unresponsive' : 'responsive'),
    })
    this.opening = this.steps.add(() => this.open(options))
  }

  private async open({ x, y, width, height }: BrowserWindowOptions): Promise<void> {
    const target = await this.around.browser.openWindow({ x, y, width, height })
    await this.webContents.attach(target)
    // The browser gives a further window the size of the last one.
    if (width && height) await this.place({ left: x, top: y, width, height })
    await this.readPlace()
  }

  private inTurn(step: () => Promise<unknown>): void {
    this.steps
      .add(() => (this.destroyed ? undefined : step()))
      .catch((error) => console.warn('[window] the browser refused a command:', error))
  }

  async loadURL(url: string): Promise<void> {
    await this.opening
    await this.webContents.load(url)
  }

  /** The whole browser has ended: to the core its pages have crashed, and a reload opens a new window. */
  browserEnded(): void {
    this.webContents.target = undefined
    this.webContents.reopen = () => {
      const { state } = this
      this.state = 'normal'
      this.opening = this.steps.add(() => this.open(this.bounds))
      this.setState(state)
      this.loadURL(this.webContents.getURL()).catch((error) =>
        console.error('[window] cannot reopen:', error),
      )
    }
    this.webContents.lose('killed', 1)
  }

  show(): void {
    if (this.state === 'minimized') this.restore()
  }

  /** A browser's window cannot vanish and return: out of the way is as far as it goes. */
  hide(): void {
    this.minimize()
  }

  focus(): void {
    this.inTurn(() => this.webContents.command('Page.bringToFront'))
    if (this.around.isHeadless) this.setFocused(true)
  }

  minimize(): void {
    this.setState('minimized')
  }

  restore(): void {
    this.setState('normal')
  }

  maximize(): void {
    this.setState('maximized')
  }

  setFullScreen(on: boolean): void {
    this.setState(on ? 'fullscreen' : 'normal')
  }

  toggleFullScreen(): void {
    this.setFullScreen(this.state !== 'fullscreen')
  }

  isVisible(): boolean {
    return !this.destroyed
  }

  isFocused(): boolean {
    return this.focusedNow
  }

  isMinimized(): boolean {
    return this.state === 'minimized'
  }

  isMaximized(): boolean {
    return this.state === 'maximized'
  }

  isDestroyed(): boolean {
    return this.destroyed
  }

  getBounds(): Rectangle {
    return { ...this.bounds }
  }

  getTitle(): string {
    return this.title
  }

  setTitle(title: string): void {
    this.title = title
    this.tellTitle()
  }

  /** Shown before the title: the task bar's own display is out of reach. */
  setProgressBar(progress: number): void {
    const percent = progress >= 0 ? `${Math.round(Math.min(progress, 1) * 100)}% ` : ''
    this.tellTitle(percent)
  }

  close(): void {
    const event = preventable()
    this.emit('close', event)
    // The page may still hold the close back, as it may when the user closes the window.
    if (!event.prevented) this.inTurn(() => this.webContents.command('Page.close'))
  }

  destroy(): void {
    const { target } = this.webContents
    if (target)
      void this.around.browser.devTools.send('Target.closeTarget', { targetId: target.id }).catch(() => {})
    this.end()
  }

  async capturePage(rect?: Rectangle): Promise<string> {
    const clip = rect ?? (await this.webContents.ask('contentArea'))
    const picture = await this.webContents.command('Page.captureScreenshot', {
      format: 'png',
      clip: { ...clip, scale: 1 },
    })
    if (!picture) throw new Error('The page could not be captured')
    return `data:image/png;base64,${picture.data}`
  }

  /** The window is gone from the screen. */
  end(): void {
    if (this.destroyed) return
    this.destroyed = true
    this.focusedNow = false
    this.webContents.end()
    this.emit('closed')
    this.hooks.closed(this)
  }

  private tellTitle(prefix = ''): void {
    this.webContents.ask('showTitle', prefix + this.title).catch(() => {
      // A page that is not there yet gets its title when it connects.
    })
  }

  private setFocused(focused: boolean): void {
    if (this.focusedNow === focused || this.destroyed) return
    this.focusedNow = focused
    if (focused) this.hooks.focused(this)
    this.emit(focused ? 'focus' : 'blur')
  }

  private async place(bounds: { left?: number; top?: number; width: number; height: number }): Promise<void> {
    const own = await this.browserWindow()
    if (own)
      await this.around.browser.devTools.send('Browser.setWindowBounds', { windowId: own.windowId, bounds })
  }

  private setState(state: WindowState): void {
    if (this.state === state) return
    this.state = state
    this.inTurn(async () => {
      const own = await this.browserWindow()
      if (!own) return
      const { windowId } = own
      const { devTools } = this.around.browser
      // From one special state to another the browser goes through the normal one only.
      await devTools.send('Browser.setWindowBounds', { windowId, bounds: { windowState: 'normal' } })
      if (state !== 'normal')
        await devTools.send('Browser.setWindowBounds', { windowId, bounds: { windowState: state } })
      // A window that has just opened reads its state in between.
      this.state = state
    })
  }

  /** The window as the browser knows it; nothing when it is gone. */
  private browserWindow() {
    const targetId = this.webContents.target?.id
    return this.webContents.command('Browser.getWindowForTarget', { targetId })
  }

  /** Asks the browser where the window stands, and tells whoever wants to know. */
  private async readPlace(): Promise<void> {
    const own = await this.browserWindow()
    if (!own || this.destroyed) return
    const { left = 0, top = 0, width = 0, height = 0, windowState = 'normal' } = own.bounds
    const before = this.bounds
    this.state = windowState
    this.bounds = { x: left, y: top, width, height }
    if (before.x !== left || before.y !== top) this.emit('move')
    if (before.width !== width || before.height !== height) this.emit('resize')
  }
}
