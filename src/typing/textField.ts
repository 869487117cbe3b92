import { platform } from '@/api/platformAPI'
import { emitter } from '@/emitter'
import { copiedLetters, ELEMENTS_ON_CLIPBOARD } from '@/utils/drawing/edits/clipboard'
import { isTextField } from '@/utils/keyTarget'

/** The text field that has the focus: the menu's editing commands are for it first. */
export function focusedField(): HTMLInputElement | HTMLTextAreaElement | undefined {
  const { activeElement } = document
  return isTextField(activeElement) ? activeElement : undefined
}

/** The hidden field into which the text of a drawing is typed. */
export const DRAWN_TEXT = '[data-fabric="textarea"]'

/** What is being typed in a drawing becomes a step before the command that its author gives meanwhile. */
export function storeDrawnText(): void {
  if (focusedField()?.matches(DRAWN_TEXT)) emitter.emit('store-typing')
}

/** The field that gives its text away while its author types on. */
let giving: Element | undefined

/** Whether a field has lost its focus only for a moment, or together with the window: its author types on in it. */
export const isTypedOn = ({ target }: Event): boolean =>
  target === giving || target === document.activeElement

/** A field keeps its text to itself until the focus leaves it: what is stored meanwhile would lack it. */
export function storeTypedFields(): void {
  emitter.on('store-typing', () => {
    const field = focusedField()
    if (!field || field.matches(DRAWN_TEXT)) return
    giving = field
    field.blur()
    field.focus({ preventScroll: true })
    giving = undefined
  })
}

/** Beside copied elements the clipboard's plain text names only their kind: a field gets what they say. */
export function pasteLettersIntoFields(): void {
  const paste = async () => {
    const letters = copiedLetters(await platform.clipboard.readRTF()) ?? ELEMENTS_ON_CLIPBOARD
    document.execCommand('insertText', false, letters)
  }
  const takeOver = (event: ClipboardEvent) => {
    if (!focusedField() || event.clipboardData?.getData('text/plain') !== ELEMENTS_ON_CLIPBOARD) return
    event.preventDefault()
    event.stopPropagation()
    void paste()
  }
  addEventListener('paste', takeOver, true)
}
