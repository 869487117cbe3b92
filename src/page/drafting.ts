/*
 * Turns one store trigger and two page events into calls of draft, which takes waypoint ids. The
 * trigger drafts every waypoint in revisions.shown and tells failures by toast. Moved and newly
 * shown waypoints are drafted only while view.autoTulipVectorOnly is on, and their outcome is not
 * told. Positions are turned into t_uuid values before the asynchronous work starts, so that it
 * does not depend on an index that an edit may shift.
 */
import { t } from '@/configs/i18nPage'
import { emitter } from '@/emitter'
import type { ProgramStore } from '@/stores'
import { toast } from '@/toasts'
import { reviewStatusOf, waypointsToRegenerateOnMove } from '@/utils/autoTulip/review'

/** Drafts tulips; what that takes is loaded when it is first needed. */
async function draft(store: ProgramStore, uuids: readonly string[]) {
  const { draftTulips } = await import('@/stores/drafting/draftTulips')
  return draftTulips(store, uuids)
}

function tellOutcome({ drafted, failures }: Awaited<ReturnType<typeof draft>>): void {
  // No failures means no message, even when nothing was drafted.
  if (!failures.length) return
  if (drafted) toast.warning(t('Some tulips stay as they are: their roads could not be looked up.'))
  else toast.error(t('No tulip was drafted: the road data cannot be reached.'))
}

/** Drafts all tulips when that is asked for, and single ones as the route grows and changes. */
export function followDrafting(store: ProgramStore): void {
  const { view, roadbook } = store.state
  let isDraftingAll = false

  async function draftAll(): Promise<void> {
    // A trigger that fires during a run is dropped, not queued; the finally below lets the next
    // one in even when drafting throws.
    if (isDraftingAll) return
    isDraftingAll = true
    const { waypoints } = roadbook.roadbook
    try {
      tellOutcome(
        await draft(
          store,
          roadbook.revisions.shown.map((index) => waypoints[index]!.t_uuid),
        ),
      )
    } finally {
      isDraftingAll = false
    }
  }

  store.watch(() => view.autoTulipRegenerateTrigger, draftAll)
  store.watch(
    () => roadbook.roadbook,
    () => store.commit('resetAutoTulipGenerating'),
  )

  emitter.on('waypoint-moved', (t_uuid) => {
    if (!view.autoTulipVectorOnly) return
    const { waypoints } = roadbook.roadbook
    const { force, refresh } = waypointsToRegenerateOnMove(waypoints, roadbook.revisions.indexOf(t_uuid))
    // What its author has drawn into a draft is worth more than a new one.
    const again = [...force, ...refresh].filter((index) => reviewStatusOf(waypoints[index]) !== 'edited')
    const uuids = again.map((index) => waypoints[index]!.t_uuid)
    for (const uuid of uuids) store.commit('setTulipReviewStatus', { t_uuid: uuid, status: 'auto' })
    void draft(store, uuids)
  })
  emitter.on('waypoints-shown', (uuids) => {
    if (!view.autoTulipVectorOnly) return
    const { revisions } = roadbook
    // Waypoints that already have a review status are left out, so showing them again does not
    // draft them anew.
    const fresh = uuids.filter(
      (uuid) => !reviewStatusOf(roadbook.roadbook.waypoints[revisions.indexOf(uuid)]),
    )
    void draft(store, fresh)
  })
}
