import type { IconElement } from '../../../model/elements'
import type { WaypointIcon } from '../../../model/types'
import type { DrawingCell } from '../DrawingCell'

/** Opens the properties pane beside the pointer. */
export function showIconProperties(
  cell: DrawingCell,
  { clientX, clientY }: MouseEvent,
  icon: IconElement | WaypointIcon,
): void {
  const { waypoint, store } = cell
  if (!waypoint) return
  store.commit('showPropertiesPane', {
    waypointId: waypoint.waypointid,
    obj: icon,
    css: { left: `${clientX - 250}px`, top: `${Math.max(0, clientY - 200)}px` },
    renderAll: (force) => void cell.renderAll(force),
  })
}
