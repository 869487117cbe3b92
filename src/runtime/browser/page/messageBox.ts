/*
 * Shows a modal dialog and turns whichever way it ends into one promise of a button index and the
 * checkbox state. Button clicks, the dialog's own closing and the caller's `withdraw` all run
 * through the same inner function, and the first of them settles the result. A dismissal without a
 * button takes its index from the box itself.
 */
import type { MessageBoxResult } from '@/api/platformAPI'
import { readingKey } from '@/configs/readingDirection'
import type { MessageBox } from '../wire/desktop'
import { element } from './element'
import { icon, type IconName } from './icons'

/** Where a box names no answer for its dismissal, the button that reads like one. */
function cancelIndex({ cancelId, buttons = [] }: MessageBox): number {
  if (cancelId !== undefined) return cancelId
  // With ['Save', 'No'] this gives 1; with ['OK'] the search gives -1, which becomes 0.
  return Math.max(
    0,
    buttons.findIndex((label) => /^(cancel|no)$/i.test(label)),
  )
}

/** Opens a message box inside the given root. `withdraw` closes it as if the user had dismissed it. */
export function openMessageBox(root: ParentNode & Node, box: MessageBox) {
  const { type = 'none', title, message, detail, buttons = [], defaultId = 0, checkboxLabel } = box
  const checkbox = element('input', { type: 'checkbox', checked: box.checkboxChecked })
  let resolve: (answer: MessageBoxResult) => void
  const answered = new Promise<MessageBoxResult>((settle) => (resolve = settle))

  // After a click, closing queues a close event whose handler runs this again: the promise ignores
  // the second answer, and closing a closed dialog fires nothing, so it ends there.
  const answer = (response: number) => {
    resolve({ response, checkboxChecked: checkbox.checked })
    // Closing gives the focus back to the box beneath; removing alone would not.
    dialog.close()
    dialog.remove()
  }
  const choices = buttons.map((label, index) =>
    element(
      'button',
      { type: 'button', class: index === defaultId ? 'primary' : '', onclick: () => answer(index) },
      label,
    ),
  )
  const dialog = element(
    'dialog',
    {
      class: 'message-box',
      role: 'alertdialog',
      'aria-label': message,
      onclose: () => answer(cancelIndex(box)),
      onkeydown: (event: KeyboardEvent) => {
        const step = { ArrowRight: 1, ArrowLeft: -1 }[readingKey(event)]
        const focused = choices.findIndex((choice) => choice.matches(':focus'))
        // Adding the length keeps the sum from going negative: with three buttons, a step of -1
        // from 0 gives 2.
        if (step && focused >= 0) choices[(focused + step + choices.length) % choices.length]?.focus()
      },
    },
    element(
      'div',
      { class: 'message' },
      ...(type === 'none' ? [] : [icon(type satisfies IconName)]),
      element(
        'div',
        {},
        ...(title && title !== message ? [element('p', { class: 'title' }, title)] : []),
        element('h2', {}, message),
        ...(detail ? [element('p', { class: 'detail' }, detail)] : []),
        ...(checkboxLabel ? [element('label', {}, checkbox, checkboxLabel)] : []),
      ),
    ),
    element('div', { class: 'buttons' }, ...choices),
  )
  // A dialog has to be in the document before it can open as a modal.
  root.append(dialog)
  dialog.showModal()
  choices[defaultId]?.focus()
  return { answered, withdraw: () => answer(cancelIndex(box)) }
}
