import { reactive } from 'vue'
import { defaultPreferences } from '../configs/preferences'
import { createRoadbookModule } from './roadbook'
import { followRoute } from './roadbook/followRoute'
import type { RoadbookActions, RoadbookMutations, RoadbookState } from './roadbook/types'
import { Store, type Module } from './store'
import type { ViewActions, ViewMutations, ViewState } from './view/types'

export interface ProgramState {
  roadbook: RoadbookState
  view: ViewState
}

export interface ProgramMutations extends RoadbookMutations, ViewMutations {}
export interface ProgramActions extends RoadbookActions, ViewActions {}

/** The one store of a page, also `window.store`. */
export type ProgramStore = Store<ProgramState, ProgramMutations, ProgramActions>

export function createProgramStore(
  view: Module = { state: reactive({ ...defaultPreferences() }) },
): ProgramStore {
  const store = new Store<ProgramState, ProgramMutations, ProgramActions>({
    roadbook: createRoadbookModule(),
    view,
  })
  const { roadbook } = store.state
  roadbook.commandHistory.reset(roadbook, store.state.view)
  followRoute(store)
  return store
}
