/*
 * Shows a folder's entries as a sortable table and tells its owner, through hooks, which rows are
 * marked or opened. `show` sorts the entries and rebuilds the rows, so an index means the same
 * place in `entries`, `rows`, `selection` and `cursor` until the next `show`. Clicks, arrow keys
 * and typed letters change the marks and end in `showSelection`, which updates the rows and calls
 * `chosen`. While `isReading` is on, letters are only collected; `show` looks them up among the
 * new names and then turns it off.
 */
import type { FolderEntry } from '../wire/desktop'
import type { Say } from '../wire/texts'
import { element } from './element'
import { icon } from './icons'

interface ListHooks {
  /** The marked rows have changed. */
  chosen(): void
  /** Enter or a double click on a row. */
  opened(entry: FolderEntry): void
}

type Column = 'name' | 'changed' | 'size'

const COLUMNS = { name: 'Name', changed: 'Modified', size: 'Size' } as const
const TYPING_PAUSE = 800

/**
 * Units go by thousands, with one decimal below ten: 1500 gives "1.5 kB", 25000000 gives "25 MB".
 * Beyond GB the number just grows, so 5000000000000 is "5000 GB".
 */
function sizeText({ size, isFolder }: FolderEntry): string {
  if (isFolder) return ''
  if (size < 1000) return `${size} bytes`
  const power = Math.min(3, Math.floor(Math.log10(size) / 3))
  const value = size / 1000 ** power
  return `${value.toFixed(value < 10 ? 1 : 0)} ${['', 'kB', 'MB', 'GB'][power]}`
}

// Made once: a folder may hold thousands of files.
const byName = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' })
const timeOfDay = new Intl.DateTimeFormat(undefined, { hour: '2-digit', minute: '2-digit' })
const day = new Intl.DateTimeFormat(undefined, { day: 'numeric', month: 'short', year: 'numeric' })

/**
 * Entries changed since local midnight show the time, older ones the date.
 */
const dateText = ({ changed }: FolderEntry): string =>
  (changed >= new Date().setHours(0, 0, 0, 0) ? timeOfDay : day).format(changed)

/** A folder's content as a table that keyboard and mouse can walk through. */
export class FileList {
  readonly node = element('div', {
    class: 'files',
    role: 'listbox',
    tabindex: '0',
    onkeydown: (event: KeyboardEvent) => this.steer(event),
  })
  private entries: FolderEntry[] = []
  private rows: HTMLElement[] = []
  private readonly selection = new Set<number>()
  /**
   * The row marked or toggled last, from which a range with Shift starts; -1 while there is none.
   */
  private cursor = -1
  private order: { column: Column; descending: boolean } = { column: 'name', descending: false }
  private typed = { text: '', at: 0 }

  constructor(
    private readonly several: boolean,
    private readonly t: Say,
    private readonly hooks: ListHooks,
  ) {
    this.node.ariaLabel = t('Files')
    if (several) this.node.setAttribute('aria-multiselectable', 'true')
  }

  get marked(): FolderEntry[] {
    // The set remembers the order of marking, so its indexes are sorted back into that of the
    // rows, by number: as text, 10 would come before 9.
    return [...this.selection].sort((a, b) => a - b).flatMap((index) => this.entries[index] ?? [])
  }

  get isReading(): boolean {
    return this.node.ariaBusy === 'true'
  }

  /** What it shows is about to be replaced: letters are for the names that come. */
  set isReading(on: boolean) {
    // Only the change from off to on drops the letters; setting it again while reading keeps those
    // typed since.
    if (on && !this.isReading) this.typed = { text: '', at: 0 }
    this.node.ariaBusy = String(on)
  }

  focus(): void {
    this.node.focus()
  }

  /**
   * Also sorts anew after a click on a title. Old marks are dropped because their indexes no
   * longer fit, and `chosen` is called only if a row gets marked here.
   */
  show(entries: FolderEntry[], marked?: string): void {
    const { column, descending } = this.order
    const compare = (a: FolderEntry, b: FolderEntry) =>
      (column === 'name' ? byName.compare(a.name, b.name) : a[column] - b[column]) * (descending ? -1 : 1)
    // Folders are compared first and outside of `compare`, so they stay on top in descending order
    // too. The copy leaves the caller's array as it was.
    this.entries = [...entries].sort((a, b) => Number(b.isFolder) - Number(a.isFolder) || compare(a, b))
    this.rows = this.entries.map((entry, index) => this.row(entry, index))
    const empty = element('p', { class: 'empty' }, this.t('Nothing to choose here'))
    this.node.replaceChildren(this.header(), ...(this.rows.length ? this.rows : [empty]))
    this.selection.clear()
    this.cursor = -1
    this.node.scrollTop = 0
    const index = this.entries.findIndex(({ name }) => name === marked)
    if (index >= 0) this.mark(index)
    else if (this.isReading) this.find(this.typed.text)
    // Comes last, since the search for collected letters above depends on it.
    this.isReading = false
  }

  /** Puts a text field in place of a first row and hands over what is entered. */
  askName(suggested: string, entered: (name: string) => void): void {
    const field = element('input', {
      class: 'control',
      value: suggested,
      'aria-label': this.t('Name of the new folder'),
    })
    const row = element('div', { class: 'entry naming' }, icon('folder'), field)
    // Any loss of focus ends the naming, so a click elsewhere cancels it. The row is not in
    // `rows`, and the indexes stay valid.
    field.addEventListener('blur', () => row.remove())
    field.addEventListener('keydown', (event) => {
      if (event.key !== 'Enter' && event.key !== 'Escape') return
      event.preventDefault()
      const name = field.value.trim()
      // The field's line goes with its focus.
      this.focus()
      // Escape, or a name of nothing but blanks, closes the field without a call.
      if (event.key === 'Enter' && name) entered(name)
    })
    this.node.children[0]?.after(row)
    field.focus()
    field.select()
  }

  private header(): HTMLElement {
    const sort = (column: Column) => {
      // The same title again turns the order round; another one starts ascending.
      this.order = { column, descending: this.order.column === column && !this.order.descending }
      this.show(this.entries)
      // The button just clicked was replaced by `show`, so the keyboard goes back to the list.
      this.focus()
    }
    const titles = (Object.keys(COLUMNS) as Column[]).map((column) => {
      const direction =
        this.order.column !== column ? '' : this.order.descending ? ' descending' : ' ascending'
      const onclick = () => sort(column)
      return element(
        'button',
        { type: 'button', tabindex: '-1', class: column + direction, onclick },
        this.t(COLUMNS[column]),
      )
    })
    return element('div', { class: 'columns' }, ...titles)
  }

  private row(entry: FolderEntry, index: number): HTMLElement {
    return element(
      'div',
      {
        class: 'entry',
        role: 'option',
        title: entry.name,
        onclick: (event: MouseEvent) => this.click(index, event),
        ondblclick: () => this.hooks.opened(entry),
      },
      icon(entry.isFolder ? 'folder' : 'file'),
      element('span', { class: 'name' }, entry.name),
      element('span', { class: 'changed' }, dateText(entry)),
      element('span', { class: 'size' }, sizeText(entry)),
    )
  }

  private click(index: number, { ctrlKey, metaKey, shiftKey }: MouseEvent | KeyboardEvent): void {
    if (this.several && (ctrlKey || metaKey)) {
      // `delete` tells whether the row was marked: with 2 and 5 marked, Ctrl on 5 leaves 2, and
      // the cursor still moves to 5.
      if (!this.selection.delete(index)) this.selection.add(index)
      this.cursor = index
      this.showSelection()
    } else this.mark(index, shiftKey)
  }

  /** Marks one row, or with `extend` every row from the cursor to it. */
  private mark(index: number, extend = false): void {
    // With the cursor on 2, Shift and row 5 add 2 to 5. Without a cursor the range is the row
    // alone.
    const from = this.several && extend && this.cursor >= 0 ? this.cursor : index
    if (!extend) this.selection.clear()
    for (let at = Math.min(from, index); at <= Math.max(from, index); at++) this.selection.add(at)
    // A list for one choice ignores the extension: the old mark goes here, as it was kept above.
    if (!this.several && extend) this.selection.clear()
    this.selection.add(index)
    this.cursor = index
    this.showSelection()
  }

  private showSelection(): void {
    this.rows.forEach((row, index) => row.setAttribute('aria-selected', String(this.selection.has(index))))
    this.rows[this.cursor]?.scrollIntoView({ block: 'nearest' })
    this.hooks.chosen()
  }

  private steer(event: KeyboardEvent): void {
    const last = this.entries.length - 1
    // At a height of 400 this is 14 - 2 = 12 rows; low lists still move by one.
    const page = Math.max(1, Math.floor(this.node.clientHeight / 28) - 2)
    const steps: Record<string, number> = {
      ArrowDown: this.cursor + 1,
      ArrowUp: this.cursor < 0 ? last : this.cursor - 1,
      Home: 0,
      End: last,
      PageDown: this.cursor + page,
      PageUp: this.cursor - page,
    }
    const step = steps[event.key]
    const current = this.entries[this.cursor]
    // Keys from the name field and the title buttons bubble up to here and must not move the
    // marks.
    if (event.target !== this.node || event.altKey) return
    // Steps may point outside and are clamped: PageUp from row 3 lands on 0. An empty list has no
    // row to mark.
    if (step !== undefined && last >= 0) this.mark(Math.max(0, Math.min(last, step)), event.shiftKey)
    else if (event.key === 'Enter' && current) this.hooks.opened(current)
    else if (event.key.length === 1 && !event.ctrlKey && !event.metaKey) this.jump(event.key)
    else return
    event.preventDefault()
  }

  /** Letters typed in one go lead to the first name that starts with them. */
  private jump(letter: string): void {
    const now = performance.now()
    // The pause counts from the last letter: "s" and, 500 ms later, "t" search for "st"; after 900
    // ms "t" starts afresh.
    const text = now - this.typed.at < TYPING_PAUSE ? this.typed.text + letter : letter
    this.typed = { text, at: now }
    if (!this.isReading) this.find(text)
  }

  /** Accents need not be typed: "et" finds "Étape". */
  private find(start: string): void {
    // An empty start would equal the empty beginning of every name and mark the first row.
    if (!start) return
    // Normalizing joins a letter and its separate accent into one character where it can, so that
    // the cut by length fits what was typed.
    const begins = (name: string) => byName.compare(name.normalize().slice(0, start.length), start) === 0
    const index = this.entries.findIndex(({ name }) => begins(name))
    if (index >= 0) this.mark(index)
  }
}
