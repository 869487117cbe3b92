import type { FileDialog, Folder, FolderEntry, HostSide, Place } from '../wire/desktop'
import { element } from './element'
import { FileList } from './fileList'
import { icon } from './icons'
import { openMessageBox } from './messageBox'

export type Folders = {
  [K in 'listPlaces' | 'listFolder' | 'makeFolder' | 'resolvePath']: (
    ...args: Parameters<HostSide[K]>
  ) => Promise<Awaited<ReturnType<HostSide[K]>>>
}

const endsWith = (name: string, extensions: string[]) =>
  extensions.includes('*') ||
  extensions.some((extension) => name.toLowerCase().endsWith(`.${extension.toLowerCase()}`))

/** A failed request carries its error as text: "Error: ENOENT: no such file …". */
const reason = (error: unknown) =>
  String(error instanceof Error ? error.message : error).replace(/^Error: /, '')

/** The dialogs that choose a file to open, a name to save under, or a folder. */
export class FileChooser {
  private readonly dialog: FileDialog
  private readonly folders: Folders
  private readonly root: ParentNode & Node
  private readonly close: (paths: string[]) => void
  private folder: Folder | undefined
  private showsHidden: boolean

  private readonly trail = element('nav', { class: 'trail', 'aria-label': 'Folder' })
  private readonly places = element('nav', { class: 'places', 'aria-label': 'Places' })
  private readonly list: FileList
  private readonly name = element('input', { type: 'text', spellcheck: 'false', autocomplete: 'off' })
  private readonly filter = element('select', { 'aria-label': 'File type', onchange: () => this.refresh() })
  private readonly confirm: HTMLButtonElement
  private readonly frame: HTMLDialogElement

  constructor(
    root: ParentNode & Node,
    dialog: FileDialog,
    folders: Folders,
    close: (paths: string[]) => void,
  ) {
    this.root = root
    this.dialog = dialog
    this.folders = folders
    this.close = close
    this.showsHidden = dialog.hiddenFiles
    this.list = new FileList(dialog.several, {
      chosen: () => this.takeNames(),
      opened: (entry) => void this.openEntry(entry),
    })
    this.name.value = dialog.name
    this.confirm = element('button', { type: 'submit', class: 'primary' }, dialog.buttonLabel)
    for (const { name, extensions } of dialog.filters) {
      const pattern = extensions.map((extension) => `*.${extension}`).join(', ')
      this.filter.append(element('option', {}, extensions.includes('*') ? name : `${name} (${pattern})`))
    }
    this.frame = this.build()
  }

  async open(): Promise<void> {
    this.root.append(this.frame)
    this.frame.showModal()
    if (this.dialog.purpose === 'save') {
      // At once: what is typed while a slow folder is being read must not be selected again.
      this.name.focus()
      this.name.setSelectionRange(0, this.name.value.replace(/\.\w+$/, '').length)
    }
    this.places.append(...(await this.folders.listPlaces()).map((place) => this.placeButton(place)))
    await this.goTo(this.dialog.folder)
    if (this.dialog.purpose !== 'save') this.list.focus()
  }

  private build(): HTMLDialogElement {
    const isFolder = this.dialog.purpose === 'folder'
    const button = (label: string, iconName: 'up' | 'newFolder', onclick: () => void) =>
      element(
        'button',
        { type: 'button', class: 'quiet', title: label, 'aria-label': label, onclick },
        icon(iconName),
      )
    const form = element(
      'form',
      {
        onsubmit: (event: Event) => {
          event.preventDefault()
          void this.accept()
        },
      },
      element(
        'header',
        {},
        button('Parent folder', 'up', () => void this.goUp()),
        this.trail,
        button('New folder', 'newFolder', () => this.askFolderName()),
      ),
      element('div', { class: 'browse' }, this.places, this.list.node),
      element(
        'footer',
        {},
        element('label', { class: 'name' }, element('span', {}, isFolder ? 'Folder' : 'Name'), this.name),
        ...(this.dialog.filters.length ? [this.filter] : []),
        element('button', { type: 'button', onclick: () => this.finish([]) }, 'Cancel'),
        this.confirm,
      ),
    )
    return element(
      'dialog',
      {
        class: 'file-dialog',
        'aria-label': this.dialog.title,
        onclose: () => this.finish([]),
        onkeydown: (event: KeyboardEvent) => this.steer(event),
      },
      element('h1', {}, this.dialog.title),
      form,
    )
  }

  private placeButton({ name, path, icon: iconName }: Place): HTMLElement {
    const onclick = () => void this.goTo(path)
    return element('button', { type: 'button', 'data-path': path, onclick }, icon(iconName), name)
  }

  private steer(event: KeyboardEvent): void {
    const inText = event.target instanceof HTMLInputElement
    const up = (event.altKey && event.key === 'ArrowUp') || (event.key === 'Backspace' && !inText)
    if (up) void this.goUp()
    else if (event.ctrlKey && event.key.toLowerCase() === 'h') {
      this.showsHidden = !this.showsHidden
      this.refresh()
    } else if (event.ctrlKey && event.key.toLowerCase() === 'l') this.name.select()
    else return
    event.preventDefault()
  }

  private async goTo(path: string, marked?: string): Promise<void> {
    try {
      this.folder = await this.folders.listFolder(path)
    } catch (error) {
      await this.tell('This folder cannot be opened.', reason(error))
      return
    }
    const { trail } = this.folder
    this.trail.replaceChildren(
      ...trail.map(({ name, path: step }) =>
        element('button', { type: 'button', class: 'quiet', onclick: () => void this.goTo(step) }, name),
      ),
    )
    this.trail.scrollLeft = this.trail.scrollWidth
    for (const place of this.places.querySelectorAll('button'))
      place.classList.toggle('current', place.dataset.path === path)
    if (this.dialog.purpose !== 'save') this.name.value = ''
    this.refresh(marked)
  }

  private async goUp(): Promise<void> {
    const trail = this.folder?.trail ?? []
    const parent = trail.at(-2)
    if (parent) await this.goTo(parent.path, trail.at(-1)?.name)
    this.list.focus()
  }

  private get extensions(): string[] {
    return this.dialog.filters[this.filter.selectedIndex]?.extensions ?? ['*']
  }

  private refresh(marked?: string): void {
    const wanted = (entry: FolderEntry) =>
      (this.showsHidden || !entry.hidden) &&
      (entry.isFolder || (this.dialog.purpose !== 'folder' && endsWith(entry.name, this.extensions)))
    this.list.show(this.folder?.entries.filter(wanted) ?? [], marked)
  }

  /** Marked rows name themselves in the text field, as typing would. */
  private takeNames(): void {
    const names = this.list.marked
      .filter(({ isFolder }) => isFolder === (this.dialog.purpose === 'folder'))
      .map(({ name }) => name)
    if (names.length === 1) this.name.value = names[0] ?? ''
    else if (names.length > 1) this.name.value = names.map((name) => `"${name}"`).join(' ')
  }

  private async openEntry(entry: FolderEntry): Promise<void> {
    if (!entry.isFolder) return this.accept()
    await this.goTo(entry.path)
    this.list.focus()
  }

  private async accept(): Promise<void> {
    const folder = this.folder?.path ?? this.dialog.folder
    const typed = this.name.value.trim()
    const marked = this.list.marked
    if (!typed) {
      if (this.dialog.purpose === 'folder') this.finish([folder])
      else if (marked[0]?.isFolder) await this.openEntry(marked[0])
      return
    }
    const several = typed.match(/"[^"]+"/g)?.map((name) => name.slice(1, -1))
    const targets = await Promise.all(
      (several ?? [typed]).map((name) => this.folders.resolvePath(folder, name)),
    )
    const [first] = targets
    if (!first) return
    if (this.dialog.purpose === 'folder') {
      if (first.kind === 'folder') this.finish([first.path])
      else await this.tell(`There is no folder "${typed}" here.`)
    } else if (first.kind === 'folder') {
      this.name.value = ''
      await this.goTo(first.path)
    } else if (this.dialog.purpose === 'save') await this.save(folder, typed)
    else if (targets.every(({ kind }) => kind === 'file')) this.finish(targets.map(({ path }) => path))
    else await this.tell(`There is no file "${typed}" here.`)
  }

  private async save(folder: string, typed: string): Promise<void> {
    const { extensions } = this
    const name = extensions[0] && !endsWith(typed, extensions) ? `${typed}.${extensions[0]}` : typed
    const target = await this.folders.resolvePath(folder, name)
    if (target.kind === 'folder') return this.tell(`"${name}" is a folder.`)
    if (target.kind === 'file') {
      const { answered } = openMessageBox(this.root, {
        type: 'warning',
        message: `"${name}" already exists. Do you want to replace it?`,
        detail: 'Replacing it overwrites what the file holds now.',
        buttons: ['Cancel', 'Replace'],
        defaultId: 0,
        cancelId: 0,
      })
      if ((await answered).response === 0) return this.name.focus()
    }
    this.finish([target.path])
  }

  private askFolderName(): void {
    this.list.askName('New Folder', async (name) => {
      try {
        const path = await this.folders.makeFolder(this.folder?.path ?? '', name)
        await this.goTo(path)
      } catch (error) {
        await this.tell('The folder could not be made.', reason(error))
      }
      this.list.focus()
    })
  }

  private async tell(message: string, detail?: string): Promise<void> {
    await openMessageBox(this.root, { type: 'info', message, detail, buttons: ['OK'] }).answered
  }

  private finish(paths: string[]): void {
    this.frame.remove()
    this.close(paths)
  }
}
