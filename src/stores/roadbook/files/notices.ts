import { platform } from '@/api/platformAPI'
import { toast } from '@/components/shell/toasts'
import { t } from '@/configs/i18nPage'
import type { Route } from '@/model/types'
import type { ProgramStore } from '@/stores'
import { collectProtectedTrackPointIds } from '@/utils/etMarkers/protectedTrackPoints'
import { countAfterThinning, thinningIsWorthOffering, TRACK_THINNING_EPSILON } from '@/utils/track/thinning'
import { requestTrackPointCleanupOnOpen } from '@/stores/roadbook/actions/questions'

const DAY_MS = 86_400_000
/** A published safety plan is taken off the web after this time; its author is told a month before. */
const PLAN_LASTS_DAYS = 180
const PLAN_NOTICE_DAYS = 150

/** Tells when the roadbook's published safety plan leaves the web, or has left it. */
export function tellPlanRemoval({ safetyPlanWeb }: Route, now = Date.now()): void {
  const published = Date.parse(safetyPlanWeb?.publishedAt ?? '')
  // Also false for a date that cannot be read.
  if (!(now - published >= PLAN_NOTICE_DAYS * DAY_MS)) return
  const removal = published + PLAN_LASTS_DAYS * DAY_MS
  const values = { date: new Date(removal).toLocaleDateString() }
  toast.info(
    now >= removal
      ? t(
          "This roadbook's published safety plan was removed on {{date}} (six months after publishing). Publish it again to put it back online.",
          values,
        )
      : t(
          "This roadbook's published safety plan is removed on {{date}} (six months after publishing). Publish it again to keep it online.",
          values,
        ),
  )
}

/** Hidden track points up to which a roadbook stays quick. */
const HIGH_TRACK_POINT_THRESHOLD = 5000
const REMEMBERED_REFUSALS = 200

/** Offers to thin the track of a roadbook that has far more points than its shape needs. */
export async function offerThinning(store: ProgramStore, path: string): Promise<void> {
  const { view, roadbook } = store.state
  const { waypoints } = roadbook.roadbook
  const shown = waypoints.filter(({ show }) => show).length
  const hidden = waypoints.length - shown
  if (platform.app.unattended || hidden <= HIGH_TRACK_POINT_THRESHOLD) return
  if (view.trackPointPromptDismissed.includes(path)) return
  const left = countAfterThinning(waypoints, TRACK_THINNING_EPSILON, collectProtectedTrackPointIds(waypoints))
  if (!thinningIsWorthOffering(waypoints.length, left)) return

  const answer = await requestTrackPointCleanupOnOpen(hidden, Math.max(0, left - shown))
  if (answer.confirmed) return store.dispatch('removeExtraTrackPoints', { skipConfirm: true })
  if (!answer.dontAskAgain) return
  view.trackPointPromptDismissed = [...view.trackPointPromptDismissed, path].slice(-REMEMBERED_REFUSALS)
  store.commit('saveState')
}
