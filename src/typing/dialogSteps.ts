import type { Command } from '@/utils/route/commands/command'

/** What can be undone in a dialog that has not been answered yet. */
export interface DialogSteps {
  /** What an undo or a redo does there now. */
  next(command: 'undo' | 'redo'): (() => void) | undefined
  /** The roadbook's step that the dialog has opened with, and closes with. */
  opener?: Command
}

const NONE: DialogSteps = { next: () => undefined }
const known = new WeakMap<Element, DialogSteps>()

const dialogOf = (element: Element | null) => element?.closest('[data-undo="dialog"]')

/** Gives the dialog that holds this element steps of its own. */
export function keepDialogSteps(element: Element, steps: DialogSteps): void {
  const dialog = dialogOf(element)
  if (dialog) known.set(dialog, steps)
}

/** The steps of the dialog that has the focus: whoever is answering it does not mean the roadbook beneath. */
export function focusedDialog(): DialogSteps | undefined {
  const dialog = dialogOf(document.activeElement)
  return dialog ? (known.get(dialog) ?? NONE) : undefined
}
