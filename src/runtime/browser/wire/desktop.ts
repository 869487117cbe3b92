import type { FileFilter, MessageBoxResult } from '@/api/platformAPI'
import type { MenuItemTemplate, MessageBoxOptions, Rectangle } from '@/runtime/runtime'
import type { Connection } from './connection'
import type { HostTexts } from './texts'

/** A menu item as the page draws it. */
export interface MenuEntry {
  key: number
  id: string
  label: string
  type: NonNullable<MenuItemTemplate['type']>
  role?: string
  accelerator?: string
  enabled: boolean
  checked: boolean
  submenu?: MenuEntry[]
}

/** What keys are called on the user's keyboard. */
export type KeyNames = Record<'Ctrl' | 'Shift', string>

export type MessageBox = Omit<MessageBoxOptions, 'signal'>

export interface FileDialog {
  purpose: 'open' | 'save' | 'folder'
  title: string
  buttonLabel: string
  folder: string
  /** The suggested name of a file to save. */
  name: string
  filters: FileFilter[]
  several: boolean
  hiddenFiles: boolean
  texts: HostTexts
}

export interface FolderEntry {
  name: string
  path: string
  isFolder: boolean
  hidden: boolean
  size: number
  /** Milliseconds since 1970. */
  changed: number
}

export interface Folder {
  path: string
  /** From the root to the folder itself. */
  trail: { name: string; path: string }[]
  entries: FolderEntry[]
}

export interface Place {
  name: string
  path: string
  icon: 'home' | 'desktop' | 'documents' | 'downloads' | 'drive' | 'folder'
}

export interface SystemColors {
  dark: boolean
  highContrast: boolean
  inverted: boolean
}

/** What the host asks of its part in the page. */
export interface PageSide {
  showMenu(items: MenuEntry[], keyNames: KeyNames): void
  showTitle(title: string): void
  showMessageBox(id: number, box: MessageBox): Promise<MessageBoxResult>
  withdrawMessageBox(id: number): void
  /** The chosen paths; an empty list when cancelled. */
  showFileDialog(dialog: FileDialog): Promise<string[]>
  readClipboard(): Promise<Record<string, string>>
  writeClipboard(formats: Record<string, string>): Promise<void>
  /** The room below the menu bar. */
  contentArea(): Rectangle
  /** Answers as soon as the page is free. */
  ping(): void
}

/** What the host's part in the page asks of the host. */
export interface HostSide {
  focusChanged(focused: boolean): void
  placeChanged(): void
  themeChanged(colors: SystemColors): void
  clickMenu(key: number): void
  listPlaces(): Place[]
  listFolder(path: string): Promise<Folder>
  makeFolder(path: string, name: string): Promise<string>
  /** What a typed name leads to, seen from a folder. */
  resolvePath(folder: string, typed: string): Promise<{ path: string; kind: 'file' | 'folder' | 'missing' }>
}

/** Channels with this prefix are the host's own; the editor cannot name them. */
const PREFIX = 'desktop:'

export const isDesktopChannel = (channel: string): boolean => channel.startsWith(PREFIX)

type Members<Side> = { [K in keyof Side]: (...args: never[]) => unknown }

/** How one side asks for a member of the other. */
export type Ask<Side extends Members<Side>> = <K extends keyof Side & string>(
  member: K,
  ...args: Parameters<Side[K]>
) => Promise<Awaited<ReturnType<Side[K]>>>

export const askOver =
  <Side extends Members<Side>>(connection: Connection): Ask<Side> =>
  (member, ...args) =>
    connection.invoke(PREFIX + member, ...args) as never

export function answerDesktop<Side extends PageSide | HostSide>(
  side: Side,
  channel: string,
  args: unknown[],
): unknown {
  const member = side[channel.slice(PREFIX.length) as keyof Side]
  if (typeof member !== 'function') throw new Error(`Unknown request ${channel}`)
  return member.apply(side, args)
}
