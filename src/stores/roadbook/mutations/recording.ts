/*
 * Writes recorded points straight into the waypoints, without a step of the history, and adjusts
 * the selection where marking a point calls for it.
 */
import type { MutationTree } from '@/stores/store'
import { moveSelection } from '@/utils/route/commands/selection'
import { appendRecordedTrackPoint, markRecordedWaypoint } from '@/utils/route/recording/recordedPoints'
import type { RecordingMutations, RoadbookState } from '../types'

export const recordingMutations: MutationTree<RoadbookState, RecordingMutations> = {
  appendTrackPoint(state, point) {
    appendRecordedTrackPoint(state.roadbook.waypoints, point)
  },
  markGpsWaypoint(state, point) {
    const { waypoints } = state.roadbook
    const result = markRecordedWaypoint(waypoints, point)
    if (result === 'unchanged') return
    // Read after marking, which may lengthen the list. With 12 waypoints now, positions 0 to 10
    // map to themselves and 11 to undefined.
    const marked = waypoints.length - 1
    if (result === 'added-cleared')
      moveSelection(state, (position) => (position < marked ? position : undefined), marked)
  },
}
