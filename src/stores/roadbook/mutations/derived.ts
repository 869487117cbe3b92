import { t } from '../../../configs/i18nPage'
import { organizerSuite } from '../../../configs/organizerSuite'
import type { RecalculationContext } from '../../../utils/recalculation/context'
import {
  recalculateDistances,
  recalculateTrackTypes,
  refreshDayFieldWarnings,
} from '../../../utils/recalculation/recalculate'
import type { MutationTree } from '../../store'
import type { DerivedMutations, RoadbookState } from '../types'

const context: RecalculationContext = { translate: t, organizerSuite }

export const derivedMutations: MutationTree<RoadbookState, DerivedMutations> = {
  recalculateDistances(state) {
    const { commandHistory, roadbook } = state
    const recalculate = () => recalculateDistances(roadbook, context)
    state.fuelrange = commandHistory.settle(roadbook, recalculate).fuelRange
  },
  recalculateTrackTypes: ({ roadbook }) => recalculateTrackTypes(roadbook),
  refreshDayFieldWarnings: ({ roadbook }) => refreshDayFieldWarnings(roadbook, context),
}
