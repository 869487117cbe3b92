import type { RoadbookActions, RoadbookMutations, RoadbookState } from './roadbook/types'
import type { Store } from './store'
import type { ViewActions, ViewMutations, ViewState } from './view/types'

export interface ProgramState {
  roadbook: RoadbookState
  view: ViewState
}

export interface ProgramMutations extends RoadbookMutations, ViewMutations {}
export interface ProgramActions extends RoadbookActions, ViewActions {}

/** The one store of a page, also `window.store`. */
export type ProgramStore = Store<ProgramState, ProgramMutations, ProgramActions>
