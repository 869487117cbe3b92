/*
 * Works out again what follows from the route: distances, fuel range, warnings and track types.
 * followRoute commits both mutations after each edit, distances first, and after a change of
 * language, because the warnings are kept as translated text.
 */
import { t } from '@/configs/i18nPage'
import { organizerSuite } from '@/configs/organizerSuite'
import type { MutationTree } from '@/stores/store'
import type { RecalculationContext } from '@/utils/route/recalculation/context'
import { recalculateDistances } from '@/utils/route/recalculation/recalculate'
import { recalculateTrackTypes } from '@/utils/route/recalculation/trackTypes'
import { beginPhase } from '@/utils/usage/renderTiming'
import type { DerivedMutations, RoadbookState } from '../types'

/** What a recalculation knows of the page. */
export const context: RecalculationContext = { translate: t, organizerSuite }

export const derivedMutations: MutationTree<RoadbookState, DerivedMutations> = {
  recalculateDistances(state) {
    const endPhase = beginPhase('store.recalculateDistances')
    // This calls the imported function, not the mutation of the same name. Fuel range and seeds
    // come back as results and are stored here.
    const { fuelRange, seeds, newWarnings } = recalculateDistances(state.roadbook, context)
    state.fuelrange = fuelRange
    state.commandHistory.keepSeeds(seeds)
    if (newWarnings.length)
      console.warn(
        'Track Color Validation Warnings:',
        newWarnings.map(({ message }) => message),
      )
    endPhase()
  },
  recalculateTrackTypes({ roadbook }) {
    const endPhase = beginPhase('store.recalculateTrackTypes')
    recalculateTrackTypes(roadbook)
    endPhase()
  },
}
