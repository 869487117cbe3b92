import { emitter } from '@/emitter'
import type { ProgramStore } from '..'
import { followItinerary } from '../itinerary/rows'
import { keepHandedOn } from './handedOn'
import { derivedMutations } from './mutations/derived'
import { elevationMutations } from './mutations/elevations'
import { historyMutations } from './mutations/history'
import { keptPageMutations } from './mutations/keptMutations'
import { stateMutations } from './mutations/state'
import { followSections } from './wayToSections'

const names = (...tables: object[]): ReadonlySet<string> => new Set(tables.flatMap(Object.keys))

/** What these write was worked out, looked up or noted by the page: the author has changed nothing. */
const NO_EDITS = names(derivedMutations, elevationMutations, keptPageMutations)
/** These say themselves whether the state that they put in place is saved. */
const WHOLE_STATES = names(stateMutations)
/** These bring back what there was, with all that has followed from it. */
const EARLIER_STATES = names(stateMutations, historyMutations)

/**
 * What follows every change of the route, whoever makes it: the views are told, the roadbook is unsaved, all
 * that rests on the change is worked out again, and the map draws its waypoints anew.
 */
export function followRoute(store: ProgramStore): void {
  const state = store.state.roadbook
  const { revisions } = state
  revisions.follow(state.roadbook)
  let drawn = revisions.waypoints
  let isSettling = false
  const tellWays = followSections(store)
  const keepHeaderTexts = keepHandedOn(store)

  function settle(): void {
    isSettling = true
    try {
      store.commit('recalculateDistances')
      store.commit('recalculateTrackTypes')
    } finally {
      isSettling = false
    }
  }

  store.subscribe(({ type }) => {
    const before = revisions.route
    revisions.follow(state.roadbook)
    if (isSettling) return
    const isEdit = revisions.route !== before && !NO_EDITS.has(type)
    if (isEdit && !WHOLE_STATES.has(type)) state.needsSave = true
    // The warnings are kept in words.
    if (isEdit || type === 'setLanguage') settle()
    if (isEdit) {
      const isNew = !EARLIER_STATES.has(type)
      keepHeaderTexts(isNew)
      tellWays(isNew)
    }
    if (revisions.waypoints !== drawn) {
      drawn = revisions.waypoints
      emitter.emit('update-wpm-layer')
    }
    followItinerary(store, type, isEdit)
  })
}
