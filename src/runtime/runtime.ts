import type { ClipboardContent, FileFilter, MessageBoxRequest, MessageBoxResult } from '@/api/platformAPI'
import type { Translate } from '@/configs/i18n'
import type { Theme } from '@/configs/preferences'

/**
 * What the core asks of the desktop: windows, menus, dialogs and the other services of a desktop
 * runtime. Names and meanings are Electron's, so that a host on Electron hands most of them through.
 * Where a host may have to wait, the answer is a promise. Pictures travel as PNG data URLs.
 */
export interface Runtime {
  app: App
  BrowserWindow: BrowserWindowConstructor
  Menu: MenuConstructor
  dialog: Dialog
  clipboard: Clipboard
  nativeTheme: NativeTheme
  powerMonitor: PowerMonitor
  ipcMain: IpcMain
  protocol: Protocol
  shell: Shell
  secrets: Secrets
  autoUpdater: AutoUpdater
  crashReporter: CrashReporter
  /** For hosts that draw their dialogs themselves; native ones speak the system's language. */
  setTranslator?(translate: Translate): void
  /** Begins to open the first window while the core is still loading. */
  openAhead?(place: Partial<Rectangle>): void
}

/** Listeners by event name; the tuple holds what each listener receives. */
export interface Emitter<Events extends { [K in keyof Events]: unknown[] }> {
  on<K extends keyof Events & string>(event: K, listener: (...args: Events[K]) => void): this
  once<K extends keyof Events & string>(event: K, listener: (...args: Events[K]) => void): this
  removeListener<K extends keyof Events & string>(event: K, listener: (...args: Events[K]) => void): this
}

/** A notice that a listener can turn down, such as a window's close. */
export interface Preventable {
  preventDefault(): void
}

export interface AppEvents {
  /** Another launch on the same profile: its arguments and its working folder. */
  'second-instance': [event: Preventable, argv: string[], workingDirectory: string]
  'open-file': [event: Preventable, path: string]
  activate: [event: Preventable]
  'before-quit': [event: Preventable]
  /** Every window has closed and the program is about to end. */
  'will-quit': [event: Preventable]
  /** Without a listener the program quits. */
  'window-all-closed': []
  'browser-window-focus': [event: Preventable, window: BrowserWindow]
}

export type FolderName =
  | 'userData'
  | 'home'
  | 'appData'
  | 'temp'
  | 'downloads'
  | 'documents'
  | 'desktop'
  | 'pictures'
  | 'music'
  | 'videos'
  | 'logs'
  | 'crashDumps'

export interface App extends Emitter<AppEvents> {
  /** False in a run from the sources. */
  readonly isPackaged: boolean
  /** The folder of the files that come with the program: locales, workbook template. */
  readonly resourcesPath: string
  readonly commandLine: CommandLine
  /** macOS only. */
  readonly dock?: { setMenu(menu: Menu): void }
  whenReady(): Promise<void>
  getName(): string
  getVersion(): string
  getLocale(): string
  getAppPath(): string
  /** Throws for a name that the system does not know. */
  getPath(name: string): string
  setPath(name: FolderName, path: string): void
  /** False when the profile's lock is taken; the arguments have then reached the running instance. */
  requestSingleInstanceLock(): boolean
  setAppUserModelId(id: string): void
  addRecentDocument(path: string): void
  clearRecentDocuments(): void
  /** Closes every window, then ends the program; a window may refuse. */
  quit(): void
  /** Ends the program at once, asking nobody. */
  exit(code?: number): void
  /** Starts the program again once this instance has ended. */
  relaunch(): void
}

/** The switches of the launch, `--name=value`, and those added for the page engine before readiness. */
export interface CommandLine {
  appendSwitch(name: string, value?: string): void
  hasSwitch(name: string): boolean
  /** The empty text when the switch is absent. */
  getSwitchValue(name: string): string
}

export interface Rectangle {
  x: number
  y: number
  width: number
  height: number
}

/** Every host keeps the bridge apart from the page's network, never checks spelling and never slows timers. */
export interface BrowserWindowOptions extends Partial<Rectangle> {
  title?: string
  /** Default true. */
  show?: boolean
}

export interface BrowserWindowConstructor {
  new (options: BrowserWindowOptions): BrowserWindow
  /** A window that tells of its end is no longer among them. */
  getAllWindows(): BrowserWindow[]
  getFocusedWindow(): BrowserWindow | null
  fromWebContents(contents: WebContents): BrowserWindow | null
  fromId(id: number): BrowserWindow | null
}

export interface BrowserWindowEvents {
  focus: []
  blur: []
  resize: []
  move: []
  close: [event: Preventable]
  closed: []
  unresponsive: []
  responsive: []
}

export interface BrowserWindow extends Emitter<BrowserWindowEvents> {
  readonly id: number
  readonly webContents: WebContents
  /** Loads an address of a scheme served with `protocol.handle`; rejects when the page fails to load. */
  loadURL(url: string): Promise<void>
  show(): void
  hide(): void
  focus(): void
  minimize(): void
  restore(): void
  maximize(): void
  setFullScreen(on: boolean): void
  isVisible(): boolean
  isFocused(): boolean
  isMinimized(): boolean
  isMaximized(): boolean
  isDestroyed(): boolean
  getBounds(): Rectangle
  getTitle(): string
  setTitle(title: string): void
  /** From 0 to 1; below 0 takes the display away. */
  setProgressBar(progress: number, options?: { mode: string }): void
  /** Asks the window to close: its listeners and its page may refuse. */
  close(): void
  /** Closes the window without asking. */
  destroy(): void
  /** The page's visible content, or a part of it, as a PNG data URL. */
  capturePage(rect?: Rectangle): Promise<string>
}

export interface WebContentsEvents {
  'render-process-gone': [event: Preventable, details: { reason: string; exitCode: number }]
  'did-start-navigation': [details: { url: string; isSameDocument: boolean; isMainFrame: boolean }]
  'did-finish-load': []
  destroyed: []
}

/** A window's page. Its id is its own, differs from the window's and stays over reloads. */
export interface WebContents extends Emitter<WebContentsEvents> {
  readonly id: number
  send(channel: string, ...args: unknown[]): void
  isDestroyed(): boolean
  getURL(): string
  reload(): void
  /** Ends the page's process, also one that hangs; a reload then starts a new one. */
  forcefullyCrashRenderer(): void
  executeJavaScript(code: string): Promise<unknown>
}

export type MenuRole =
  | 'undo'
  | 'redo'
  | 'cut'
  | 'copy'
  | 'paste'
  | 'delete'
  | 'selectAll'
  | 'reload'
  | 'forceReload'
  | 'toggleDevTools'
  | 'togglefullscreen'
  | 'minimize'
  | 'close'
  | 'help'
  | 'hide'
  | 'hideOthers'
  | 'unhide'
  | 'quit'

export interface MenuItemTemplate {
  id?: string
  label?: string
  /** Such as "CmdOrCtrl+Shift+N"; a single letter works outside text fields only. */
  accelerator?: string
  role?: MenuRole
  type?: 'normal' | 'checkbox' | 'separator' | 'submenu'
  checked?: boolean
  visible?: boolean
  enabled?: boolean
  submenu?: MenuItemTemplate[]
  click?: (item: NativeMenuItem, window: BrowserWindow | null) => void
}

/** An item of a built menu; the three states can be changed while it is shown. */
export interface NativeMenuItem {
  readonly id: string
  readonly label: string
  readonly submenu?: Menu
  visible: boolean
  enabled: boolean
  checked: boolean
  click(): void
}

export interface Menu {
  readonly items: NativeMenuItem[]
  /** Looks in submenus too. */
  getMenuItemById(id: string): NativeMenuItem | null
}

export interface MenuConstructor {
  buildFromTemplate(template: MenuItemTemplate[]): Menu
  setApplicationMenu(menu: Menu | null): void
  getApplicationMenu(): Menu | null
}

export interface MessageBoxOptions extends MessageBoxRequest {
  checkboxLabel?: string
  checkboxChecked?: boolean
  /** Withdraws the open box. */
  signal?: AbortSignal
}

export interface FileDialogOptions {
  title?: string
  defaultPath?: string
  buttonLabel?: string
  filters?: FileFilter[]
  properties?: (
    | 'openFile'
    | 'openDirectory'
    | 'multiSelections'
    | 'showHiddenFiles'
    | 'createDirectory'
    | 'showOverwriteConfirmation'
    | 'dontAddToRecent'
  )[]
}

/** Each dialog is modal to the given window; without one it stands on its own. */
export interface Dialog {
  showMessageBox(window: BrowserWindow | null, options: MessageBoxOptions): Promise<MessageBoxResult>
  /** Answers once the box is closed. */
  showErrorBox(window: BrowserWindow | null, title: string, content: string): Promise<void>
  showOpenDialog(
    window: BrowserWindow | null,
    options: FileDialogOptions,
  ): Promise<{ canceled: boolean; filePaths: string[] }>
  showSaveDialog(
    window: BrowserWindow | null,
    options: FileDialogOptions,
  ): Promise<{ canceled: boolean; filePath: string }>
}

export interface Clipboard {
  readText(): Promise<string>
  readHTML(): Promise<string>
  readRTF(): Promise<string>
  /** A PNG data URL, or the empty text when there is no picture. */
  readImage(): Promise<string>
  /** Any other format, by its name. */
  readBuffer(format: string): Promise<Uint8Array>
  /** MIME type names, such as "text/rtf". */
  availableFormats(): Promise<string[]>
  /** Replaces the clipboard's content by all the given formats together. */
  write(content: ClipboardContent): Promise<void>
  writeBuffer(format: string, data: Uint8Array): Promise<void>
  clear(): Promise<void>
}

export interface NativeTheme extends Emitter<{ updated: [] }> {
  themeSource: Theme
  readonly shouldUseDarkColors: boolean
  readonly shouldUseHighContrastColors: boolean
  readonly shouldUseInvertedColorScheme: boolean
}

/** `shutdown`: a logout or the like. A listener that turns it down ends the program itself, and soon. */
export type PowerMonitor = Emitter<{ shutdown: [event: Preventable] }>

export interface IpcEvent {
  /** The page that sent the message. */
  readonly sender: WebContents
  /** On a synchronous request: setting it answers the waiting page, at once or after a file was read. */
  returnValue: unknown
}

/** The pages' messages. Arguments come from outside: check them where they are used. */
export interface IpcMain {
  /** Answers a request; what the handler throws reaches the page as a failure. */
  handle(channel: string, handler: (event: IpcEvent, ...args: unknown[]) => unknown): void
  /** Hears one-way messages and synchronous requests; a page waits for a listener that returns a promise. */
  on(channel: string, listener: (event: IpcEvent, ...args: unknown[]) => void | Promise<void>): void
  removeListener(channel: string, listener: (event: IpcEvent, ...args: unknown[]) => void): void
}

export interface Protocol {
  /** Serves the pages' own scheme, such as "app" for `app://bundle/index.html`. */
  handle(scheme: string, handler: (request: Request) => Response | Promise<Response>): void
}

export interface Shell {
  /** Opens an address with the system's handler; the caller has judged it. */
  openExternal(url: string): Promise<void>
  /** Opens a file or folder; answers the failure's text, or the empty text. */
  openPath(path: string): Promise<string>
}

/** The profile's entries in the system's credential store; without one, secrets last as long as the program runs. */
export interface Secrets {
  get(name: string): Promise<string | null>
  /** False where the store has not taken it. */
  set(name: string, secret: string): Promise<boolean>
  delete(name: string): Promise<void>
}

export interface UpdateInfo {
  version: string
  /** Markdown. */
  releaseNotes: string
}

export interface AutoUpdaterEvents {
  'update-available': [info: UpdateInfo]
  'update-not-available': [info: UpdateInfo | undefined]
  'download-progress': [progress: { percent: number }]
  'update-downloaded': []
  'before-quit-for-update': []
  error: [error: Error]
}

/** Every outcome, failures included, is reported as an event. */
export interface AutoUpdater extends Emitter<AutoUpdaterEvents> {
  checkForUpdates(): void
  downloadUpdate(): void
  quitAndInstall(): void
}

export interface CrashReporter {
  start(options: { uploadToServer: boolean; compress: boolean }): void
}
