import type { Route } from '@/model/types'
import type { ProgramStore } from '..'

/**
 * Edits the whole route without a way to undo it. Where that fails, or what follows from it cannot be worked
 * out, the route stays as it was.
 */
export function rewriteRoute(store: ProgramStore, rewrite: (route: Route) => void): void {
  const { roadbook: state, view } = store.state
  const route = state.roadbook
  const before = { ...route }
  try {
    store.commit('rewriteRoute', rewrite)
  } catch (error) {
    Object.assign(route, before)
    route.waypoints.forEach((waypoint, index) => (waypoint.waypointid = index))
    // Nothing has changed, so nothing must follow the next mutation.
    state.revisions.follow(route)
    throw error
  }
  store.commit('initCommandHistory', view)
}
