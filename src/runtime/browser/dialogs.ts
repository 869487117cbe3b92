/*
 * Shows message boxes and file dialogs by asking a page to draw them and waiting for its answer.
 * Both kinds go through `present`, which picks the window, opens a standalone one where no other
 * can draw, and decides what a lost connection means. When it comes back with nothing, a message
 * box counts as cancelled and a file dialog as left without a choice. The folder of the last
 * choice is kept as the starting point for later file dialogs.
 */
import { existsSync } from 'node:fs'
import { dirname } from 'node:path'
import type { MessageBoxResult } from '@/api/platformAPI'
import type { Translate } from '@/configs/i18n'
import type { BrowserWindow, Dialog, FileDialogOptions, MessageBoxOptions } from '../runtime'
import type { AppWindow } from './appWindow'
import { startOf, systemFolders } from './folders'
import type { PageContents } from './pageContents'
import type { WindowList } from './windowList'
import { ConnectionClosed } from './wire/connection'
import type { FileDialog } from './wire/desktop'
import { translateTexts } from './wire/texts'

/**
 * Numbers the boxes, so that a withdrawal names the one it means.
 */
let lastBox = 0

/** Message boxes and file dialogs, drawn in the page of the window they belong to. */
export class Dialogs implements Dialog {
  /**
   * Hands texts back unchanged until a translator is set from outside.
   */
  translate: Translate = (text) => text
  private lastFolder = ''

  constructor(
    private readonly windows: WindowList,
    /** Opens a small window of its own, for a box whose window cannot draw. */
    private readonly openStandalone: () => AppWindow,
  ) {}

  async showMessageBox(
    window: BrowserWindow | null,
    { signal, ...box }: MessageBoxOptions,
  ): Promise<MessageBoxResult> {
    // Stands in for an answer nobody gave: the cancel button, or button 0 if none is named, with
    // the checkbox as it was handed in.
    const dismissed = { response: box.cancelId ?? 0, checkboxChecked: box.checkboxChecked ?? false }
    if (signal?.aborted) return dismissed
    const id = ++lastBox
    let shownBy: PageContents | undefined
    const withdraw = () => void shownBy?.ask('withdrawMessageBox', id).catch(() => {})
    signal?.addEventListener('abort', withdraw)
    const answer = await this.present(window, (page) => {
      shownBy = page
      // An empty list of buttons counts like a missing one, since a box without buttons could not
      // be answered.
      const buttons = box.buttons?.length ? box.buttons : [this.translate('OK')]
      return page.ask('showMessageBox', id, { ...box, buttons })
    })
    // The signal may outlive the box, and a later abort would ask to withdraw one that is already
    // answered.
    signal?.removeEventListener('abort', withdraw)
    return answer ?? dismissed
  }

  async showErrorBox(window: BrowserWindow | null, title: string, content: string): Promise<void> {
    await this.showMessageBox(window, { type: 'error', message: title, detail: content })
  }

  async showOpenDialog(
    window: BrowserWindow | null,
    options: FileDialogOptions,
  ): Promise<{ canceled: boolean; filePaths: string[] }> {
    // A request that names `openDirectory` beside other properties still chooses folders.
    const purpose = options.properties?.includes('openDirectory') ? 'folder' : 'open'
    const filePaths = await this.chooseFiles(window, purpose, options)
    return { canceled: filePaths.length === 0, filePaths }
  }

  async showSaveDialog(
    window: BrowserWindow | null,
    options: FileDialogOptions,
  ): Promise<{ canceled: boolean; filePath: string }> {
    const [filePath = ''] = await this.chooseFiles(window, 'save', options)
    return { canceled: filePath === '', filePath }
  }

  private async chooseFiles(
    window: BrowserWindow | null,
    purpose: FileDialog['purpose'],
    options: FileDialogOptions,
  ): Promise<string[]> {
    const { properties = [], filters = [] } = options
    const texts = translateTexts(this.translate)
    const titles = { open: 'Open', save: 'Save As', folder: 'Choose a Folder' } as const
    const buttons = { open: 'Open', save: 'Save', folder: 'Choose' } as const
    // Checked for each dialog, since the folder of the last choice may have been deleted
    // meanwhile.
    if (!existsSync(this.lastFolder)) this.lastFolder = systemFolders.documents()
    // A fresh account may have no such folder yet.
    if (!existsSync(this.lastFolder)) this.lastFolder = systemFolders.home()
    const dialog: FileDialog = {
      purpose,
      title: options.title || texts[titles[purpose]],
      buttonLabel: options.buttonLabel || texts[buttons[purpose]],
      ...startOf(options.defaultPath, this.lastFolder, purpose === 'save' ? 'save' : 'open'),
      filters,
      several: properties.includes('multiSelections'),
      hiddenFiles: properties.includes('showHiddenFiles'),
      texts,
    }
    const paths = (await this.present(window, (page) => page.ask('showFileDialog', dialog))) ?? []
    // Choosing the file `/a/b.txt` keeps `/a`, choosing the folder `/a/b` keeps `/a/b` itself. A
    // cancelled dialog leaves the old value.
    if (paths[0]) this.lastFolder = purpose === 'folder' ? paths[0] : dirname(paths[0])
    return paths
  }

  /**
   * Shows a dialog until it is answered; undefined when it went with the page that had asked. One that
   * tells of a page's end waits for the next page.
   */
  private async present<T>(
    owner: BrowserWindow | null,
    show: (page: PageContents) => Promise<T>,
  ): Promise<T | undefined> {
    // An owner that is no longer among the open windows gives way to the focused one, then to the
    // first.
    const parent =
      this.windows.all.find((window) => window === owner) ?? this.windows.focused ?? this.windows.all[0]
    const standsAlone = !parent || parent.webContents.hangs
    const window = standsAlone ? this.openStandalone() : parent
    // Must be read before the wait below. A page connected now takes the dialog with it when it
    // ends; without one, as in a window just opened or one whose page has ended, the loop asks
    // again as soon as a page connects.
    const goesWithPage = window.webContents.isConnected
    try {
      for (;;) {
        await window.webContents.whenConnected()
        if (window.isDestroyed()) return undefined
        try {
          return await show(window.webContents)
        } catch (error) {
          // Only a lost connection is handled here; other errors go on to the caller.
          if (!(error instanceof ConnectionClosed)) throw error
          if (goesWithPage) return undefined
        }
      }
    } finally {
      // Runs on every way out, so an error leaves no standalone window behind.
      if (standsAlone) window.destroy()
    }
  }
}
