import { t } from '@/configs/i18nPage'
import { emitter } from '@/emitter'
import type { ProgramStore } from '@/stores'
import { toast } from '@/toasts'
import { reviewStatusOf } from '@/utils/autoTulip/review'
import { DraftedHeadings } from './draftedHeadings'

/** While the route is being edited or recorded, one look a second is enough. */
const LOOK_AFTER_MS = 1000

/** Drafts all tulips when that is asked for, and single ones as the route grows and changes. */
export function followDrafting(store: ProgramStore): void {
  const { view, roadbook } = store.state
  const headings = new DraftedHeadings(store)
  let isDraftingAll = false
  let look: ReturnType<typeof setTimeout> | undefined

  async function draft(uuids: readonly string[]) {
    // What drafting takes is loaded when it is first needed.
    const { draftTulips } = await import('@/stores/autoTulip/draftTulips')
    return draftTulips(store, uuids, (uuid, passage) => headings.note(uuid, passage))
  }

  async function draftAll(): Promise<void> {
    if (isDraftingAll) return
    isDraftingAll = true
    const { waypoints } = roadbook.roadbook
    const entries = roadbook.revisions.shown.map((index) => waypoints[index]!.t_uuid)
    const { open, drafted, partial, failures } = await draft(entries).finally(() => (isDraftingAll = false))
    if (!open) toast.info(t('Nothing to draft: tulips that were drawn by hand or reviewed stay as they are.'))
    if (failures.length && !drafted) toast.error(t('No tulip was drafted: the road data cannot be reached.'))
    else if (failures.length)
      toast.warning(t('Some tulips stay as they are: their roads could not be looked up.'))
    else if (partial)
      toast.warning(t('Some tulips may lack roads: not all of the road data could be reached.'))
  }

  store.watch(() => view.autoTulipRegenerateTrigger, draftAll)
  // Switching it off is how a run is ended.
  store.watch(
    () => view.autoTulipVectorOnly,
    (isOn) => {
      if (!isOn) store.commit('resetAutoTulipGenerating')
    },
  )
  store.watch(
    () => roadbook.roadbook,
    () => {
      store.commit('resetAutoTulipGenerating')
      headings.reset()
    },
  )
  store.watch(
    () => view.autoTulipVectorOnly && roadbook.revisions.geometry,
    () => {
      look ??= setTimeout(() => {
        look = undefined
        const outdated = view.autoTulipVectorOnly ? headings.takeOutdated() : []
        if (outdated.length) void draft(outdated)
      }, LOOK_AFTER_MS)
    },
  )

  const find = (uuid: string) => roadbook.roadbook.waypoints[roadbook.revisions.indexOf(uuid)]
  // The next look finds it elsewhere. What its author has drawn into a draft is worth more than a new one.
  emitter.on('waypoint-moved', (t_uuid) => {
    if (view.autoTulipVectorOnly && reviewStatusOf(find(t_uuid)) === 'approved')
      store.commit('setTulipReviewStatus', { t_uuid, status: 'auto' })
  })
  emitter.on('waypoints-shown', (uuids) => {
    const fresh = uuids.filter((uuid) => !reviewStatusOf(find(uuid)))
    if (view.autoTulipVectorOnly && fresh.length) void draft(fresh)
  })
}
