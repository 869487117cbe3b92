import type { ViewState } from '../view/types'
import type { RoadbookState } from './types'

/** One undoable edit. */
export interface Command {
  /** False when the edit refuses; it is then not recorded. */
  execute(state: RoadbookState, view: Partial<ViewState>): boolean | void
  undo(state: RoadbookState, view: Partial<ViewState>): void
}

/** The undo history of the open roadbook. */
export interface CommandHistory {
  readonly canUndo: boolean
  readonly canRedo: boolean
  executeCommand(command: Command): void
  undo(): void
  redo(): void
}
