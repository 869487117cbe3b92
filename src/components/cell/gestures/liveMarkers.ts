import { emitter, type PageEvents } from '@/emitter'
import { identityOf } from '@/stores/roadbook/changeWaypoint'
import type { DrawingBase } from '../DrawingBase'

/** Distance markers follow the point that they measure to while it is dragged on the map. */
export function bindLiveMarkers(cell: DrawingBase): () => void {
  const follow = ({ etIndex, labelText, capText = '', ...name }: PageEvents['live-et-rerender'][0]) => {
    if (!cell.visible.value) return
    if (cell.uuid !== identityOf(cell.store.state.roadbook, name.t_uuid ?? name.waypointId)) return
    const heading = Number.parseInt(capText, 10)
    cell.previewMarker({
      index: etIndex,
      distance: labelText.replace(/^(ET|@) /, ''),
      heading: Number.isNaN(heading) ? undefined : heading,
    })
  }
  return emitter.on('live-et-rerender', follow)
}
