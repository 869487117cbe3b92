import { spawn } from 'node:child_process'
import { EventEmitter } from 'node:events'
import { join } from 'node:path'
import { preventable } from '../preventable'
import type { App, AppEvents, CommandLine, FolderName } from '../runtime'
import { systemFolders } from './folders'

export interface AppHooks {
  /** Takes the profile's lock, or hands this launch over. */
  lock(profile: string): boolean
  /** Asks every window to close. */
  closeWindows(): void
  hasWindows(): boolean
  /** Ends the browser and releases the profile. */
  shutDown(): Promise<void>
}

/** Switches of the launch, and those that the core adds for the browser. */
export class Switches implements CommandLine {
  readonly added: string[] = []
  private readonly given = process.argv.slice(2)

  appendSwitch(name: string, value?: string): void {
    this.added.push(value === undefined ? `--${name}` : `--${name}=${value}`)
  }

  hasSwitch(name: string): boolean {
    return this.find(name) !== undefined
  }

  getSwitchValue(name: string): string {
    return this.find(name)?.slice(name.length + 3) ?? ''
  }

  private find(name: string): string | undefined {
    return [...this.given, ...this.added].find(
      (text) => text === `--${name}` || text.startsWith(`--${name}=`),
    )
  }
}

/** The program's own life: its folders, its single instance, its end. */
export class BrowserApp extends EventEmitter<AppEvents> implements App {
  readonly commandLine = new Switches()
  readonly isPackaged = !this.commandLine.hasSwitch('development')
  readonly resourcesPath: string
  private readonly folders: Partial<Record<FolderName, string>> = {}
  private quitting = false
  private ready = () => {}
  private readonly readiness = new Promise<void>((resolve) => (this.ready = resolve))

  constructor(
    private readonly root: string,
    private readonly version: string,
    private readonly hooks: AppHooks,
  ) {
    super()
    this.resourcesPath = join(root, 'resources')
  }

  whenReady = (): Promise<void> => this.readiness
  becomeReady = (): void => this.ready()

  getName = (): string => 'Velmora'
  getVersion = (): string => this.version
  getLocale = (): string => Intl.DateTimeFormat().resolvedOptions().locale
  getAppPath = (): string => this.root

  getPath(name: string): string {
    const folder = this.folders[name as FolderName]
    if (folder) return folder
    if (name === 'userData') return join(systemFolders.appData(), this.getName())
    if (name === 'logs' || name === 'crashDumps') return join(this.getPath('userData'), name)
    if (!Object.hasOwn(systemFolders, name)) throw new Error(`Failed to get '${name}' path`)
    return systemFolders[name as keyof typeof systemFolders]()
  }

  setPath(name: FolderName, path: string): void {
    this.folders[name] = path
  }

  requestSingleInstanceLock(): boolean {
    return this.hooks.lock(this.getPath('userData'))
  }

  // A browser's windows have no entry of their own in these lists.
  setAppUserModelId(): void {}
  addRecentDocument(): void {}
  clearRecentDocuments(): void {}

  quit(): void {
    const event = preventable()
    this.emit('before-quit', event)
    if (event.prevented) return
    this.quitting = true
    if (this.hooks.hasWindows()) this.hooks.closeWindows()
    else this.finish()
  }

  /** A page has held its window back: the program goes on. */
  stay(): void {
    this.quitting = false
  }

  lastWindowClosed(): void {
    if (this.quitting) return this.finish()
    const heard = this.emit('window-all-closed')
    // Without a window nothing of this host is left to bring the program back.
    if (!heard || process.platform === 'darwin') this.quit()
  }

  exit(code = 0): void {
    void this.hooks.shutDown().finally(() => process.exit(code))
  }

  relaunch(): void {
    process.once('exit', () => {
      spawn(process.execPath, process.argv.slice(1), { detached: true, stdio: 'ignore' }).unref()
    })
  }

  private finish(): void {
    const event = preventable()
    this.emit('will-quit', event)
    if (!event.prevented) this.exit()
  }
}
