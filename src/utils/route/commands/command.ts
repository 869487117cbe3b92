import type { Route } from '@/model/types'
import type { PreferenceHolder } from './mirrorRoadbookSetting'

/** What an edit may change: the open roadbook and the selection in it. */
export interface OpenRoadbook {
  roadbook: Route
  needsSave: boolean
  selectedWptId: number
  selectedWptUuid: string
  multiSelectEnd: number
  boundingBoxSelection: number[]
}

/**
 * One undoable edit. Records in the route are replaced, never changed, so a command remembers what
 * it took out by keeping the old records themselves.
 */
export interface Command {
  /**
   * Runs once for the edit and again for every redo, then on the state that `undo` has left.
   * Returns false when the edit refuses: nothing has changed then, and nothing is recorded.
   */
  execute(state: OpenRoadbook, view: PreferenceHolder): boolean | void
  undo(state: OpenRoadbook, view: PreferenceHolder): void
}
