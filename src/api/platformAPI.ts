import type { Theme, ViewConfig } from '@/configs/preferences'
import type { Settings } from '@/configs/settings'
import type { IconRecord } from '@/model/icons/iconRecord'
import type { CoreMessages, FeatureRequests, PageMessages } from './channels'
import { createNoopPlatformAPI } from './noopPlatform'

/** Bytes as a page may hand them over; a view sends exactly the bytes that it covers. */
export type ByteSource = ArrayBuffer | ArrayBufferView
/** Bytes as the core answers them: the view spans its whole buffer. */
export type Bytes = Uint8Array<ArrayBuffer>

export type Encoding = 'utf8' | 'utf-8' | 'utf16le' | 'latin1' | 'ascii' | 'base64' | 'hex'

export interface FileStat {
  size: number
  /** Time of the last change, ISO 8601 in UTC. */
  mtime: string
  isFile: boolean
  isDirectory: boolean
}

export interface FileFilter {
  name: string
  /** Without the dot; "*" stands for every file. */
  extensions: string[]
}

export interface FileDialogRequest {
  title?: string
  defaultPath?: string
  buttonLabel?: string
  properties?: ('openFile' | 'openDirectory' | 'multiSelections' | 'showOverwriteConfirmation')[]
  filters?: FileFilter[]
}

export interface MessageBoxRequest {
  type?: 'none' | 'info' | 'error' | 'question' | 'warning'
  title?: string
  message: string
  detail?: string
  buttons?: string[]
  /** Index of the button selected when the box opens. */
  defaultId?: number
  /** Index of the button that counts when the box is dismissed or withdrawn. */
  cancelId?: number
}

export interface MessageBoxResult {
  response: number
  checkboxChecked: boolean
}

/** In the page's pixels, from its top left corner. */
export interface CaptureRect {
  x: number
  y: number
  width: number
  height: number
}

export interface ThemeChange {
  isDarkMode: boolean
  shouldUseDarkColors: boolean
  shouldUseHighContrastColors: boolean
  shouldUseInvertedColorScheme: boolean
}

/** One entry of an archive, such as "doc.kml" or "images/1.png". */
export interface KmzEntry {
  name: string
  data: string | ByteSource
}

/** Answer of every synchronous file request. */
export type SyncReply<T = unknown> = { ok: true; value?: T } | { ok: false; error?: string }

export const SYNC_PATH_NAMES = ['userData', 'home', 'temp', 'downloads', 'documents', 'desktop'] as const
export type SyncPathName = (typeof SYNC_PATH_NAMES)[number]

/** What a page learns once, when its bridge starts. */
export interface SyncAppInfo {
  paths: Partial<Record<SyncPathName, string>>
  version: string
  name: string
  appPath: string
  /** Completes relative paths in the page. */
  workingFolder: string
  /** The page's own id, which names its auto-save files; not its window's id. */
  windowId: number
  unattended?: boolean
  isDevelopment?: boolean
  settings?: Partial<Settings>
  preferences?: StoredPreferences | null
  rewordedTexts?: readonly [text: string, wording: string][]
}

export type ResourceKind = 'icons' | 'locales' | 'lexicon' | 'safety-icons' | 'geodata'

export interface FileRequests {
  readFile(path: string, encoding?: Encoding): Promise<string>
  readFileBuffer(path: string): Promise<Bytes>
  writeFile(path: string, data: string | ByteSource, encoding?: Encoding): Promise<void>
  appendFile(path: string, text: string, encoding?: Encoding): Promise<void>
  readDir(path: string): Promise<string[]>
  exists(path: string): Promise<boolean>
  mkdir(path: string, recursive?: boolean): Promise<void>
  unlink(path: string): Promise<void>
  rename(from: string, to: string): Promise<void>
  copyFile(from: string, to: string): Promise<void>
  stat(path: string): Promise<FileStat>
  /** Makes a folder of its own in the system's temporary folder. */
  mkdtemp(prefix: string): Promise<string>
  /** Null when cancelled. */
  showOpenDialog(request: FileDialogRequest): Promise<string[] | null>
  showSaveDialog(request: FileDialogRequest): Promise<string | null>
  getUserDataPath(): Promise<string>
}

export interface SyncFileRequests {
  readFileSync(path: string, encoding?: Encoding): string
  readFileBufferSync(path: string): Bytes
  writeFileSync(path: string, data: string | ByteSource, encoding?: Encoding): void
  existsSync(path: string): boolean
  mkdirSync(path: string, recursive?: boolean): void
  statSync(path: string): FileStat
  unlinkSync(path: string): void
}

/** Path texts by the rules of the system that the program runs on. */
export interface PathOperations {
  joinPath(...pieces: string[]): string
  dirname(path: string): string
  basename(path: string, ending?: string): string
  extname(path: string): string
  normalize(path: string): string
  isAbsolute(path: string): boolean
  resolve(...pieces: string[]): string
  relative(from: string, to: string): string
}

export interface ClipboardContent {
  text?: string
  html?: string
  rtf?: string
  /** An image data URL. */
  image?: string
}

export interface ClipboardRequests {
  readText(): Promise<string>
  writeText(text: string): Promise<void>
  readRTF(): Promise<string>
  writeRTF(text: string): Promise<void>
  readHTML(): Promise<string>
  writeHTML(html: string): Promise<void>
  /** A PNG data URL, or an empty text. */
  readImage(): Promise<string>
  writeImage(dataUrl: string): Promise<void>
  /** MIME type names such as "text/rtf". */
  availableFormats(): Promise<string[]>
  /** Puts all given formats on the clipboard together. */
  write(content: ClipboardContent): Promise<void>
  readCustom(format: string): Promise<string>
  writeCustom(format: string, data: string | ByteSource): Promise<void>
  clear(): Promise<void>
}

export interface DialogRequests {
  showMessageBox(request: MessageBoxRequest): Promise<MessageBoxResult>
  showErrorBox(title: string, content: string): Promise<void>
  /** Empty when cancelled. */
  showOpenDialog(request: FileDialogRequest): Promise<string[]>
  showSaveDialog(request: FileDialogRequest): Promise<string | null>
}

/** Requests on the window that shows the asking page. */
export interface WindowRequests {
  getTitle(): Promise<string>
  setTitle(title: string): Promise<void>
  setProgressBar(
    progress: number,
    options?: { mode: 'none' | 'normal' | 'indeterminate' | 'error' | 'paused' },
  ): Promise<void>
  /** Asks the window to close; unsaved changes may hold it back. */
  close(): Promise<void>
  /** Closes the window at once, without a question. */
  destroy(): Promise<void>
  /** Opens an http, https, mailto or tel address with the system. */
  openExternal(address: string): Promise<void>
  getCurrentWindowId(): Promise<number>
  minimize(): Promise<void>
  maximize(): Promise<void>
  isMaximized(): Promise<boolean>
  setFullScreen(on: boolean): Promise<void>
  focus(): Promise<void>
  /** A PNG data URL of the page or of a part of it; an empty text when it fails. */
  capturePage(rect?: CaptureRect): Promise<string>
}

export interface AppRequests {
  getVersion(): Promise<string>
  getName(): Promise<string>
  getUserDataPath(): Promise<string>
  getPath(name: string): Promise<string>
  getAppPath(): Promise<string>
  quit(): Promise<void>
  addRecentDocument(path: string): Promise<void>
  clearRecentDocuments(): Promise<void>
  getLocale(): Promise<string>
  relaunch(): Promise<void>
  exit(code: number): Promise<void>
  readResource(kind: ResourceKind, path: string): Promise<string | null>
  readResourceBuffer(kind: ResourceKind, path: string): Promise<Bytes | null>
}

/** What the bridge answers without asking the core, and one blocking request. */
export interface AppFacts {
  /** Empty for a name outside `SYNC_PATH_NAMES`. */
  getPathSync(name: SyncPathName): string
  readResourceSync(kind: ResourceKind, path: string): string | null
  readonly version: string
  readonly name: string
  readonly appPath: string
  readonly windowId: number
  /** The program was started to write files with nobody there: ask nothing, offer nothing. */
  readonly unattended: boolean
  /** Started for its developers. */
  readonly isDevelopment: boolean
  readonly settings: Partial<Settings>
  /** As the page found them; null at the first start. Changes go back as the message "preferences-changed". */
  readonly preferences: StoredPreferences | null
  /** What this installation words otherwise in English than the program does. */
  readonly rewordedTexts: readonly (readonly [text: string, wording: string])[]
}

export interface ThemeRequests {
  isDarkMode(): Promise<boolean>
  shouldUseDarkColors(): Promise<boolean>
  getThemeSource(): Promise<Theme>
  setThemeSource(source: Theme): Promise<void>
}

export interface ThemeSubscription {
  /** The result removes the listener. */
  onThemeChanged(listener: (change: ThemeChange) => void): () => void
  removeThemeListener(listener: (change: ThemeChange) => void): void
}

type Listener<K extends keyof CoreMessages> = (...args: CoreMessages[K]) => void

/** The page's own messages to and from the core. */
export interface MessagePort {
  send<K extends keyof PageMessages>(channel: K, ...args: PageMessages[K]): void
  invoke<K extends keyof FeatureRequests>(
    channel: K,
    ...args: Parameters<FeatureRequests[K]>
  ): Promise<ReturnType<FeatureRequests[K]>>
  /** The result removes the listener. */
  on<K extends keyof CoreMessages>(channel: K, listener: Listener<K>): () => void
  once<K extends keyof CoreMessages>(channel: K, listener: Listener<K>): void
  removeListener<K extends keyof CoreMessages>(channel: K, listener: Listener<K>): void
  removeAllListeners(channel: keyof CoreMessages): void
}

export interface PdfRequests {
  writePDFToFile(path: string, bytes: ByteSource): Promise<void>
  getTempPath(): Promise<string>
  getTempFilePath(prefix?: string, extension?: string): Promise<string>
}

export interface Telemetry {
  /** Sends a usage event in the name of this installation. */
  trackEvent(name: string, parameters?: Record<string, unknown>): void
  trackPageView(address: string, parameters?: Record<string, unknown>): void
}

export interface ZipRequests {
  /** The program's general zip writer; entries keep the given order. */
  createKmz(entries: KmzEntry[]): Promise<Bytes>
  extractKml(path: string): Promise<string>
}

/** Secrets in the system's protected store; in memory only where there is none. */
export interface CredentialRequests {
  get(name: string): Promise<string | null>
  /** False where it is kept only until the program ends. */
  set(name: string, secret: string): Promise<boolean>
  delete(name: string): Promise<void>
}

export interface OwnIcons {
  /** With addresses for the page to show in place of the pictures themselves. */
  icons: IconRecord[]
  /** Some of the user's icons cannot be read. */
  isDamaged: boolean
}

/** The user's own icons, which all windows share; the core is their only writer. */
export interface IconRequests {
  list(): Promise<OwnIcons>
  /** Gives the icons as kept: one already there stands in for the same picture in the same folder. */
  add(icons: IconRecord[]): Promise<IconRecord[]>
  /** Adds icons as they are, also those that are there already. */
  append(icons: IconRecord[]): Promise<void>
  remove(id: string, folder: string): Promise<void>
  /** Moves an icon next to another one, or to the end of a folder. */
  rearrange(id: string, droppedOnId: string | null, folder: string): Promise<void>
}

export interface SyncIconRequests {
  /** The picture itself, as data. */
  pictureSync(id: string): string | null
}

/** The preferences that all windows share; the core is their only writer. */
export interface StoredPreferences {
  /** Known keys with sound values, and only those that were stored. */
  preferences: Partial<ViewConfig>
  /** The file was damaged: this is what could be saved of it. */
  recovered: boolean
}

/** The page's only door to the operating system. */
export interface PlatformAPI {
  fileSystem: FileRequests & SyncFileRequests & PathOperations
  clipboard: ClipboardRequests
  dialog: DialogRequests
  window: WindowRequests
  app: AppRequests & AppFacts
  theme: ThemeRequests & ThemeSubscription
  ipc: MessagePort
  pdf: PdfRequests
  telemetry: Telemetry
  zip: ZipRequests
  credentials: CredentialRequests
  icons: IconRequests & SyncIconRequests
  /** "win32", "darwin", "linux", or an empty text. */
  osPlatform: string
}

declare global {
  var platformAPI: PlatformAPI | undefined
}

let inert: PlatformAPI | undefined

/** The page's bridge object. Unit tests without a bridge get an inert one. */
export function getPlatformAPI(): PlatformAPI {
  if (globalThis.platformAPI) return globalThis.platformAPI
  if (typeof process !== 'undefined' && process.env.NODE_ENV === 'test')
    return (inert ??= createNoopPlatformAPI())
  throw new Error(
    '[platform] The platform bridge is not available: the window must be created with the bridge script.',
  )
}

/** Looks the bridge up at every use, so that a module may hold it before the bridge exists. */
export const platform = new Proxy({} as PlatformAPI, {
  get: (_, member) => Reflect.get(getPlatformAPI(), member),
})
