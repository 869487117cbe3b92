import { emitter } from '@/emitter'
import type { ProgramStore } from '..'
import { recalculate } from './recalculate'

function step(store: ProgramStore, direction: 'undo' | 'redo'): void {
  store.state.roadbook.commandHistory[direction]()
  recalculate(store)
  emitter.emit('update-wpm-layer')
}

/** Takes back the last edit, and all that was worked out from it. */
export const undoEdit = (store: ProgramStore): void => step(store, 'undo')

export const redoEdit = (store: ProgramStore): void => step(store, 'redo')
