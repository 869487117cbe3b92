/*
 * Links request events to the questions put to the user: each listener awaits one answer and emits
 * it as the matching result event. Every call adds the listeners anew, so a second call would ask
 * each question twice.
 */
import { emitter } from '@/emitter'
import {
  requestEtMarkerConfirm,
  requestRemoveTrackPointsConfirm,
  requestReverseTrackConfirm,
  requestTrackPointCleanupOnOpen,
} from '@/stores/roadbook/actions/questions'

/** Shows the program's warnings to whoever asks for them by an event, and answers by another. */
export function answerWarningRequests(): void {
  emitter.on('show-et-marker-warning', async ({ mode }) =>
    emitter.emit('et-marker-warning-result', await requestEtMarkerConfirm(mode)),
  )
  emitter.on('show-reverse-track-warning', async () =>
    emitter.emit('reverse-track-warning-result', await requestReverseTrackConfirm()),
  )
  emitter.on('show-remove-track-points-warning', async (trackPoints) =>
    emitter.emit('remove-track-points-warning-result', await requestRemoveTrackPointsConfirm(trackPoints)),
  )
  emitter.on('show-high-track-point-count', async (trackPoints) => {
    // A bare 40_000 gives before 40_000 and after undefined; { count: 40_000, after: 9000 } passes
    // both numbers on.
    const { count, after } = typeof trackPoints === 'number' ? { count: trackPoints } : trackPoints
    emitter.emit(
      'high-track-point-count-result',
      await requestTrackPointCleanupOnOpen({ before: count, after }),
    )
  })
}
