import { randomBytes } from 'node:crypto'
import { EventEmitter } from 'node:events'
import type { WebSocket } from 'ws'
import { preventable } from '../preventable'
import type { WebContents, WebContentsEvents } from '../runtime'
import type { Browser, Target } from './browser'
import type { Command, Params, Result } from './devTools'
import type { PageIpc } from './ipc'
import { hostPacking } from './hostPacking'
import { ORIGIN, type LoopbackServer } from './server'
import { Connection, ConnectionClosed } from './wire/connection'
import {
  answerDesktop,
  askOver,
  isDesktopChannel,
  type Ask,
  type HostSide,
  type PageSide,
} from './wire/desktop'

/** How often a page is asked for a sign of life, and how many silent rounds mean that it hangs. */
const PING_MS = 3000
const SILENT_ROUNDS = 5

let lastId = 0

export interface PageSurroundings {
  browser: Browser
  server: LoopbackServer
  messages: PageIpc
  /** The script that runs in every document before the page's own. */
  preload: string
  isHeadless: boolean
  /** Developers have the browser's own tools. */
  isDevelopment: boolean
}

interface PageHooks {
  /** Answers the host's part in the page. */
  desktop: HostSide
  connected(): void
  hangChanged(hangs: boolean): void
}

/** One window's page: its document, its link to the core and its process. */
export class PageContents extends EventEmitter<WebContentsEvents> implements WebContents {
  readonly id = ++lastId
  /** Tells the server which page is speaking. */
  readonly key = randomBytes(16).toString('hex')
  target: Target | undefined
  hangs = false
  /** Set while the page has lost its window: brings both back. */
  reopen: (() => void) | undefined
  private url = ''
  private connection: Connection | undefined
  private unsent: [channel: string, args: unknown[]][] = []
  private waiting: (() => void)[] = []
  private silentRounds = 0
  private pinging = false
  private readonly heartbeat = setInterval(() => this.feelPulse(), PING_MS).unref()
  private destroyed = false

  constructor(
    private readonly around: PageSurroundings,
    private readonly hooks: PageHooks,
  ) {
    super()
  }

  /** Takes over an empty window: from here on it trusts this page only. */
  async attach(target: Target): Promise<void> {
    const { devTools } = this.around.browser
    this.target = target
    const { session } = target
    const { preload, isDevelopment } = this.around
    const introduction = { key: this.key, osPlatform: process.platform, isDevelopment }
    const source = `if (self === top) { self.velmoraPage = ${JSON.stringify(introduction)}; ${preload} }`
    await Promise.all([
      devTools.send('Page.enable', undefined, session),
      devTools.send('Network.setCookie', this.around.server.cookie, session),
      devTools.send('Page.addScriptToEvaluateOnNewDocument', { source }, session),
      // Documents are judged one by one: the page must not be led away from its origin.
      devTools.send('Fetch.enable', { patterns: [{ resourceType: 'Document' }] }, session),
    ])
  }

  async load(url: string): Promise<void> {
    this.url = url
    if (!this.target) throw new Error('The page has no window')
    const loaded = new Promise<void>((resolve) => this.once('did-finish-load', resolve))
    this.target.opening.lead(toServed(url))
    await loaded
  }

  loaded(): void {
    // A page that nobody has touched yet could not hold its window's close back.
    void this.command('Runtime.evaluate', { expression: '0', userGesture: true })
    this.emit('did-finish-load')
  }

  get isConnected(): boolean {
    return this.connection !== undefined
  }

  /** The page's process has ended, and with it every request between the two. */
  lose(reason: string, exitCode: number): void {
    this.connection?.close()
    this.connection = undefined
    this.emit('render-process-gone', preventable(), { reason, exitCode })
  }

  accept(socket: WebSocket): void {
    this.connection?.close()
    const connection = new Connection((frame) => socket.send(frame), hostPacking, {
      message: (channel, args) => this.hear(channel, args),
      request: (channel, args) =>
        isDesktopChannel(channel)
          ? answerDesktop(this.hooks.desktop, channel, args)
          : this.around.messages.request(this, channel, args),
    })
    socket.binaryType = 'nodebuffer'
    socket.on('message', (frame: Buffer<ArrayBuffer>) => connection.accept(frame))
    socket.on('close', () => {
      connection.close()
      if (this.connection === connection) this.connection = undefined
    })
    this.connection = connection
    for (const [channel, args] of this.unsent.splice(0)) connection.send(channel, ...args)
    this.hooks.connected()
    for (const resolve of this.waiting.splice(0)) resolve()
  }

  /** Resolves at once for a page with a living document, and for one that is gone for good. */
  whenConnected(): Promise<void> {
    return this.connection || this.destroyed
      ? Promise.resolve()
      : new Promise((resolve) => this.waiting.push(resolve))
  }

  ask: Ask<PageSide> = (member, ...args) =>
    this.connection
      ? askOver<PageSide>(this.connection)(member, ...args)
      : Promise.reject(new ConnectionClosed())

  send(channel: string, ...args: unknown[]): void {
    if (this.connection) this.connection.send(channel, ...args)
    else if (!this.destroyed) this.unsent.push([channel, args])
  }

  isDestroyed(): boolean {
    return this.destroyed
  }

  getURL(): string {
    return this.url
  }

  reload(): void {
    const { reopen } = this
    this.reopen = undefined
    if (reopen) reopen()
    else void this.command('Page.reload', {})
  }

  openDevTools(): void {
    void this.command('Target.openDevTools', { targetId: this.target?.id ?? '' })
  }

  forcefullyCrashRenderer(): void {
    void this.command('Page.crash')
  }

  async executeJavaScript(code: string): Promise<unknown> {
    const answer = await this.command('Runtime.evaluate', {
      expression: code,
      awaitPromise: true,
      returnByValue: true,
    })
    if (answer?.exceptionDetails) throw new Error(answer.exceptionDetails.exception?.description)
    return answer?.result.value
  }

  /** A command to this page alone; nothing when the page has no process or window to obey it. */
  async command<K extends Command>(method: K, params?: Params<K>): Promise<Result<K> | undefined> {
    if (!this.target) return undefined
    try {
      return await this.around.browser.devTools.send(method, params, this.target.session)
    } catch {
      return undefined
    }
  }

  end(): void {
    if (this.destroyed) return
    this.destroyed = true
    clearInterval(this.heartbeat)
    this.connection?.close()
    this.connection = undefined
    for (const resolve of this.waiting.splice(0)) resolve()
    this.emit('destroyed')
  }

  private hear(channel: string, args: unknown[]): void {
    if (!isDesktopChannel(channel)) this.around.messages.tell(this, channel, args)
  }

  private feelPulse(): void {
    if (!this.connection) return
    if (this.pinging) {
      this.silentRounds++
      if (this.silentRounds === SILENT_ROUNDS) this.setHangs(true)
      return
    }
    this.pinging = true
    const settled = () => {
      this.pinging = false
      this.silentRounds = 0
      this.setHangs(false)
    }
    this.ask('ping').then(settled, settled)
  }

  private setHangs(hangs: boolean): void {
    if (this.hangs === hangs) return
    this.hangs = hangs
    this.hooks.hangChanged(hangs)
  }
}

/** The core speaks of `app://bundle/…`; the browser finds the same path on the fixed origin. */
const toServed = (url: string): string => url.replace(/^app:\/\/[^/]*/, ORIGIN)
