import { IS_MAC } from '@/constants'

const TEXT_FIELD = 'textarea, input:not([type="checkbox"], [type="radio"], [type="range"], [type="color"])'
const TAKES_KEYS = `input, textarea, select, dialog, [role="dialog"], [role="alertdialog"], [role="menu"]`

export const isTextField = (target: unknown): target is HTMLInputElement | HTMLTextAreaElement =>
  target instanceof HTMLElement && target.matches(TEXT_FIELD)

/** Whether a key without a modifier is for the field, dialog or menu that has the focus, and for nothing behind it. */
export function isKeyTaken(event: KeyboardEvent): boolean {
  const target = event.composedPath()[0]
  return target instanceof HTMLElement && (target.isContentEditable || target.closest(TAKES_KEYS) !== null)
}

/** False for the menu bar and the dialogs of the system, which stand beside the page's body. */
export const isOnPage = (target: EventTarget | null): target is Element =>
  target instanceof Element && document.body.contains(target)

/** The Latin letter of the pressed key, so that shortcuts work on a Greek or Russian keyboard too. */
export const keyOf = ({ key, code }: KeyboardEvent): string =>
  /^Key[A-Z]$/.test(code) && !/^[a-z]$/i.test(key) ? code.slice(3).toLowerCase() : key.toLowerCase()

/** Whether the system's own modifier for commands is held. */
export function cmdOrCtrl(event: Pick<MouseEvent, 'ctrlKey' | 'metaKey'>): boolean {
  return IS_MAC ? event.metaKey : event.ctrlKey
}
