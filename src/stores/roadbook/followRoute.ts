import type { ProgramStore } from '..'
import type { RoadbookMutations } from './types'

/** Mutations that write what the file keeps, but leave it to us to call the roadbook unsaved. */
const STORED_QUIETLY: ReadonlySet<string> = new Set<keyof RoadbookMutations>([
  'updateField',
  'updateRoadbookMetadata',
  'updateWaypointSettings',
  'updateWaypointHeadingSettings',
  'setCustomURL',
  'overrideSmartTag',
  'setTulipReviewStatus',
  'addIconAsset',
])

/** After every mutation, tells the views what has become different in the route. */
export function followRoute(store: ProgramStore): void {
  const state = store.state.roadbook
  store.subscribe(({ type }) => {
    const before = state.revisions.route
    state.revisions.follow(state.roadbook)
    if (STORED_QUIETLY.has(type) && state.revisions.route !== before) state.needsSave = true
  })
}
