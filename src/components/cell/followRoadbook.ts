import { ref, watch } from 'vue'
import type { DrawingBase } from './DrawingBase'

const pixelRatio = ref(devicePixelRatio)
addEventListener('resize', () => (pixelRatio.value = devicePixelRatio))

/** Keeps a cell in step with the roadbook; the result ends that. */
export function followRoadbook(cell: DrawingBase): () => void {
  const { roadbook, view } = cell.store.state
  // A cell in view looks at every change of the roadbook, and draws only what differs. It is drawn
  // anew as well when the page is zoomed.
  return watch(
    () => cell.visible.value && [roadbook.revisions.route, view.layoutAssistant, pixelRatio.value],
    (now) => now && void cell.renderAll(),
  )
}
