import { spawn, type ChildProcess } from 'node:child_process'
import type { Readable, Writable } from 'node:stream'
import type { Rectangle } from '../runtime'
import { DevTools } from './devTools'
import { ORIGIN, type LoopbackServer, type Opening } from './server'

const SWITCHES = [
  '--no-first-run',
  '--no-default-browser-check',
  '--no-service-autorun',
  '--hide-crash-restore-bubble',
  '--disable-extensions',
  '--disable-sync',
  '--disable-component-update',
  '--disable-background-networking',
  '--disable-features=Translate,MediaRouter,AutofillServerCommunication,GlobalMediaControls',
  // An editor works on while another window is in front of it.
  '--disable-background-timer-throttling',
  '--disable-backgrounding-occluded-windows',
  '--disable-renderer-backgrounding',
  // The profile holds no passwords: never ask for the system's key ring.
  '--password-store=basic',
  '--use-mock-keychain',
  // A page opens no windows of its own.
  '--block-new-web-contents',
]

export interface BrowserOptions {
  executable: string
  /** The browser's own folder inside the program's profile. */
  folder: string
  headless: boolean
  /** As the core asked for them. */
  switches: string[]
}

/** A page's target in the browser, and the DevTools session that commands it. */
export interface Target {
  id: string
  session: string
  /** Where the window waits for its page. */
  opening: Opening
}

export interface BrowserEvents {
  started(devTools: DevTools): void
  /** The page's process has ended; the window still stands. */
  crashed(targetId: string, reason: string, exitCode: number): void
  closed(targetId: string): void
  /** The whole browser has ended, with every window that was still open. */
  exited(): void
}

function giveUp(reason: string): never {
  console.error(`Velmora cannot start the browser that shows its windows: ${reason}`)
  process.exit(1)
}

/** The running browser: one process for all windows, started with the first. */
export class Browser {
  private process: ChildProcess | undefined
  private connection: DevTools | undefined
  private failedStarts = 0
  /** Opened before anybody has asked for it. */
  private spare: Promise<Target> | undefined
  private readonly awaited = new Map<string, (targetId: string) => void>()

  constructor(
    /** Read when a window opens: the profile is settled only after the program's first steps. */
    private readonly options: () => BrowserOptions,
    private readonly server: LoopbackServer,
    private readonly events: BrowserEvents,
  ) {}

  get devTools(): DevTools {
    if (!this.connection) throw new Error('The browser is not running')
    return this.connection
  }

  /** Starts with a window that the next caller of `openWindow` gets. */
  openAhead(place: Partial<Rectangle>): void {
    this.spare = this.openWindow(place)
    // Whoever takes the window hears of it.
    this.spare.catch(() => {})
  }

  /** Opens an application window that waits for its page. */
  async openWindow(place: Partial<Rectangle>): Promise<Target> {
    const { spare } = this
    this.spare = undefined
    if (spare) return spare
    const opening = this.server.createOpening()
    const url = opening.address
    const created = new Promise<string>((resolve) => this.awaited.set(url, resolve))
    if (!this.process) this.start(url, place)
    else if (this.options().headless)
      await this.devTools.send('Target.createTarget', { url, newWindow: true })
    // A further launch on the same folder hands its window over to the running browser.
    else spawn(this.options().executable, this.arguments(url, place), { stdio: 'ignore' })
    const id = await created
    this.awaited.delete(url)
    const { sessionId } = await this.devTools.send('Target.attachToTarget', { targetId: id, flatten: true })
    return { id, session: sessionId, opening }
  }

  async quit(): Promise<void> {
    const running = this.process
    if (!running || running.exitCode !== null) return
    const exited = new Promise((resolve) => running.once('exit', resolve))
    void this.connection?.send('Browser.close').catch(() => {})
    const patience = setTimeout(() => running.kill('SIGKILL'), 3000)
    await exited
    clearTimeout(patience)
  }

  /** At once and with every process it started, for the end of this one. */
  kill(): void {
    const { pid, exitCode } = this.process ?? {}
    if (pid === undefined || exitCode !== null) return
    try {
      process.kill(process.platform === 'win32' ? pid : -pid, 'SIGKILL')
    } catch {
      // It has ended by itself.
    }
  }

  private arguments(url: string, { x, y, width, height }: Partial<Rectangle>): string[] {
    const { folder, headless, switches } = this.options()
    return [
      ...SWITCHES,
      `--user-data-dir=${folder}`,
      // Cookies know no ports: whoever listens on another one under this name would be sent the token.
      `--host-resolver-rules=MAP velmora.localhost:80 127.0.0.1:${this.server.port},MAP velmora.localhost ~NOTFOUND`,
      // Keeps away the bar that warns of rarely used switches such as the one above.
      '--test-type',
      // The administrator, as in a container, gets no sandbox.
      ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
      ...(headless ? ['--headless=new', '--hide-scrollbars=false', '--screen-info={1280x800}'] : []),
      ...(width && height
        ? [`--window-size=${width},${height}`]
        : headless
          ? ['--window-size=1280,800']
          : []),
      ...(x !== undefined && y !== undefined ? [`--window-position=${x},${y}`] : []),
      ...switches,
      `--app=${url}`,
    ]
  }

  private start(url: string, place: Partial<Rectangle>): void {
    const browser = spawn(
      this.options().executable,
      ['--remote-debugging-pipe', ...this.arguments(url, place)],
      // Its own chatter about the machine's services says nothing to the user.
      {
        stdio: ['ignore', 'ignore', process.env.VL_BROWSER_LOG ? 'inherit' : 'ignore', 'pipe', 'pipe'],
        // Out of reach of the terminal's Ctrl+C, which would close the windows unasked.
        detached: true,
      },
    )
    this.process = browser
    const devTools = new DevTools(browser.stdio[3] as Writable, browser.stdio[4] as Readable)
    this.connection = devTools
    this.events.started(devTools)
    browser.on('error', () =>
      giveUp(`"${browser.spawnfile}" cannot be run. Install Chromium, or name a browser with VL_BROWSER.`),
    )
    browser.on('close', () => {
      this.process = undefined
      this.connection = undefined
      if (this.awaited.has(url)) this.startAgain(url, place)
      else this.events.exited()
    })

    const announce = ({ targetInfo: { url, targetId } }: { targetInfo: { url: string; targetId: string } }) =>
      this.awaited.get(url)?.(targetId)
    devTools.on('Target.targetCreated', (created) => {
      const { type, openerId, targetId } = created.targetInfo
      // Whatever a page has found to open a window with: a stranger must not stand on this profile.
      if (type === 'page' && openerId) void devTools.send('Target.closeTarget', { targetId }).catch(() => {})
      else announce(created)
    })
    devTools.on('Target.targetInfoChanged', announce)
    devTools.on('Target.targetDestroyed', ({ targetId }) => this.events.closed(targetId))
    devTools.on('Target.targetCrashed', ({ targetId, status, errorCode }) =>
      this.events.crashed(targetId, status, errorCode),
    )
    void devTools.send('Target.setDiscoverTargets', { discover: true }).catch(() => {})
    for (const name of ['clipboard-read', 'clipboard-write']) {
      const permission = { permission: { name }, setting: 'granted', origin: ORIGIN } as const
      void devTools.send('Browser.setPermission', permission).catch(() => {})
    }
  }

  /** The browser of a run that was killed may still hold the profile for a moment. */
  private startAgain(url: string, place: Partial<Rectangle>): void {
    if (++this.failedStarts > 20) giveUp('it ends at once; VL_BROWSER_LOG=1 shows what it says')
    setTimeout(() => this.start(url, place), 250)
  }
}
