import { isTyping } from './accelerator'

/** The browser's own shortcuts, which would open its panels, print, save or reload the page. */
const BROWSER_KEYS = new Set(['d', 'e', 'f', 'g', 'h', 'j', 'k', 'l', 'n', 'o', 'p', 'r', 's', 't', 'u', 'w'])

/** Keeps the browser around the page from acting like one. */
export function guardPage(): void {
  // A dropped file must not replace the editor; a view that takes drops has had its turn before.
  for (const type of ['dragover', 'drop'] as const)
    addEventListener(type, (event) => {
      if (event.defaultPrevented) return
      event.preventDefault()
      if (type === 'dragover' && event.dataTransfer) event.dataTransfer.dropEffect = 'none'
    })

  addEventListener('keydown', (event) => {
    const modified = event.ctrlKey || event.metaKey
    const isBrowserKey =
      (modified && BROWSER_KEYS.has(event.key.toLowerCase())) ||
      ['F3', 'F5', 'F6', 'F7'].includes(event.key) ||
      (event.altKey && ['ArrowLeft', 'ArrowRight', 'Home'].includes(event.key) && !isTyping(event))
    if (isBrowserKey) event.preventDefault()
  })

  // The buttons that lead back and forth.
  addEventListener('mouseup', (event) => event.button > 2 && event.preventDefault())

  // Text fields keep the system's menu with its cut, copy and paste.
  addEventListener('contextmenu', (event) => {
    const target = event.composedPath()[0]
    const isField = target instanceof HTMLElement && target.matches('input, textarea, [contenteditable]')
    if (!isField) event.preventDefault()
  })
}
