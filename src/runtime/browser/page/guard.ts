import { isTextField, keyOf } from '@/utils/keyTarget'

/** With Ctrl these edit text; any other letter or digit is a command of the browser. */
const EDITING = /^[acvxyz]$/
/** What macOS does with every program: hide, minimise, quit. */
const SYSTEM = /^[hmq]$/

/** The browser's own shortcuts, which would reload, save or print the page or open another window. */
export function isBrowserKey(event: KeyboardEvent, isMac: boolean, isDevelopment = false): boolean {
  const { ctrlKey, metaKey, altKey, shiftKey } = event
  const key = keyOf(event)
  if (ctrlKey || metaKey) {
    // Writes a sign such as "@".
    if (event.getModifierState('AltGraph')) return false
    if (isMac && metaKey && SYSTEM.test(key)) return false
    if (EDITING.test(key)) return shiftKey && /[ac]/.test(key)
    return /^[a-z1-9]$/.test(key) || key === 'f4' || (shiftKey && key === 'delete')
  }
  if (altKey) return !isMac && ['arrowleft', 'arrowright', 'home'].includes(key)
  if (key === 'f12') return !isDevelopment
  return /^f[13567]$/.test(key) || (shiftKey && key === 'escape')
}

/** A link of any kind and by any button opens in the system's browser, never in a window of this one. */
function sendLinksOut(openExternal: (address: string) => void): void {
  /** The program's own addresses lead nowhere outside of it. */
  const send = (address: string) => new URL(address).origin !== location.origin && openExternal(address)
  const follow = (event: MouseEvent) => {
    const link = event.composedPath().find((node) => node instanceof HTMLAnchorElement)
    if (!link?.href || event.defaultPrevented) return
    event.preventDefault()
    send(link.href)
  }
  addEventListener('click', follow)
  addEventListener('auxclick', (event) => event.button === 1 && follow(event))
  self.open = (address) => {
    if (address) send(new URL(address, location.href).href)
    return null
  }
}

/**
 * A dropped file must not replace the editor; a view that takes drops has had its turn before. Texts and
 * addresses may go into text fields.
 */
function guardDrops(): void {
  let isThing = false
  addEventListener('dragstart', ({ target }) => (isThing = target instanceof HTMLElement && target.draggable))
  addEventListener('dragend', () => (isThing = false))
  const isText = ({ dataTransfer }: DragEvent) =>
    !isThing && dataTransfer?.types.includes('text/plain') && !dataTransfer.types.includes('Files')
  for (const type of ['dragover', 'drop'] as const)
    addEventListener(type, (event) => {
      if (event.defaultPrevented || (isText(event) && isTextField(event.composedPath()[0]))) return
      event.preventDefault()
      if (type === 'dragover' && event.dataTransfer) event.dataTransfer.dropEffect = 'none'
    })
}

interface Surroundings {
  isMac: boolean
  isDevelopment: boolean
  openExternal(address: string): void
}

/** Keeps the browser around the page from acting like one. */
export function guardPage({ isMac, isDevelopment, openExternal }: Surroundings): void {
  sendLinksOut(openExternal)

  guardDrops()

  addEventListener('keydown', (event) => isBrowserKey(event, isMac, isDevelopment) && event.preventDefault())

  // The buttons that lead back and forth.
  addEventListener('mouseup', (event) => event.button > 2 && event.preventDefault())

  // Text fields keep the system's menu with its cut, copy and paste.
  addEventListener('contextmenu', (event) => {
    const target = event.composedPath()[0]
    const isField = target instanceof HTMLElement && target.matches('input, textarea, [contenteditable]')
    if (!isField) event.preventDefault()
  })
}
