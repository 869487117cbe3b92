/** The text field that has the focus: the menu's editing commands are for it first. */
export function focusedField(): HTMLInputElement | HTMLTextAreaElement | undefined {
  const { activeElement } = document
  return activeElement instanceof HTMLInputElement || activeElement instanceof HTMLTextAreaElement
    ? activeElement
    : undefined
}

/** Takes back typing. What is typed on the roadbook's paper is an edit of the roadbook, and no field's own. */
export function undoInField(command: 'undo' | 'redo'): boolean {
  const field = focusedField()
  if (!field || field.closest('#roadbook-info')) return false
  document.execCommand(command)
  return true
}
