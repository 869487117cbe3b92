/*
 * Builds the program's store from five modules, then attaches what needs its finished state: the
 * writer of view settings, the command history and the follower of the route. The history is reset
 * to the fresh roadbook and view before the route is followed.
 */
import { registerViewPersister } from '@/utils/route/commands/mirrorRoadbookSetting'
import type { ProgramActions, ProgramMutations, ProgramState, ProgramStore } from '.'
import { createGpsModule } from './gps'
import { createEventItineraryModule } from './eventItinerary'
import { createItineraryModule } from './itinerary'
import { createRoadbookModule } from './roadbook'
import { followRoute } from './roadbook/followRoute'
import { Store } from './store'
import { createViewModule } from './view'
import { debouncedWriteState } from './view/persistence'

export function createProgramStore(): ProgramStore {
  // Made first, because the view module is built on this same state.
  const roadbookModule = createRoadbookModule()
  const store = new Store<ProgramState, ProgramMutations, ProgramActions>({
    roadbook: roadbookModule,
    view: createViewModule(roadbookModule.state),
    gps: createGpsModule(),
    itinerary: createItineraryModule(),
    eventItinerary: createEventItineraryModule(),
  })
  const { roadbook, view } = store.state
  registerViewPersister(() => debouncedWriteState(view))
  roadbook.commandHistory.reset(roadbook, view)
  followRoute(store)
  return store
}
