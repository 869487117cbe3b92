import { registerViewPersister } from '@/utils/route/commands/mirrorRoadbookSetting'
import { createRoadbookModule } from './roadbook'
import { followRoute } from './roadbook/followRoute'
import type { RoadbookActions, RoadbookMutations, RoadbookState } from './roadbook/types'
import { Store } from './store'
import { createViewModule } from './view'
import { debouncedWriteState } from './view/persistence'
import type { ViewActions, ViewMutations, ViewState } from './view/types'

export interface ProgramState {
  roadbook: RoadbookState
  view: ViewState
}

export interface ProgramMutations extends RoadbookMutations, ViewMutations {}
export interface ProgramActions extends RoadbookActions, ViewActions {}

/** The one store of a page, also `window.store`. */
export type ProgramStore = Store<ProgramState, ProgramMutations, ProgramActions>

export function createProgramStore(): ProgramStore {
  const store = new Store<ProgramState, ProgramMutations, ProgramActions>({
    roadbook: createRoadbookModule(),
    view: createViewModule(),
  })
  const { roadbook, view } = store.state
  registerViewPersister(() => debouncedWriteState(view))
  roadbook.commandHistory.reset(roadbook, view)
  followRoute(store)
  return store
}
