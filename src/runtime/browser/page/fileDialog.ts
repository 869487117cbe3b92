/*
 * Shows a modal dialog for browsing the host's folders and reports the chosen paths, or an empty
 * list on cancelling. Moving about goes through `goTo`, which asks the host for a listing and lets
 * `refresh` filter it into the list. Marked rows write their names into the name field, and
 * `accept` works from that field, so typed and marked names take the same way. The host resolves
 * each name to a path and a kind, which decides whether to enter a folder, finish or show a
 * message.
 */
import type { Ask, FileDialog, Folder, FolderEntry, HostSide, Place } from '../wire/desktop'
import { isHostText, speaker, type Say } from '../wire/texts'
import { element } from './element'
import { FileList } from './fileList'
import { icon } from './icons'
import { openMessageBox } from './messageBox'

/**
 * The dot is part of the comparison: for `gpx`, "Tour.GPX" fits and "mygpx" does not.
 */
const endsWith = (name: string, extensions: string[]) =>
  extensions.includes('*') ||
  extensions.some((extension) => name.toLowerCase().endsWith(`.${extension.toLowerCase()}`))

/** A failed request carries its error as text: "Error: ENOENT: no such file …". */
const reason = (error: unknown) =>
  String(error instanceof Error ? error.message : error).replace(/^Error: /, '')

/** The dialogs that choose a file to open, a name to save under, or a folder. */
export class FileChooser {
  private readonly t: Say
  /**
   * The last folder that was read successfully. It stays undefined until then, by which `goTo`
   * knows the first visit.
   */
  private folder: Folder | undefined
  /** Where the user has gone: a slow folder may still be on its way. */
  private place: string
  private showsHidden: boolean
  /** What the marked rows have written into the name field, and the files that it stands for. */
  private taken = { text: '', names: [''], folder: '' }

  private readonly trail = element('nav', { class: 'trail' })
  private readonly places = element('nav', { class: 'places' })
  private readonly list: FileList
  private readonly name = element('input', {
    class: 'control',
    spellcheck: 'false',
    autocomplete: 'off',
  })
  private readonly filter = element('select', { class: 'control', onchange: () => this.refresh() })
  private readonly confirm: HTMLButtonElement
  private readonly frame: HTMLDialogElement

  constructor(
    private readonly root: ParentNode & Node,
    private readonly dialog: FileDialog,
    private readonly ask: Ask<HostSide>,
    private readonly close: (paths: string[]) => void,
  ) {
    this.place = dialog.folder
    this.showsHidden = dialog.hiddenFiles
    this.t = speaker(dialog.texts)
    this.list = new FileList(dialog.several, this.t, {
      chosen: () => this.takeNames(),
      opened: (entry) => void this.openEntry(entry),
    })
    this.name.value = dialog.name
    this.confirm = element('button', { type: 'submit', class: 'primary' }, dialog.buttonLabel)
    // The options keep the order of `dialog.filters`, because `extensions` looks the chosen one up
    // by its index.
    for (const { name, extensions } of dialog.filters) {
      const pattern = extensions.map((extension) => `*.${extension}`).join(', ')
      this.filter.append(element('option', {}, extensions.includes('*') ? name : `${name} (${pattern})`))
    }
    this.trail.ariaLabel = this.t('Folder')
    this.places.ariaLabel = this.t('Places')
    this.filter.ariaLabel = this.t('File type')
    // Has to come after the fields above are set: `build` puts the list, the filter and the button
    // into the frame.
    this.frame = this.build()
  }

  async open(): Promise<void> {
    this.root.append(this.frame)
    this.frame.showModal()
    if (this.dialog.purpose === 'save') {
      // At once: what is typed while a slow folder is being read must not be selected again.
      this.name.focus()
      // Selects "Stage 1" in "Stage 1.gpx", characters 0 to 7, so that typing replaces the name
      // and keeps the extension.
      this.name.setSelectionRange(0, this.name.value.replace(/\.\w+$/, '').length)
    } else this.list.focus()
    this.list.isReading = true
    // The buttons must be there before `goTo` runs, since it marks the one for the current folder.
    this.places.append(...(await this.ask('listPlaces')).map((place) => this.placeButton(place)))
    await this.goTo(this.dialog.folder)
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
        // Enter in the name field submits as the button does. Without `preventDefault` the browser
        // would send the form and leave the page.
        onsubmit: (event: Event) => {
          event.preventDefault()
          void this.accept()
        },
      },
      element(
        'header',
        {},
        button(this.t('Parent folder'), 'up', () => void this.goUp()),
        this.trail,
        button(this.t('New folder'), 'newFolder', () => this.askFolderName()),
      ),
      element('div', { class: 'browse' }, this.places, this.list.node),
      element(
        'footer',
        {},
        element(
          'label',
          { class: 'name' },
          element('span', {}, isFolder ? this.t('Folder') : this.t('Name')),
          this.name,
        ),
        ...(this.dialog.filters.length ? [this.filter] : []),
        element('button', { type: 'button', onclick: () => this.finish([]) }, this.t('Cancel')),
        this.confirm,
      ),
    )
    return element(
      'dialog',
      {
        class: 'file-dialog',
        'aria-label': this.dialog.title,
        // Escape closes a modal dialog without any button, and this reports it as an empty choice.
        onclose: () => this.finish([]),
        onkeydown: (event: KeyboardEvent) => this.steer(event),
      },
      element('h1', {}, this.dialog.title),
      form,
    )
  }

  private placeButton({ name, path, icon: iconName }: Place): HTMLElement {
    const onclick = () => void this.goTo(path)
    const label = isHostText(name) ? this.t(name) : name
    return element('button', { type: 'button', 'data-path': path, onclick }, icon(iconName), label)
  }

  /**
   * Backspace goes up only outside text fields, where it has to erase. Keys not handled here
   * return before `preventDefault` and keep their usual effect.
   */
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

  /**
   * `place` changes at once, `folder` when the listing arrives. If the user goes to A and then to
   * B, A's late answer finds `place` at B and is dropped.
   */
  private async goTo(path: string, marked?: string): Promise<void> {
    const typed = this.name.value
    const isFirst = !this.folder
    this.place = path
    this.list.isReading = true
    // A failure becomes a string here, so the type of `found` tells it from a folder.
    const found = await this.ask('listFolder', path).catch(reason)
    // Gone on, or closed.
    if (this.place !== path || !this.frame.isConnected) return
    if (typeof found === 'string') {
      this.list.isReading = false
      // Goes back to the folder still on show, so that names typed next are resolved there and not
      // in the one that failed.
      this.place = this.folder?.path ?? path
      return this.tell(this.t('This folder cannot be opened.'), found)
    }
    this.folder = found
    // In a save dialog the name outlives the move. Forgetting its origin makes it count as typed:
    // "a.gpx" marked in one folder is then saved in the new one, not in the old.
    this.taken = { text: '', names: [''], folder: '' }
    const { trail } = found
    this.trail.replaceChildren(
      ...trail.map(({ name, path: step }) =>
        element('button', { type: 'button', class: 'quiet', onclick: () => void this.goTo(step) }, name),
      ),
    )
    // Keeps the innermost folder in view when the trail is wider than its room.
    this.trail.scrollLeft = this.trail.scrollWidth
    for (const place of this.places.querySelectorAll('button'))
      place.classList.toggle('current', place.dataset.path === path)
    // A name can already be typed while a folder is being read.
    if (this.dialog.purpose !== 'save' && !isFirst && this.name.value === typed) this.name.value = ''
    this.refresh(marked)
  }

  private async goUp(): Promise<void> {
    const trail = this.folder?.trail ?? []
    // The trail ends with the shown folder, so its parent is the last but one. At the top there is
    // none and the folder stays. Going up from `b` passes "b" on as the row to mark.
    const parent = trail.at(-2)
    if (parent) await this.goTo(parent.path, trail.at(-1)?.name)
    this.list.focus()
  }

  private get extensions(): string[] {
    // Without filters `selectedIndex` is -1, which finds nothing and lets every name through.
    return this.dialog.filters[this.filter.selectedIndex]?.extensions ?? ['*']
  }

  /**
   * Works on the entries already read, without asking the host. Folders pass any file type, so
   * that the user can go on through them; a dialog for folders leaves files out.
   */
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
    // A marked folder takes the name of the file before it away, so that the button opens the folder.
    if (!names.length) {
      // Clears only what a mark has written. A name the user has typed stays, as does any name in
      // a save dialog.
      if (this.dialog.purpose === 'open' && this.name.value === this.taken.text) this.name.value = ''
      return
    }
    // One name stands bare; two become `"a.gpx" "b.gpx"`. The quotes are not escaped, which is why
    // the names themselves are kept beside the text.
    this.name.value = names.length === 1 ? names[0]! : names.map((name) => `"${name}"`).join(' ')
    this.taken = { text: this.name.value, names, folder: this.folder?.path ?? this.place }
  }

  /**
   * Holds until the user edits the field. An empty field must not count, because `taken` starts
   * with an empty text and one empty name.
   */
  private get isTaken(): boolean {
    return this.name.value !== '' && this.name.value === this.taken.text
  }

  /** The names in the field; several stand in quotes. A marked file may itself hold quotes or end in a space. */
  private get names(): string[] {
    if (this.isTaken) return this.taken.names
    const { value } = this.name
    const typed = value.trim()
    // `"a.gpx" "b.gpx"` splits into both names and blank pieces, which the filter drops. Where one
    // file is wanted, the same text is a single name, quotes included.
    const quoted = this.dialog.several && /^("[^"]+"\s*)+$/.test(typed)
    if (quoted) return typed.split('"').filter((name) => name.trim())
    return typed ? [typed] : []
  }

  private async openEntry(entry: FolderEntry): Promise<void> {
    // A file is confirmed through the name field, not through `entry`, so the field must already
    // hold its name.
    if (!entry.isFolder) return this.accept()
    await this.goTo(entry.path)
    this.list.focus()
  }

  private async accept(): Promise<void> {
    // While another folder is being read, a marked name still belongs to the folder where it was
    // marked; a typed one goes with `place`.
    const folder = this.isTaken ? this.taken.folder : this.place
    const { names } = this
    const marked = this.list.marked
    // With an empty field, a folder dialog chooses the folder it is in, the others enter a marked
    // folder, and otherwise nothing happens.
    if (!names.length) {
      if (this.dialog.purpose === 'folder') this.finish([folder])
      else if (marked[0]?.isFolder) await this.openEntry(marked[0])
      return
    }
    const typed = names.join(', ')
    const targets = await Promise.all(names.map((name) => this.ask('resolvePath', folder, name)))
    const [first] = targets
    if (!first) return
    if (this.dialog.purpose === 'folder') {
      if (first.kind === 'folder') this.finish([first.path])
      else await this.tell(this.t('There is no folder "{name}" here.', typed))
    } else if (first.kind === 'folder') {
      // A folder named in an open or save dialog is entered, not chosen. `goTo` would keep its
      // name in a save dialog, so the field is emptied first.
      this.name.value = ''
      await this.goTo(first.path)
    } else if (this.dialog.purpose === 'save') await this.save(folder, typed)
    else if (targets.every(({ kind }) => kind === 'file')) this.finish(targets.map(({ path }) => path))
    else await this.tell(this.t('There is no file "{name}" here.', typed))
  }

  private async save(folder: string, typed: string): Promise<void> {
    const { extensions } = this
    // With `gpx` and `kml`, "Tour" becomes "Tour.gpx" while "Tour.KML" stays. The longer name can
    // point to something else, so it is resolved anew.
    const name = extensions[0] && !endsWith(typed, extensions) ? `${typed}.${extensions[0]}` : typed
    const target = await this.ask('resolvePath', folder, name)
    if (target.kind === 'folder') return this.tell(this.t('"{name}" is a folder.', name))
    // As in "Stage 1/2", whose author means no folder.
    const around = await this.ask('resolvePath', target.path, '..')
    // For "Stage 1/2" the message names "Stage 1", the part before the last slash.
    if (around.kind !== 'folder')
      return this.tell(this.t('There is no folder "{name}" here.', typed.replace(/[\\/][^\\/]*$/, '')))
    if (target.kind === 'file') {
      const { answered } = openMessageBox(this.root, {
        type: 'warning',
        message: this.t('"{name}" already exists. Do you want to replace it?', name),
        detail: this.t('Replacing it overwrites what the file holds now.'),
        buttons: [this.t('Cancel'), this.t('Replace')],
        defaultId: 0,
        cancelId: 0,
      })
      // Response 0 is Cancel: the dialog stays open for another name.
      if ((await answered).response === 0) return this.name.focus()
    }
    this.finish([target.path])
  }

  private askFolderName(): void {
    this.list.askName(this.t('New Folder'), async (name) => {
      try {
        // Uses the folder on show, not `place`, which may be one still being read.
        const path = await this.ask('makeFolder', this.folder?.path ?? '', name)
        await this.goTo(path)
      } catch (error) {
        await this.tell(this.t('The folder could not be made.'), reason(error))
      }
      this.list.focus()
    })
  }

  private async tell(message: string, detail?: string): Promise<void> {
    await openMessageBox(this.root, { type: 'info', message, detail, buttons: [this.t('OK')] }).answered
  }

  private finish(paths: string[]): void {
    // Closing fires `onclose`, which calls this method again with an empty list. The paths have to
    // go first: `desktop.ts` passes a promise's `resolve`, which ignores the second call.
    this.close(paths)
    // Closing gives the focus back; removing alone would not.
    this.frame.close()
    this.frame.remove()
  }
}
