import { emitter, type PageEvents } from '@/emitter'
import type { DrawingBase } from '../DrawingBase'

/** Distance markers follow the point that they measure to while it is dragged on the map. */
export function bindLiveMarkers(cell: DrawingBase): () => void {
  const follow = ({ t_uuid, etIndex, labelText, capText }: PageEvents['live-et-rerender'][0]) => {
    if (!cell.visible.value || cell.uuid !== t_uuid) return
    const heading = Number.parseInt(capText, 10)
    cell.previewMarker({
      index: etIndex,
      distance: labelText.replace(/^(ET|@) /, ''),
      heading: Number.isNaN(heading) ? undefined : heading,
    })
  }
  return emitter.on('live-et-rerender', follow)
}
