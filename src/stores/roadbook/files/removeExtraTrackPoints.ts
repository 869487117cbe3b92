/*
 * Thins the route's hidden track points, after a question unless the caller skips it, and tells
 * the user how many went. Under a loader the hidden points are counted, the thinned list is put in
 * the route, the map is waited for and the points are counted again. If thinning throws, an error
 * toast ends the run, so neither the success text nor the usage report follows.
 */
import { t } from '@/configs/i18nPage'
import type { ProgramStore } from '@/stores'
import { requestRemoveTrackPointsConfirm, waitForMapIdle } from '@/stores/roadbook/actions/questions'
import { rewriteRoute } from '@/stores/roadbook/rewriteRoute'
import { underLoader } from '@/stores/underLoader'
import { toast } from '@/toasts'
import { reportFeature } from '@/services/usage/analytics'
import { collectProtectedTrackPointIds } from '@/utils/drawing/etMarkers/protectedTrackPoints'
import {
  countHidden,
  previewThinning,
  thinTrackPoints,
  TRACK_THINNING_EPSILON,
} from '@/utils/route/track/thinning'

/** Takes out the hidden track points that the route's shape does not need. There is no undo. */
export async function removeExtraTrackPoints(
  store: ProgramStore,
  { skipConfirm = false } = {},
): Promise<void> {
  if (!skipConfirm) {
    if (!(await requestRemoveTrackPointsConfirm(previewOf(store)))) return
  }
  await underLoader(store, t('Removing extra track points...'), async () => {
    const { waypoints } = store.state.roadbook.roadbook
    const before = countHidden(waypoints)
    try {
      thin(store)
    } catch (error) {
      console.error('[removeExtraTrackPoints] failed:', error)
      return toast.error(t('Could Not Remove Extra Track Points.'))
    }
    await waitForMapIdle()
    // The list is read from the store again, because thin assigns a new one to the route and the
    // one taken above is the list before thinning.
    tell(before, countHidden(store.state.roadbook.roadbook.waypoints))
    reportFeature('remove_extra_track_points', store.state.roadbook.roadbook.current_style)
  })
}

/** The figures of the question, which is asked without them too. */
function previewOf(store: ProgramStore): ReturnType<typeof previewThinning> | undefined {
  try {
    return previewThinning(store.state.roadbook.roadbook.waypoints)
  } catch (error) {
    console.warn('[removeExtraTrackPoints] cannot be tried out:', error)
    return undefined
  }
}

function thin(store: ProgramStore): void {
  rewriteRoute(store, (route) => {
    const { waypoints } = route
    // The ids come from the same list that is thinned, so they are collected before it is
    // replaced.
    const needed = collectProtectedTrackPointIds(waypoints)
    route.waypoints = thinTrackPoints(waypoints, TRACK_THINNING_EPSILON, needed)
  })
  // Indices shift once points are gone, so a kept selection could mean another waypoint.
  store.commit('setState', {
    selectedWptId: -1,
    selectedWptUuid: '-1',
    multiSelectEnd: -1,
    boundingBoxSelection: [],
  })
}

function tell(before: number, after: number): void {
  // With 1200 hidden points before and 300 after, 900 is reported; 0 selects the other text.
  const removed = before - after
  toast.success(
    removed > 0
      ? t('Removed {{removed}} extra track points. {{before}} down to {{after}}.', {
          removed: removed.toLocaleString(),
          before: before.toLocaleString(),
          after: after.toLocaleString(),
        })
      : t('No extra track points to remove — this track is already as thin as it gets.'),
  )
}
