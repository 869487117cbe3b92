import { effectScope, ref, watch } from 'vue'
import type { DrawingCell } from './DrawingCell'
import { dropUrlIcon, renewPositionCode } from './gestures/upkeep'

const pixelRatio = ref(devicePixelRatio)
addEventListener('resize', () => (pixelRatio.value = devicePixelRatio))

/** Keeps a cell in step with the roadbook; the result ends that. */
export function followRoadbook(cell: DrawingCell): () => void {
  const { roadbook, view } = cell.store.state
  const { revisions } = roadbook
  const scope = effectScope(true)
  scope.run(() => {
    // A cell in view looks at every change of the roadbook, and draws only what differs. It is drawn
    // anew as well when the page is zoomed.
    watch(
      () => cell.isVisible.value && [revisions.route, view.layoutAssistant, pixelRatio.value],
      (now) => now && void cell.renderAll(),
    )
    watch(
      () => {
        void revisions.waypoint(cell.uuid)
        return cell.waypoint
      },
      (now, before) => {
        const stays = now?.lat === before?.lat && now?.lon === before?.lon
        if (!stays) void renewPositionCode(cell, before !== undefined)
        if (before?.customURL && !now?.customURL) dropUrlIcon(cell)
      },
      // A thousand cells may have to look: the rows come first.
      { immediate: true, flush: 'post' },
    )
  })
  return () => scope.stop()
}
