/*
 * Passes undo, take back and redo on to the command history, and hands the route itself to a
 * rewriting function without adding a step here.
 */
import type { MutationTree } from '@/stores/store'
import type { HistoryMutations, RoadbookState } from '../types'

export const historyMutations: MutationTree<RoadbookState, HistoryMutations> = {
  undoEdit: ({ commandHistory }) => commandHistory.undo(),
  takeBackEdit: ({ commandHistory }, step) => commandHistory.takeBack(step),
  redoEdit: ({ commandHistory }) => commandHistory.redo(),
  rewriteRoute: ({ roadbook }, rewrite) => rewrite(roadbook),
}
