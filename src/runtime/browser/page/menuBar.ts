import { isRightToLeft, readingKey } from '@/configs/readingDirection'
import { keyOf } from '@/utils/keyTarget'
import type { KeyNames, MenuEntry } from '../wire/desktop'
import { acceleratorLabel, isTyping, matches } from './accelerator'
import { element } from './element'
import { icon } from './icons'

/** Shortcuts of these roles are the browser's own; the menu only names them. */
const ROLE_KEYS: Record<string, string> = {
  cut: 'CmdOrCtrl+X',
  copy: 'CmdOrCtrl+C',
  paste: 'CmdOrCtrl+V',
}

/** What goes on while its keys are held. */
const REPEATED: ReadonlySet<string> = new Set(['undo', 'redo'])

const SUBMENU_DELAY = 180

interface Panel {
  entries: MenuEntry[]
  node: HTMLElement
  active: number
}

const isChoice = (entry: MenuEntry | undefined) =>
  entry !== undefined && entry.type !== 'separator' && entry.enabled

/** Names that stay as they are, such as "Stage 2 (new).vl2", keep their signs in place in an Arabic menu. */
const ownDirection = (label: string) => (/\p{Script=Arabic}/u.test(label) ? undefined : 'ltr')

/** A question of the page keeps its user from everything else, as a message box does. */
const isPageAsking = () => document.querySelector('[aria-modal="true"]') !== null

function* leaves(entries: MenuEntry[]): Generator<MenuEntry> {
  for (const entry of entries) {
    if (entry.submenu) yield* leaves(entry.submenu)
    else yield entry
  }
}

/**
 * The window's menu bar. It never takes the focus, as a native one doesn't: what is selected or being
 * typed in the editor stays as it is, and the commands of the Edit menu find it.
 */
export class MenuBar {
  readonly node = element('div', { class: 'menu-bar', role: 'menubar' })
  private entries: MenuEntry[] = []
  private keyNames: KeyNames = { Ctrl: 'Ctrl', Shift: 'Shift' }
  /** What the user sees of them, as text. */
  private face = ''
  /** The open menu and its open submenus. */
  private panels: Panel[] = []
  /** Index of the marked top-level menu; -1 while the bar rests. */
  private active = -1
  private altAlone = false
  private hover: ReturnType<typeof setTimeout> | undefined

  constructor(
    private readonly isMac: boolean,
    private readonly click: (key: number) => void,
  ) {
    // The focus stays where it is.
    this.node.addEventListener('mousedown', (event) => event.preventDefault())
    addEventListener('keydown', (event) => this.steer(event), true)
    addEventListener('keydown', (event) => this.runShortcut(event))
    addEventListener('keyup', (event) => this.releaseAlt(event))
    // Alt held for a click or the wheel belongs to what lies under the pointer; it may also have
    // switched to another window.
    for (const use of ['mousedown', 'wheel', 'blur'])
      addEventListener(use, () => (this.altAlone = false), { capture: true, passive: true })
    addEventListener('blur', () => this.close())
    addEventListener('resize', () => this.close())
    addEventListener('mousedown', (event) => !event.composedPath().includes(this.node) && this.close(), true)
  }

  /** Takes a new state of the menu; an open one stays open where it was. */
  show(entries: MenuEntry[], keyNames = this.keyNames): void {
    const face = JSON.stringify(entries, (name, value: unknown) => (name === 'key' ? undefined : value))
    const looksTheSame = face === this.face
    this.face = face
    this.entries = entries
    this.keyNames = keyNames
    if (looksTheSame) return this.renewKeys()
    const wasOpen = this.panels.map(({ active }) => active)
    const { active } = this
    this.closePanels(0)
    this.node.replaceChildren(...entries.map((entry, index) => this.topButton(entry, index)))
    if (wasOpen.length) this.open(active)
    else this.mark(active)
    wasOpen.forEach((index, depth) => {
      this.setActive(depth, index)
      if (depth < wasOpen.length - 1) this.openSubmenu(depth, index)
    })
  }

  /** The rows on the screen stand for the items of the newest menu. */
  private renewKeys(): void {
    let entries = this.entries[this.active]?.submenu
    for (const panel of this.panels) {
      panel.entries = entries ?? []
      entries = panel.entries[panel.active]?.submenu
    }
  }

  private topButton(entry: MenuEntry, index: number): HTMLElement {
    return element(
      'div',
      {
        class: 'menu-title',
        role: 'menuitem',
        'aria-haspopup': 'menu',
        'data-menu-id': entry.id || undefined,
        onmousedown: () => (this.panels.length && this.active === index ? this.close() : this.open(index)),
        onmouseenter: () => this.panels.length && this.active !== index && this.open(index),
      },
      entry.label,
    )
  }

  private mark(index: number): void {
    this.active = index
    ;[...this.node.querySelectorAll(':scope > .menu-title')].forEach((title, at) => {
      title.classList.toggle('active', at === index)
      title.setAttribute('aria-expanded', String(at === index && this.panels.length > 0))
    })
  }

  private open(index: number, first = false): void {
    this.closePanels(0)
    if (isPageAsking()) return
    const entry = this.entries[index]
    const title = this.node.children[index]
    if (!entry || !title) return
    this.addPanel(entry.submenu ?? [], title.getBoundingClientRect(), this.node.offsetHeight)
    if (first) this.step(1)
    this.mark(index)
  }

  close(): void {
    this.closePanels(0)
    this.mark(-1)
  }

  private closePanels(from: number): void {
    clearTimeout(this.hover)
    for (const { node } of this.panels.splice(from)) node.remove()
  }

  /** Opens a menu below its title, or beside the row that it belongs to. */
  private addPanel(entries: MenuEntry[], owner: DOMRect, top: number): void {
    const depth = this.panels.length
    const node = element('div', { class: 'menu', role: 'menu' })
    node.append(...entries.map((entry, index) => this.row(entry, depth, index)))
    this.node.append(node)
    const { width, height } = node.getBoundingClientRect()
    const toRight = depth ? owner.right - 2 : owner.left
    const toLeft = (depth ? owner.left + 2 : owner.right) - width
    const [wanted, turned] = isRightToLeft() ? [toLeft, toRight] : [toRight, toLeft]
    const fits = wanted >= 0 && wanted + width <= innerWidth
    const x = fits || !depth ? wanted : turned
    node.style.left = `${Math.max(0, Math.min(x, innerWidth - width))}px`
    // Never over the bar: the next click on a title would choose something.
    node.style.top = `${Math.max(this.node.offsetHeight, Math.min(top, innerHeight - height - 4))}px`
    this.panels.push({ entries, node, active: -1 })
  }

  private row(entry: MenuEntry, depth: number, index: number): HTMLElement {
    if (entry.type === 'separator') return element('div', { class: 'menu-separator', role: 'separator' })
    const accelerator = entry.accelerator ?? ROLE_KEYS[entry.role ?? '']
    const isCheckbox = entry.type === 'checkbox'
    return element(
      'div',
      {
        class: 'menu-item',
        role: isCheckbox ? 'menuitemcheckbox' : 'menuitem',
        'data-menu-id': entry.id || undefined,
        'aria-disabled': String(!entry.enabled),
        'aria-checked': isCheckbox ? String(entry.checked) : undefined,
        'aria-haspopup': entry.submenu && 'menu',
        onmouseenter: () => this.point(depth, index),
        onclick: () => this.choose(depth, index),
      },
      element('span', { class: 'menu-mark' }, ...(entry.checked ? [icon('check')] : [])),
      element('span', { class: 'menu-label', dir: ownDirection(entry.label) }, entry.label),
      element(
        'span',
        { class: 'menu-keys' },
        accelerator ? acceleratorLabel(accelerator, this.isMac, this.keyNames) : '',
      ),
      element('span', { class: 'menu-more' }, ...(entry.submenu ? [icon('next')] : [])),
    )
  }

  /** The pointer rests on a row: its submenu opens, others close. */
  private point(depth: number, index: number): void {
    this.setActive(depth, index)
    clearTimeout(this.hover)
    this.hover = setTimeout(() => this.openSubmenu(depth, index), SUBMENU_DELAY)
  }

  private setActive(depth: number, index: number): void {
    const panel = this.panels[depth]
    if (!panel) return
    panel.active = index
    ;[...panel.node.children].forEach((row, at) => row.classList.toggle('active', at === index))
    panel.node.children[index]?.scrollIntoView({ block: 'nearest' })
  }

  private openSubmenu(depth: number, index: number): boolean {
    this.closePanels(depth + 1)
    const panel = this.panels[depth]
    const entry = panel?.entries[index]
    const row = panel?.node.children[index]
    if (!entry?.submenu || !entry.enabled || !row) return false
    const owner = row.getBoundingClientRect()
    this.addPanel(entry.submenu, owner, owner.top - 5)
    return true
  }

  private choose(depth: number, index: number): void {
    const entry = this.panels[depth]?.entries[index]
    if (!entry || !isChoice(entry)) return
    if (entry.submenu) {
      this.openSubmenu(depth, index)
      return
    }
    this.close()
    this.click(entry.key)
  }

  /** Moves the mark to the next row that can be chosen. */
  private step(by: 1 | -1): void {
    const depth = this.panels.length - 1
    const panel = this.panels[depth]
    if (!panel) return
    const count = panel.entries.length
    let index = panel.active < 0 && by < 0 ? count : panel.active
    for (let tries = 0; tries < count; tries++) {
      index = (index + by + count) % count
      if (isChoice(panel.entries[index])) return this.setActive(depth, index)
    }
  }

  private stepTitle(by: 1 | -1): void {
    const index = (this.active + by + this.entries.length) % this.entries.length
    if (this.panels.length) this.open(index, true)
    else this.mark(index)
  }

  /** While the menu is in use, the keyboard is the menu's. */
  private steer(event: KeyboardEvent): void {
    this.altAlone = event.key === 'Alt' && !event.ctrlKey && !event.shiftKey && !event.metaKey
    if (this.active < 0 || this.altAlone) return
    event.preventDefault()
    event.stopImmediatePropagation()
    const key = readingKey(event)
    const depth = this.panels.length - 1
    const marked = this.panels[depth]?.active ?? -1
    if (event.key === 'Escape') {
      if (depth > 0) this.closePanels(depth)
      else this.close()
    } else if (event.key === 'ArrowDown') {
      if (depth < 0) this.open(this.active, true)
      else this.step(1)
    } else if (event.key === 'ArrowUp') this.step(-1)
    else if (key === 'ArrowRight') {
      if (this.openSubmenu(depth, marked)) this.step(1)
      else this.stepTitle(1)
    } else if (key === 'ArrowLeft') {
      if (depth > 0) this.closePanels(depth)
      else this.stepTitle(-1)
    } else if (event.key === 'Enter' || event.key === ' ') {
      if (depth < 0) this.open(this.active, true)
      else this.choose(depth, marked)
    } else if (event.key.length === 1) this.jumpTo(event.key)
  }

  private jumpTo(letter: string): void {
    const depth = this.panels.length - 1
    const starts = ({ label }: MenuEntry) => label.toLowerCase().startsWith(letter.toLowerCase())
    const panel = this.panels[depth]
    if (!panel) {
      const index = this.entries.findIndex(starts)
      if (index >= 0) this.open(index, true)
      return
    }
    const order = panel.entries.map((_, index) => (panel.active + 1 + index) % panel.entries.length)
    const next = order.find((index) => isChoice(panel.entries[index]) && starts(panel.entries[index]!))
    if (next !== undefined) this.setActive(depth, next)
  }

  /** Runs after the page's own listeners: what they have taken is not the menu's. */
  private runShortcut(event: KeyboardEvent): void {
    if (event.defaultPrevented || isTyping(event)) return
    const isBarKey = event.key === 'F10' && !event.shiftKey
    const title = this.titleOf(event)
    const entry = [...leaves(this.entries)].find(
      ({ accelerator }) => accelerator && matches(accelerator, event, this.isMac),
    )
    // Last, since it takes a look through all rows, which a held arrow key must not wait for.
    if ((!isBarKey && !entry && title < 0) || isPageAsking()) return
    event.preventDefault()
    if (isBarKey) this.mark(0)
    else if (!entry) this.open(title, true)
    // Whether it applies, the core decides: right after an edit the bar does not know yet.
    else if (!event.repeat || REPEATED.has(entry.id)) this.click(entry.key)
  }

  /** The menu whose name begins with the letter pressed with Alt. On a Mac these keys write special letters. */
  private titleOf(event: KeyboardEvent): number {
    const { altKey, ctrlKey, metaKey } = event
    if (!altKey || ctrlKey || metaKey || this.isMac) return -1
    const letters = [event.key.toLowerCase(), keyOf(event)]
    return this.entries.findIndex(({ label }) => letters.includes(label.charAt(0).toLowerCase()))
  }

  private releaseAlt(event: KeyboardEvent): void {
    if (event.key !== 'Alt' || !this.altAlone || this.isMac) return
    this.altAlone = false
    if (this.active < 0 && !isPageAsking()) this.mark(0)
    else this.close()
  }
}
