import { nextTick } from 'vue'
import { platform } from '@/api/platformAPI'
import { emitter } from '@/emitter'
import { copiedLetters, ELEMENTS_ON_CLIPBOARD } from '@/utils/drawing/edits/clipboard'
import { isTextField } from '@/utils/keyTarget'

/** The text field that has the focus: the menu's editing commands are for it first. */
export function focusedField(): HTMLInputElement | HTMLTextAreaElement | undefined {
  const { activeElement } = document
  return isTextField(activeElement) ? activeElement : undefined
}

/** Takes back typing, except in a field whose typing is itself a step in the roadbook's history. */
export function undoInField(command: 'undo' | 'redo'): boolean {
  const field = focusedField()
  if (!field || field.matches('[data-undo="roadbook"]')) return false
  // The drawings' texts are typed into a hidden field, whose own history knows nothing of the canvas.
  if (field.matches('[data-fabric="textarea"]')) emitter.emit('undo-typing', command)
  else document.execCommand(command)
  return true
}

/** A field keeps its text to itself until the focus leaves it: what is stored meanwhile would lack it. */
export function storeTypedFields(): void {
  emitter.on('store-typing', () => {
    const field = focusedField()
    if (!field || field.matches('[data-fabric="textarea"]')) return
    const place = field.parentElement?.closest<HTMLElement>('[tabindex]')
    field.blur()
    field.focus({ preventScroll: true })
    // A cell of a table has a field only while it is typed in.
    void nextTick(() => field.isConnected || place?.focus({ preventScroll: true }))
  })
}

/** The keys that take back typing work in a field also while the menu has no edit to undo. */
export function undoByKeysInFields(): void {
  document.addEventListener('keydown', (event) => {
    const isUndoing = (event.ctrlKey || event.metaKey) && /^[zy]$/i.test(event.key)
    const field = focusedField()
    if (isUndoing && field && !field.matches('[data-undo="roadbook"], [data-fabric="textarea"]'))
      event.stopPropagation()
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
