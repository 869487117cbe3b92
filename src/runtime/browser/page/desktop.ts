import type { MessageBoxResult } from '@/api/platformAPI'
import type { Rectangle } from '@/runtime/runtime'
import controls from '@/styles/control.css?inline'
import variables from '@/styles/variables.css?inline'
import type { Connection } from '../wire/connection'
import {
  askOver,
  type Ask,
  type FileDialog,
  type HostSide,
  type KeyNames,
  type MenuEntry,
  type MessageBox,
  type PageSide,
} from '../wire/desktop'
import { readClipboard, writeClipboard } from './clipboard'
import styles from './desktop.css?inline'
import { element } from './element'
import { FileChooser } from './fileDialog'
import fileDialogStyles from './fileDialog.css?inline'
import { isBrowserKey } from './guard'
import { MenuBar } from './menuBar'
import menuBarStyles from './menuBar.css?inline'
import { openMessageBox } from './messageBox'

/** How often a window is asked whether it has moved: browsers send no event for that. */
const PLACE_MS = 500

function sheet(text: string): CSSStyleSheet {
  const styleSheet = new CSSStyleSheet()
  styleSheet.replaceSync(text)
  return styleSheet
}

/** The host's part in a page: what a native window would have around its content. */
export class Desktop implements PageSide {
  private readonly ask: Ask<HostSide>
  private readonly menuBar: MenuBar
  private readonly root: ShadowRoot
  private readonly boxes = new Map<number, { withdraw(): void }>()

  constructor(connection: Connection, isMac: boolean) {
    this.ask = askOver(connection)
    this.menuBar = new MenuBar(isMac, (key) => void this.ask('clickMenu', key))
    const standsAlone = location.pathname.startsWith('/desktop/')
    const frame = element('velmora-desktop' as 'div', { class: standsAlone ? 'stands-alone' : undefined })
    this.root = frame.attachShadow({ mode: 'open' })
    const colors = variables.replaceAll(':root', ':host')
    this.root.adoptedStyleSheets = [colors, styles, controls, menuBarStyles, fileDialogStyles].map(sheet)
    // The keys of an open dialog are neither the editor's nor the browser's.
    for (const type of ['keydown', 'keyup'] as const)
      this.root.addEventListener(type, (event) => {
        if (type === 'keydown' && isBrowserKey(event as KeyboardEvent, isMac)) event.preventDefault()
        event.stopPropagation()
      })
    const mount = () => document.documentElement.append(frame)
    // Before the page's own scripts run, so that nothing moves under them.
    if (document.readyState === 'loading')
      document.addEventListener('readystatechange', mount, { once: true })
    else mount()
    this.report()
  }

  showMenu(items: MenuEntry[], keyNames: KeyNames): void {
    if (!this.menuBar.node.isConnected) {
      this.root.prepend(this.menuBar.node)
      // The editor fills the room below the bar; `--menu-bar` says how high it is.
      document.adoptedStyleSheets.push(
        sheet(
          `:root { --menu-bar: 30px } body { position: absolute; inset: var(--menu-bar) 0 0; height: auto !important }`,
        ),
      )
    }
    this.menuBar.show(items, keyNames)
  }

  showTitle(title: string): void {
    document.title = title
  }

  showMessageBox(id: number, box: MessageBox): Promise<MessageBoxResult> {
    this.menuBar.close()
    const { answered, withdraw } = openMessageBox(this.root, box)
    this.boxes.set(id, { withdraw })
    return answered.finally(() => this.boxes.delete(id))
  }

  withdrawMessageBox(id: number): void {
    this.boxes.get(id)?.withdraw()
  }

  showFileDialog(dialog: FileDialog): Promise<string[]> {
    this.menuBar.close()
    return new Promise((resolve) => void new FileChooser(this.root, dialog, this.ask, resolve).open())
  }

  /** Called when nobody waits for their answers any more. */
  dismissDialogs(): void {
    for (const dialog of this.root.querySelectorAll('dialog')) dialog.close()
  }

  readClipboard = readClipboard
  writeClipboard = writeClipboard

  contentArea(): Rectangle {
    const { x, y, width, height } = document.body.getBoundingClientRect()
    return { x, y, width, height }
  }

  ping(): void {}

  /** Tells the host what it cannot see from outside: focus, place and the system's colours. */
  private report(): void {
    const dark = matchMedia('(prefers-color-scheme: dark)')
    const highContrast = matchMedia('(prefers-contrast: more)')
    const inverted = matchMedia('(inverted-colors: inverted)')
    const tellTheme = () =>
      void this.ask('themeChanged', {
        dark: dark.matches,
        highContrast: highContrast.matches,
        inverted: inverted.matches,
      })
    for (const query of [dark, highContrast, inverted]) query.addEventListener('change', tellTheme)
    tellTheme()

    const tellFocus = () => void this.ask('focusChanged', document.hasFocus())
    addEventListener('focus', tellFocus)
    addEventListener('blur', tellFocus)
    tellFocus()

    const place = () => [screenX, screenY, outerWidth, outerHeight].join()
    let last = place()
    setInterval(() => {
      if (place() === last) return
      last = place()
      void this.ask('placeChanged')
    }, PLACE_MS)
  }
}
