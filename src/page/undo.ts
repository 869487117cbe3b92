import { showChange } from '@/components/list/showChange'
import type { ProgramStore } from '@/stores'
import { leaveDrawnText, undoInField } from './typedWords'

/** Takes back the last step, or does it again: a word just typed where the focus is, or else an edit of the roadbook. */
export function undoOrRedo(store: ProgramStore, command: 'undo' | 'redo'): void {
  const { commandHistory } = store.state.roadbook
  if (undoInField(command, commandHistory)) return
  showChange(store, () => {
    const before = commandHistory.currentIndex
    leaveDrawnText()
    if (command === 'redo') return store.commit('redoEdit')
    // What the text has added by closing goes as well.
    for (let steps = commandHistory.currentIndex - before; steps >= 0; steps--) store.commit('undoEdit')
  })
}
