/*
 * Builds the namespaced store module for the itinerary's rows, totals, validation and flags. Its
 * actions hand requests to a Recalculation, which commits the results back through these
 * mutations. Each call of the factory makes its own state and Recalculation, so no timer or
 * waiting request is shared between stores.
 */
import { shallowReactive } from 'vue'
import { organizerSuite } from '@/configs/organizerSuite'
import { NO_TOTALS } from '@/utils/itinerary/totals'
import { NO_VALIDATION } from '@/utils/itinerary/validation'
import type { ProgramStore } from '..'
import type { ActionTree, Module, MutationTree } from '../store'
import { Recalculation } from './recalculation'
import type { ItineraryState, OwnActions, OwnMutations } from './types'

/**
 * Totals and warnings are made anew each time, so that no state holds the shared constants
 * themselves.
 */
const newItineraryState = (): ItineraryState => ({
  itinerary: [],
  lastRecalculatedAt: 0,
  isRecalculating: false,
  isEditing: false,
  lastError: null,
  totals: { ...NO_TOTALS },
  validation: { ...NO_VALIDATION, warnings: [] },
})

const mutations: MutationTree<ItineraryState, OwnMutations> = {
  setItinerary(state, rows) {
    state.itinerary = rows
    // Recalculation reads this as the sign that a result exists, even when the list of rows is
    // empty.
    state.lastRecalculatedAt = Date.now()
  },
  setIsRecalculating: (state, isRecalculating) => void (state.isRecalculating = isRecalculating),
  setIsEditing: (state, isEditing) => void (state.isEditing = isEditing),
  setLastError: (state, message) => void (state.lastError = message),
  setTotals: (state, totals) => void (state.totals = totals),
  setValidation: (state, validation) => void (state.validation = validation),
  clearItinerary(state) {
    // The flags and the last error are not picked, so clearing leaves them as they are.
    const { itinerary, lastRecalculatedAt, totals, validation } = newItineraryState()
    Object.assign(state, { itinerary, lastRecalculatedAt, totals, validation })
  },
}

/** The itinerary of the open roadbook; it stays empty without the organiser suite. */
export function createItineraryModule() {
  const recalculation = new Recalculation()
  const actions: ActionTree<ProgramStore, OwnActions> = {
    recalculate: async (store, request) => {
      if (organizerSuite) await recalculation.request(store, request)
    },
    clear(store) {
      // This must come before the commit: followItinerary can answer clearItinerary with a new
      // request, which a later cancel would drop.
      recalculation.cancel()
      store.commit('itinerary/clearItinerary')
    },
  }
  // The rows are replaced as a whole, so nothing in them needs watching.
  return {
    state: shallowReactive(newItineraryState()),
    mutations,
    actions,
    namespaced: true,
  } satisfies Module
}
