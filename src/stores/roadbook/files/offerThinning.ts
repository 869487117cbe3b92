/*
 * Puts a question to the user of an opened roadbook with a very dense track, then either
 * dispatches the thinning or remembers the refusal by path.
 */
import { platform } from '@/api/platformAPI'
import type { ProgramStore } from '@/stores'
import { requestTrackPointCleanupOnOpen } from '@/stores/roadbook/actions/questions'
import {
  HIGH_TRACK_POINT_THRESHOLD,
  previewThinning,
  thinningIsWorthOffering,
} from '@/utils/route/track/thinning'

const REMEMBERED_REFUSALS = 200

/** Offers to thin the track of a roadbook that has far more points than its shape needs. */
export async function offerThinning(store: ProgramStore, path: string): Promise<void> {
  const { view, roadbook } = store.state
  const { waypoints } = roadbook.roadbook
  if (platform.app.unattended || view.trackPointPromptDismissed.includes(path)) return
  if (waypoints.length <= HIGH_TRACK_POINT_THRESHOLD) return
  const { before, after } = previewThinning(waypoints)
  if (before <= HIGH_TRACK_POINT_THRESHOLD) return
  // Only the points open to removal count in before, so the others are added back: 6000 points
  // with 5990 removable and 0 left compare 6000 with 10.
  if (!thinningIsWorthOffering(waypoints.length, waypoints.length - before + after)) return

  const answer = await requestTrackPointCleanupOnOpen({ before, after })
  if (answer.confirmed) return store.dispatch('removeExtraTrackPoints', { skipConfirm: true })
  if (!answer.dontAskAgain) return
  // New refusals go to the end, so the cap drops the oldest.
  view.trackPointPromptDismissed = [...view.trackPointPromptDismissed, path].slice(-REMEMBERED_REFUSALS)
  store.commit('saveState')
}
