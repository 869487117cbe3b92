import { showChange } from '@/components/list/showChange'
import type { ProgramStore } from '@/stores'
import { focusedDialog } from '@/typing/dialogSteps'
import { canUndoInField, leaveDrawnText, undoInField } from '@/typing/typedWords'

/** What is entered in a dialog goes before the edit that has opened it; older edits are not the dialog's. */
function isRoadbooksTurn({ state }: ProgramStore, command: 'undo' | 'redo'): boolean {
  const dialog = focusedDialog()
  return !dialog || (command === 'undo' && state.roadbook.commandHistory.isLast(dialog.opener))
}

export function canUndoOrRedo(store: ProgramStore, command: 'undo' | 'redo'): boolean {
  const { commandHistory } = store.state.roadbook
  if (canUndoInField(command, commandHistory) || focusedDialog()?.next(command)) return true
  const hasStep = command === 'undo' ? commandHistory.canUndo() : commandHistory.canRedo()
  return hasStep && isRoadbooksTurn(store, command)
}

/**
 * Takes back the last step, or does it again: a word just typed where the focus is, what was chosen in a dialog, or
 * else an edit of the roadbook.
 */
export function undoOrRedo(store: ProgramStore, command: 'undo' | 'redo'): void {
  const { commandHistory } = store.state.roadbook
  if (undoInField(command, commandHistory)) return
  const chosen = focusedDialog()?.next(command)
  if (chosen) return chosen()
  if (!isRoadbooksTurn(store, command)) return
  showChange(store, () => {
    const before = commandHistory.currentIndex
    leaveDrawnText()
    if (command === 'redo') return store.commit('redoEdit')
    // What the text has added by closing goes as well.
    for (let steps = commandHistory.currentIndex - before; steps >= 0; steps--) store.commit('undoEdit')
  })
}
