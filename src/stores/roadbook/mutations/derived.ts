import { t } from '../../../configs/i18nPage'
import type { RecalculationContext } from '../../../utils/recalculation/context'
import {
  recalculateDistances,
  recalculateTrackTypes,
  refreshDayFieldWarnings,
} from '../../../utils/recalculation/recalculate'
import type { MutationTree } from '../../store'
import type { DerivedMutations, RoadbookState } from '../types'

const context: RecalculationContext = { translate: t, organizerSuite: __ORGANIZER_SUITE__ }

export const derivedMutations: MutationTree<RoadbookState, DerivedMutations> = {
  recalculateDistances(state) {
    state.fuelrange = recalculateDistances(state.roadbook, context).fuelRange
  },
  recalculateTrackTypes: ({ roadbook }) => recalculateTrackTypes(roadbook),
  refreshDayFieldWarnings: ({ roadbook }) => refreshDayFieldWarnings(roadbook, context),
}
