/*
 * Joins the state, mutations and actions of the store's modules into the types that its callers
 * are checked against.
 */
import type { GpsActions, GpsModuleState, GpsMutations } from './gps/types'
import type { EventItineraryActions, EventItineraryMutations, EventItineraryState } from './eventItinerary'
import type { ItineraryActions, ItineraryMutations, ItineraryState } from './itinerary/types'
import type { RoadbookActions, RoadbookMutations, RoadbookState } from './roadbook/types'
import type { Store } from './store'
import type { ViewActions, ViewMutations, ViewState } from './view/types'

/**
 * Each module's state has its own key, as in `state.gps.fix`, while mutations and actions share
 * one flat list of names.
 */
export interface ProgramState {
  roadbook: RoadbookState
  view: ViewState
  gps: GpsModuleState
  itinerary: ItineraryState
  eventItinerary: EventItineraryState
}

/**
 * Two modules that declare the same name with different types fail to compile here.
 */
export interface ProgramMutations
  extends RoadbookMutations, ViewMutations, GpsMutations, ItineraryMutations, EventItineraryMutations {}
export interface ProgramActions
  extends RoadbookActions, ViewActions, GpsActions, ItineraryActions, EventItineraryActions {}

/** The one store of a page, also `window.store`. */
export type ProgramStore = Store<ProgramState, ProgramMutations, ProgramActions>
