import { isInView } from '@/components/list/scrolling'
import { emitter } from '@/emitter'
import type { ProgramStore } from '@/stores'
import { reviewStatusOf } from '@/utils/autoTulip/review'

/** Opens the review of drafted tulips where there is one to do, and shows the waypoint that it has come to. */
export function followTulipReview(store: ProgramStore): void {
  const { view, roadbook } = store.state

  function start(): void {
    const { waypoints } = roadbook.roadbook
    const shown = roadbook.revisions.shown.map((index) => waypoints[index]!)
    const first =
      shown.find((waypoint) => reviewStatusOf(waypoint) === 'auto') ??
      shown.find((waypoint) => reviewStatusOf(waypoint))
    store.commit('toggleAutoTulipReview', first?.t_uuid ?? true)
  }
  function select(uuid: string): void {
    const index = roadbook.revisions.indexOf(uuid)
    if (index < 0) return
    // A row that was clicked stays under the pointer, which may be about to draw in it.
    const isAtHand = roadbook.selectedWptId === index && isInView(uuid)
    store.commit('waypointSelected', index)
    if (!isAtHand) store.commit('scrollRoadbookTo', index)
  }

  store.watch(() => view.autoTulipReviewTrigger, start)
  store.watch(
    () => [view.autoTulipVectorOnly, roadbook.roadbook],
    () => {
      if (view.autoTulipVectorOnly) start()
      else if (view.autoTulipReview) emitter.emit('atr-close')
    },
    { immediate: true },
  )
  emitter.on('atr-edit', select)
  emitter.on('atr-navigate', ({ t_uuid }) => select(t_uuid))
  emitter.on('atr-close', () => store.commit('toggleAutoTulipReview', false))
}
