/*
 * Builds a runtime in memory whose parts record what the core does and let a test play the user,
 * the pages and the system. What a page sends through its `port` reaches the handlers and
 * listeners that the core registered on the shared FakeMessages; what the core sends to a page is
 * recorded there and passed to the page's subscribers. Windows share one array, which they join
 * when constructed and leave when destroyed. Much of the rest only answers with fixed values or
 * does nothing.
 */
import { EventEmitter } from 'node:events'
import type { BridgePort } from '@/api/bridge'
import type { CoreMessages, PageMessages } from '@/api/channels'
import type { ClipboardContent, MessageBoxResult } from '@/api/platformAPI'
import { preventable } from './preventable'
import type {
  App,
  AppEvents,
  BrowserWindow,
  BrowserWindowEvents,
  BrowserWindowOptions,
  FolderName,
  IpcEvent,
  MessageBoxOptions,
  Preventable,
  Rectangle,
  Runtime,
  WebContents,
  WebContentsEvents,
} from './runtime'

// A desktop in memory, for tests of the core: pages and windows are driven by the test.

type Listener = (event: IpcEvent, ...args: unknown[]) => unknown

/**
 * A channel has at most one handler, whose result is the answer, and a later one replaces it.
 * Listeners can be many; they answer, if at all, through the event's `returnValue`.
 */
class FakeMessages {
  readonly handlers = new Map<string, Listener>()
  readonly listeners = new EventEmitter()
  handle = (channel: string, handler: Listener) => void this.handlers.set(channel, handler)
  on = (channel: string, listener: Listener) => void this.listeners.on(channel, listener)
  removeListener = (channel: string, listener: Listener) => void this.listeners.off(channel, listener)
}

/**
 * Page ids begin at 101 and window ids at 1, so in a test with few windows one is not taken for
 * the other.
 */
let lastPageId = 100

export class FakePage extends EventEmitter<WebContentsEvents> implements WebContents {
  readonly id = ++lastPageId
  reloads = 0
  private readonly sent: [channel: string, args: unknown[]][] = []
  private readonly subscriptions = new EventEmitter()

  constructor(private readonly messages: FakeMessages) {
    super()
  }

  send(channel: string, ...args: unknown[]): void {
    // Recorded as well as emitted, so `received` also finds messages sent before anything had
    // subscribed.
    this.sent.push([channel, args])
    this.subscriptions.emit(channel, ...args)
  }
  isDestroyed = () => false
  getURL = () => ''
  reload(): void {
    this.reloads++
    // Both events are emitted before `reload` returns, so a test need not wait for the new page.
    this.emit('did-start-navigation', { url: '', isSameDocument: false, isMainFrame: true })
    this.emit('did-finish-load')
  }
  forcefullyCrashRenderer(): void {
    this.crash('killed')
  }
  executeJavaScript = async () => undefined

  crash(reason: string): void {
    this.emit('render-process-gone', preventable(), { reason, exitCode: 9 })
  }

  /** What the core has sent on a channel, oldest first. */
  received<K extends keyof CoreMessages>(channel: K): CoreMessages[K][] {
    return this.sent.filter(([name]) => name === channel).map(([, args]) => args as CoreMessages[K])
  }

  /** Sends a one-way message to the core. */
  tell<K extends keyof PageMessages>(channel: K, ...args: PageMessages[K]): void {
    this.port.send(channel, ...args)
  }

  /** Asks as a blocked page does, with time for the answer. */
  askBlocking(channel: string, ...args: unknown[]): Promise<unknown> {
    return new Promise((resolve) => {
      // The promise resolves when a listener assigns `returnValue`, however late. If none does, it
      // stays open.
      const question = Object.defineProperty({ sender: this }, 'returnValue', { set: resolve })
      this.messages.listeners.emit(channel, question, ...args)
    })
  }

  /** The page's end of the bridge. */
  readonly port: BridgePort = {
    osPlatform: process.platform,
    // A channel without a handler gives undefined. As the function is async, a handler that throws
    // rejects the promise.
    invoke: async (channel, ...args) =>
      this.messages.handlers.get(channel)?.({ sender: this, returnValue: undefined }, ...args),
    sendSync: (channel, ...args) => {
      const question: IpcEvent = { sender: this, returnValue: undefined }
      this.messages.listeners.emit(channel, question, ...args)
      // Read straight after the listeners have run, so only an answer given synchronously counts;
      // `askBlocking` waits for later ones.
      return question.returnValue
    },
    send: (channel, ...args) =>
      void this.messages.listeners.emit(channel, { sender: this, returnValue: undefined }, ...args),
    on: (channel, listener) => {
      this.subscriptions.on(channel, listener)
      return () => void this.subscriptions.off(channel, listener)
    },
  }
}

/**
 * A window that is only a set of fields. Showing, minimizing and maximizing change a flag and emit
 * nothing, so a test emits the events it needs; `focus` emits its event, but `isFocused` stays
 * false.
 */
export class FakeWindow extends EventEmitter<BrowserWindowEvents> implements BrowserWindow {
  readonly id: number
  readonly webContents: FakePage
  title: string
  bounds: Rectangle
  visible: boolean
  maximized = false
  minimized = false
  destroyed = false

  constructor(
    options: BrowserWindowOptions,
    messages: FakeMessages,
    private readonly windows: FakeWindow[],
  ) {
    super()
    // `push` returns the new length, so the first window of a runtime gets the id 1.
    this.id = windows.push(this)
    this.webContents = new FakePage(messages)
    this.title = options.title ?? ''
    this.visible = options.show ?? true
    // The options come last and win: with only a width of 1200, the window is 1200 by 600 at 0, 0.
    this.bounds = { x: 0, y: 0, width: 800, height: 600, ...options }
  }

  loadURL = async () => undefined
  show = () => void (this.visible = true)
  hide = () => void (this.visible = false)
  focus = () => void this.emit('focus')
  minimize = () => void (this.minimized = true)
  restore = () => void (this.minimized = false)
  maximize = () => void (this.maximized = true)
  setFullScreen = () => undefined
  isVisible = () => this.visible
  isFocused = () => false
  isMinimized = () => this.minimized
  isMaximized = () => this.maximized
  isDestroyed = () => this.destroyed
  getBounds = () => this.bounds
  getTitle = () => this.title
  setTitle = (title: string) => void (this.title = title)
  setProgressBar = () => undefined
  capturePage = async () => 'data:image/png;base64,'

  close(): void {
    const event = preventable()
    this.emit('close', event)
    // A listener can keep the window open by preventing the event. `destroy` called directly does
    // not ask.
    if (!event.prevented) this.destroy()
  }
  destroy(): void {
    this.destroyed = true
    this.windows.splice(this.windows.indexOf(this), 1)
    // Emitted last, so listeners already find the window destroyed and gone from the list.
    this.emit('closed')
  }
}

class FakeApp extends EventEmitter<AppEvents> implements App {
  readonly isPackaged = false
  /**
   * Kept as "name=value", with an empty value where none is given. The equals sign ends the name,
   * so "lang" does not match "language=de"; for "lang=de" the value is cut out from position 5.
   */
  readonly switches: string[] = []
  readonly commandLine = {
    appendSwitch: (name: string, value = '') => void this.switches.push(`${name}=${value}`),
    hasSwitch: (name: string) => this.switches.some((text) => text.startsWith(`${name}=`)),
    getSwitchValue: (name: string) =>
      this.switches.find((text) => text.startsWith(`${name}=`))?.slice(name.length + 1) ?? '',
  }
  /** Whether the profile is free. */
  isFirst = true
  ended = false
  exitCode: number | undefined
  private readonly folders: Record<string, string>

  constructor(
    folder: string,
    readonly resourcesPath: string,
  ) {
    super()
    // These names share one folder. For other names `getPath` throws until `setPath` has given
    // them one.
    this.folders = { userData: folder, home: folder, temp: folder, crashDumps: folder }
  }

  whenReady = async () => undefined
  getName = () => 'Velmora'
  getVersion = () => '1.2.3'
  getLocale = () => 'en'
  /**
   * Unless a test names a resources folder, this is the profile's folder too, so an updater under
   * test works on the folder given to `createFakeRuntime`.
   */
  getAppPath = () => this.resourcesPath
  getPath(name: string): string {
    const folder = this.folders[name]
    if (!folder) throw new Error(`Failed to get '${name}' path`)
    return folder
  }
  setPath = (name: FolderName, path: string) => void (this.folders[name] = path)
  requestSingleInstanceLock = () => this.isFirst
  setAppUserModelId = () => undefined
  addRecentDocument = () => undefined
  clearRecentDocuments = () => undefined
  /**
   * Leaves `exitCode` undefined, by which a test can tell it from `exit`.
   */
  quit = () => void (this.ended = true)
  exit(code = 0): void {
    this.ended = true
    // The first code stays, even if `exit` is called again.
    this.exitCode ??= code
  }
  relaunch = () => undefined
}

class FakeDialogs {
  /** Message boxes shown so far. */
  readonly boxes: MessageBoxOptions[] = []
  /** Answers the next message box; without one it stays open until it is withdrawn. */
  respond: (response: number) => void = () => undefined
  /**
   * What the file dialogs answer at once; an empty list means that the user cancelled.
   */
  chosenFiles: string[] = []

  showMessageBox = (_: unknown, options: MessageBoxOptions) => {
    this.boxes.push(options)
    return new Promise<MessageBoxResult>((resolve) => {
      // Each new box replaces this function, so a test answers the box shown last. A promise
      // settles once, so a second answer to the same box changes nothing.
      this.respond = (response) => resolve({ response, checkboxChecked: false })
      options.signal?.addEventListener('abort', () => this.respond(options.cancelId ?? 0))
    })
  }
  showErrorBox = async () => undefined
  showOpenDialog = async () => ({ canceled: this.chosenFiles.length === 0, filePaths: this.chosenFiles })
  showSaveDialog = async () => ({
    canceled: this.chosenFiles.length === 0,
    filePath: this.chosenFiles[0] ?? '',
  })
}

/**
 * `write` replaces the whole content, so a format missing from the new one reads as empty
 * afterwards. Buffers of custom formats live in a map of their own, which neither `write` nor
 * `clear` touches.
 */
function fakeClipboard(): Runtime['clipboard'] {
  let content: ClipboardContent = {}
  const custom = new Map<string, Uint8Array>()
  return {
    readText: async () => content.text ?? '',
    readHTML: async () => content.html ?? '',
    readRTF: async () => content.rtf ?? '',
    readImage: async () => content.image ?? '',
    readBuffer: async (format) => custom.get(format) ?? new Uint8Array(),
    availableFormats: async () => Object.keys(content),
    write: async (next) => void (content = next),
    writeBuffer: async (format, data) => void custom.set(format, data),
    clear: async () => void (content = {}),
  }
}

/**
 * Under "system" the colours count as light. Assigning `themeSource` emits nothing; a test emits
 * `updated` itself.
 */
class FakeTheme extends EventEmitter<{ updated: [] }> {
  themeSource: 'system' | 'light' | 'dark' = 'system'
  shouldUseHighContrastColors = false
  shouldUseInvertedColorScheme = false
  get shouldUseDarkColors() {
    return this.themeSource === 'dark'
  }
}

/** `folder` stands for the profile and the user's other folders. */
export function createFakeRuntime(folder: string, resourcesPath = folder) {
  // The one object that all pages and `ipcMain` share; through it a page's port reaches what the
  // core has registered.
  const messages = new FakeMessages()
  const windows: FakeWindow[] = []
  const secrets = new Map<string, string>()
  const opened: string[] = []

  // Binds the messages and the window list, so that the core can construct a window from its
  // options alone.
  class Window extends FakeWindow {
    constructor(options: BrowserWindowOptions) {
      super(options, messages, windows)
    }
    /**
     * A copy, since `destroy` takes windows out of the array while a caller may be looping.
     */
    static getAllWindows = () => [...windows]
    static getFocusedWindow = () => null
    static fromWebContents = (page: WebContents) =>
      windows.find((window) => window.webContents === page) ?? null
    static fromId = (id: number) => windows.find((window) => window.id === id) ?? null
  }

  // `satisfies` checks the object against Runtime but keeps the fakes' own types, so a test can
  // still reach members such as `isFirst` or `chosenFiles`.
  const runtime = {
    app: new FakeApp(folder, resourcesPath),
    BrowserWindow: Window,
    Menu: {
      buildFromTemplate: () => ({ items: [], getMenuItemById: () => null }),
      setApplicationMenu: () => undefined,
      getApplicationMenu: () => null,
    },
    dialog: new FakeDialogs(),
    clipboard: fakeClipboard(),
    nativeTheme: new FakeTheme(),
    powerMonitor: new EventEmitter<{ shutdown: [event: Preventable] }>(),
    ipcMain: messages,
    protocol: { handle: () => undefined },
    shell: {
      // Nothing is opened; the address is only noted for the test.
      openExternal: async (url: string) => void opened.push(url),
      openPath: async () => '',
    },
    secrets: {
      get: async (name: string) => secrets.get(name) ?? null,
      // `Map.set` returns the map, so `has` gives true and storing a secret reports success.
      set: async (name: string, secret: string) => secrets.set(name, secret).has(name),
      delete: async (name: string) => void secrets.delete(name),
    },
    autoUpdater: Object.assign(new EventEmitter(), {
      // The updater's methods do nothing, so a test plays an update by emitting its events here.
      checkForUpdates: () => undefined,
      downloadUpdate: () => undefined,
      quitAndInstall: () => undefined,
    }),
    crashReporter: { start: () => undefined },
  } satisfies Runtime
  // `windows` is the live array, so a test sees windows come and go.
  return { ...runtime, windows, opened }
}
