import { keyOf } from './accelerator'

/** With Ctrl these edit text; any other letter or digit is a command of the browser. */
const EDITING = /^[acvxyz]$/
/** What macOS does with every program: hide, minimise, quit. */
const SYSTEM = /^[hmq]$/

/** The browser's own shortcuts, which would reload, save or print the page or open another window. */
export function isBrowserKey(event: KeyboardEvent, isMac: boolean): boolean {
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
  return /^f[13567]$/.test(key) || (shiftKey && key === 'escape')
}

/** Keeps the browser around the page from acting like one. */
export function guardPage(isMac: boolean): void {
  // A dropped file must not replace the editor; a view that takes drops has had its turn before.
  for (const type of ['dragover', 'drop'] as const)
    addEventListener(type, (event) => {
      if (event.defaultPrevented) return
      event.preventDefault()
      if (type === 'dragover' && event.dataTransfer) event.dataTransfer.dropEffect = 'none'
    })

  addEventListener('keydown', (event) => isBrowserKey(event, isMac) && event.preventDefault())

  // The buttons that lead back and forth.
  addEventListener('mouseup', (event) => event.button > 2 && event.preventDefault())

  // Text fields keep the system's menu with its cut, copy and paste.
  addEventListener('contextmenu', (event) => {
    const target = event.composedPath()[0]
    const isField = target instanceof HTMLElement && target.matches('input, textarea, [contenteditable]')
    if (!isField) event.preventDefault()
  })
}
