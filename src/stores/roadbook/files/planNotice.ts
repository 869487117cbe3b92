import { t } from '@/configs/i18nPage'
import type { Route } from '@/model/types'
import { toast } from '@/toasts'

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
