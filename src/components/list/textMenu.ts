import { platform } from '@/api/platformAPI'
import { openMenu } from '@/components/shell/HTMLMenu'
import { t } from '@/configs/i18nPage'
import { sanitizePastedText, spliceWithMaxLength } from './pastedText'

type TextField = HTMLInputElement | HTMLTextAreaElement

/** Writes into a field as if it had been typed, so that whatever follows its typing runs. */
function write(field: TextField, text: string): void {
  const start = field.selectionStart ?? field.value.length
  const end = field.selectionEnd ?? start
  const { length } = field.value
  field.value = spliceWithMaxLength(field.value, text, start, end, Math.max(0, field.maxLength))
  const caret = end + field.value.length - length
  field.setSelectionRange(caret, caret)
  field.dispatchEvent(new Event('input', { bubbles: true }))
}

/** Lets the browser paste what a field may hold, and takes the rest out of everything else. */
export function pasteText(event: ClipboardEvent): void {
  const field = event.target as TextField
  const text = event.clipboardData?.getData('text/plain') ?? ''
  const clean = sanitizePastedText(text, field instanceof HTMLTextAreaElement)
  if (clean === text) return
  event.preventDefault()
  write(field, clean)
}

/** The menu of a text field: copy, cut and paste. */
export function openTextMenu(event: MouseEvent): void {
  const field = event.target as TextField
  const selected = field.value.slice(field.selectionStart ?? 0, field.selectionEnd ?? 0)
  const enabled = selected !== ''
  const copy = () => platform.clipboard.writeText(selected)
  openMenu(event, [
    { label: t('Copy'), enabled, click: () => void copy() },
    { label: t('Cut'), enabled, click: () => void copy().then(() => write(field, '')) },
    {
      label: t('Paste'),
      click: async () => {
        const text = await platform.clipboard.readText().catch(() => '')
        if (text) write(field, sanitizePastedText(text, field instanceof HTMLTextAreaElement))
      },
    },
  ])
}
