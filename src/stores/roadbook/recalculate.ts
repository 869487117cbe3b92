import type { ProgramStore } from '@/stores'

/** Works out everything that follows from the route, as after each change of it. */
export function recalculate(store: ProgramStore): void {
  store.commit('recalculateDistances')
  store.commit('recalculateTrackTypes')
}
