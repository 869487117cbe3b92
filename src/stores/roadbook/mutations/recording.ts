import type { MutationTree } from '@/stores/store'
import { appendRecordedTrackPoint, markRecordedWaypoint } from '@/utils/recording/recordedPoints'
import type { RecordingMutations, RoadbookState } from '../types'

export const recordingMutations: MutationTree<RoadbookState, RecordingMutations> = {
  appendTrackPoint(state, point) {
    appendRecordedTrackPoint(state.roadbook.waypoints, point)
    state.needsSave = true
  },
  markGpsWaypoint(state, point) {
    if (markRecordedWaypoint(state.roadbook.waypoints, point) !== 'unchanged') state.needsSave = true
  },
}
