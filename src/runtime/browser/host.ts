/*
 * Builds the program's runtime on top of a separately running browser and wires its parts
 * together. Pages reach the program through the loopback server, which finds their window by page
 * key; the browser's own notices arrive over DevTools and are matched to windows by target. Many
 * callbacks name constants declared further down, so they must not run before `createHost` has
 * passed those lines. The server has to listen before the application object is built, because the
 * instance lock is given its port.
 */
import { EventEmitter } from 'node:events'
import { readFileSync } from 'node:fs'
import { homedir } from 'node:os'
import { basename, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { builtPart } from '@/configs/organizerSuite'
import { preventable } from '../preventable'
import type { Preventable, Runtime } from '../runtime'
import { BrowserApp } from './app'
import { AppWindow, type WindowHooks } from './appWindow'
import { ApplicationMenu } from './applicationMenu'
import { Browser } from './browser'
import { PageClipboard } from './clipboard'
import { Dialogs } from './dialogs'
import { folderRequests } from './folders'
import { InstanceLock } from './instanceLock'
import { PageIpc } from './ipc'
import { guardRequests, watchPages } from './pageEvents'
import type { PageSurroundings } from './pageContents'
import { LoopbackServer, ORIGIN } from './server'
import { KeyringSecrets, shell } from './system'
import { Theme } from './theme'
import { FeedUpdater } from './updater'
import { WindowList, windowConstructor } from './windowList'
import { decodeFrame, encodeFrame } from './wire/frame'

/** A page that holds nothing but a message box. */
const BOX_PATH = '/desktop/box'
const BOX_PAGE = '<!doctype html><html lang="en"><meta charset="utf-8"><title>Velmora</title></html>'

/**
 * Two levels above this module's folder: `/a/b/c/host.js` gives `/a/`. The package file and the
 * preload script are read from there.
 */
const root = fileURLToPath(new URL('../..', import.meta.url))

const executable = process.env.VL_BROWSER ?? 'chromium'

/** The browser's own folder lies in the profile; a browser from a snap may only write in its own. */
function browserFolder(profile: string): string {
  // `/snap/bin/chromium` with the profile `/home/me/.velmora` gives
  // `snap/chromium/common/velmora-home-me-.velmora` in the home folder. The profile's path is part
  // of the name, so that two profiles do not share one browser folder.
  const isSnap = executable.startsWith('/snap/')
  return isSnap
    ? join(homedir(), 'snap', basename(executable), 'common', `velmora${profile.replaceAll('/', '-')}`)
    : join(profile, 'browser')
}

function hasDisplay(): boolean {
  // Only Linux is asked for a display server, X or Wayland; other systems count as having a
  // display.
  return process.platform !== 'linux' || Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY)
}

/** Tells when the system wants the program to end, as at a logout or Ctrl+C. */
class EndSignals extends EventEmitter<{ shutdown: [event: Preventable] }> {
  /**
   * Also read when the application shuts down, to tell an end signal from an ordinary quit.
   */
  hasCome = false

  constructor() {
    super()
    for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, () => this.tell())
  }

  private tell(): void {
    const event = preventable()
    // Only the first signal is announced, so only then can a listener prevent the exit and take
    // time to close. The event of a second signal reaches nobody, stays unprevented and ends the
    // process.
    if (!this.hasCome) this.emit('shutdown', event)
    this.hasCome = true
    // Whoever presses Ctrl+C twice has waited long enough.
    if (!event.prevented) process.exit(130)
  }
}

/** Opens a window for a message box alone: it has no menu, and its end ends nothing. */
function openBoxWindow(
  windows: WindowList,
  around: PageSurroundings,
  hooks: Pick<WindowHooks, 'desktop' | 'connected'>,
): AppWindow {
  // Undefined when no window is open; the box then gets a size but no position.
  const behind = (windows.focused ?? windows.all[0])?.getBounds()
  const size = { width: 520, height: 240 }
  // Centred across and a third of the way down: over a window of 1280 by 800 at 0,0 the box lands
  // at x 380 and y 187.
  const place = behind && {
    x: Math.round(behind.x + (behind.width - size.width) / 2),
    y: Math.round(behind.y + (behind.height - size.height) / 3),
  }
  const window = new AppWindow({ ...size, ...place }, around, {
    ...hooks,
    // These two stand after the spread and so win over hooks handed in. The box reports no focus,
    // and its closing does not lead to `lastWindowClosed`.
    focused: () => {},
    closed: (box) => windows.removeBox(box),
  })
  // A dialog that stands alone waits for the next page when its page is lost, and nothing here
  // would load one into this window.
  window.webContents.once('render-process-gone', () => window.destroy())
  windows.addBox(window)
  void window.loadURL(ORIGIN + BOX_PATH)
  return window
}

/** The desktop as an installed browser's application windows give it. */
export async function createHost(): Promise<{ runtime: Runtime; becomeReady(): void }> {
  const { version } = JSON.parse(readFileSync(join(root, 'package.json'), 'utf8')) as { version: string }
  const windows = new WindowList()
  const messages = new PageIpc()
  const lock = new InstanceLock()
  let isEnding = false
  // Filled through `runtime.protocol`. A scheme registered twice keeps the later handler, and
  // `servePage` looks only for `app`.
  const schemes = new Map<string, (request: Request) => Response | Promise<Response>>()

  const server = new LoopbackServer({
    async servePage(path) {
      if (path === BOX_PATH) return new Response(BOX_PAGE, { headers: { 'Content-Type': 'text/html' } })
      const handler = schemes.get('app')
      return handler ? handler(new Request(`app://bundle${path}`)) : new Response(null, { status: 404 })
    },
    async answerSync(pageKey, frame) {
      const sender = windows.withPageKey(pageKey)?.webContents
      const [channel, args] = decodeFrame(frame) as [string, unknown[]]
      // With an unknown page key nothing is delivered, and the answer is an encoded undefined.
      return encodeFrame(sender && (await messages.tell(sender, channel, args)))
    },
    connectPage(pageKey, socket) {
      const page = windows.withPageKey(pageKey)?.webContents
      page?.accept(socket)
      // False tells the server that no window belongs to this key.
      return page !== undefined
    },
    takeLaunch(launch) {
      // A program that is shutting down must not promise a window to a further launch.
      if (isEnding) return false
      const { argv, workingFolder } = launch as { argv: string[]; workingFolder: string }
      // This program may be starting itself.
      void app.whenReady().then(() => app.emit('second-instance', preventable(), argv, workingFolder))
      return true
    },
  })
  await server.listen()

  const app: BrowserApp = new BrowserApp(root, version, {
    // The last argument has the shape that `takeLaunch` unpacks: the command line and the folder
    // it was given in.
    lock: (profile) =>
      lock.acquire(
        profile,
        { port: server.port, cookie: `${server.cookie.name}=${server.token}`, key: server.launchKey },
        { argv: process.argv, workingFolder: process.cwd() },
      ),
    closeWindows: () => windows.all.forEach((window) => window.close()),
    hasWindows: () => windows.all.length > 0,
    shutDown() {
      // Set before the browser quits, so that launches arriving during the wait are already turned
      // away. After an end signal the browser is not asked to quit; the exit handler below kills
      // it.
      isEnding = true
      // Its windows would ask about unsaved changes.
      return powerMonitor.hasCome ? Promise.resolve() : browser.quit()
    },
  })

  const isHeadless = app.commandLine.hasSwitch('headless') || !hasDisplay()
  const tellHeadless = () => console.log('Velmora runs without a window here. Ctrl+C ends it.')
  if (isHeadless) void app.whenReady().then(tellHeadless)
  const browser = new Browser(
    () => ({
      executable,
      folder: browserFolder(app.getPath('userData')),
      headless: isHeadless,
      switches: app.commandLine.added,
    }),
    server,
    {
      // Runs for each start of the browser, since a new start brings a new connection without
      // listeners.
      started: (devTools) => {
        watchPages(devTools, windows, app)
        guardRequests(devTools, windows)
      },
      // A target that belongs to no window is passed over, here and in `closed`.
      crashed: (targetId, reason, exitCode) =>
        windows.withTarget(targetId)?.webContents.lose(reason, exitCode),
      closed: (targetId) => windows.withTarget(targetId)?.end(),
      // One browser process serves all windows, so its end concerns each of them.
      exited: () => {
        for (const window of windows.all) window.browserEnded()
      },
    },
  )

  const theme = new Theme(windows)
  const menu = new ApplicationMenu(windows, () => app.quit())
  // Shared by all windows, message boxes included. The preload script is read once, so a changed
  // file counts only after a restart.
  const around: PageSurroundings = {
    browser,
    server,
    messages,
    preload: readFileSync(join(root, builtPart('preload'), 'preload.js'), 'utf8'),
    isHeadless,
    isDevelopment: app.commandLine.hasSwitch('development'),
  }
  const hooks: WindowHooks = {
    // The translator is looked up at each call. Passing `dialog.translate` itself would tie a
    // window to the one in force when its requests were set up.
    desktop: (window) => ({
      ...folderRequests((...text) => dialog.translate(...text)),
      themeChanged: (colors) => theme.report(colors),
      clickMenu: (key) => menu.click(window, key),
    }),
    connected(window) {
      theme.applyTo(window)
      menu.showOn(window)
    },
    focused(window) {
      windows.setFocused(window)
      app.emit('browser-window-focus', preventable(), window)
    },
    closed(window) {
      // Must come before the count, or the last window would still count itself and its end would
      // go unnoticed.
      windows.remove(window)
      if (windows.all.length === 0) app.lastWindowClosed()
    },
  }
  const powerMonitor = new EndSignals()
  // Node waits for nothing asynchronous in an exit handler, so both steps have to finish at once.
  // The browser goes first, because the lock stands for the profile it works on.
  process.on('exit', () => {
    // Killed rather than closed: a window that closes gives up its auto-save.
    browser.kill()
    lock.release()
  })

  const dialog = new Dialogs(windows, () =>
    openBoxWindow(windows, around, { desktop: hooks.desktop, connected: (box) => theme.applyTo(box) }),
  )
  const runtime: Runtime = {
    app,
    BrowserWindow: windowConstructor(windows, around, hooks),
    Menu: menu.Menu,
    dialog,
    clipboard: new PageClipboard(windows),
    nativeTheme: theme,
    powerMonitor,
    ipcMain: messages,
    protocol: { handle: (scheme, handler) => void schemes.set(scheme, handler) },
    shell,
    secrets: new KeyringSecrets(() => app.getPath('userData')),
    autoUpdater: new FeedUpdater(app),
    crashReporter: {
      start: () => app.commandLine.appendSwitch('crash-dumps-dir', app.getPath('crashDumps')),
    },
    // Boxes and menus share one translator, so both change language together.
    setTranslator: (translate) => (dialog.translate = menu.translate = translate),
    openAhead: (place) => browser.openAhead(place),
  }
  // Readiness is left to the caller, who can set up the runtime first; launches handed over
  // earlier wait for it.
  return { runtime, becomeReady: () => app.becomeReady() }
}
