import type { GpsActions, GpsModuleState, GpsMutations } from './gps/types'
import type { RoadbookActions, RoadbookMutations, RoadbookState } from './roadbook/types'
import type { Store } from './store'
import type { ViewActions, ViewMutations, ViewState } from './view/types'

export interface ProgramState {
  roadbook: RoadbookState
  view: ViewState
  gps: GpsModuleState
}

export interface ProgramMutations extends RoadbookMutations, ViewMutations, GpsMutations {}
export interface ProgramActions extends RoadbookActions, ViewActions, GpsActions {}

/** The one store of a page, also `window.store`. */
export type ProgramStore = Store<ProgramState, ProgramMutations, ProgramActions>
