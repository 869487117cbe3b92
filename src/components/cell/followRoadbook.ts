import { watch } from 'vue'
import { agreedPictures } from '@/stores/webPictures'
import { pixelRatio } from '../basic/pixelRatio'
import type { DrawingBase } from './DrawingBase'

/** Keeps a cell in step with the roadbook; the result ends that. */
export function followRoadbook(cell: DrawingBase): () => void {
  const { roadbook } = cell.store.state
  // A cell in view looks at every change of the roadbook, and draws only what differs. It is drawn
  // anew as well when its pixels change, as they do when the page is zoomed, and when a picture may be loaded.
  return watch(
    () => cell.visible.value && [roadbook.revisions.route, pixelRatio.value, agreedPictures.size],
    (now) => now && void cell.renderAll(),
  )
}
