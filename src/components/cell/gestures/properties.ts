/*
 * Opens the properties pane for an icon, from a double click on a stop, a menu item or a freshly
 * dropped icon. These ways meet in showIconProperties, which commits the icon and a place near the
 * pointer to the store; without a waypoint nothing opens.
 */
import type { Canvas } from 'fabric'
import type { IconElement } from '@/model/elements'
import type { IconRecord } from '@/model/icons/iconRecord'
import type { WaypointIcon } from '@/model/types'
import type { Command } from '@/utils/route/commands/command'
import { needsPropertiesForItinerary } from '@/utils/controls/controlEditFields'
import { elementsOf } from '@/utils/drawing/edits/elements'
import type { DrawingBase } from '../DrawingBase'

/** A stop's time is set so often that a double click opens it. */
export function bindProperties(cell: DrawingBase, canvas: Canvas): void {
  canvas.on('mouse:dblclick', ({ e, target }) => {
    const element = cell.scene?.elements.find(({ eId }) => eId === target?.eId)
    if (element?.type === 'Icon' && element.name === 'Stop')
      showIconProperties(cell, e as MouseEvent, element)
  })
}

export type ClickPlace = Pick<MouseEvent, 'clientX' | 'clientY'>

/** Opens the properties pane beside the pointer. */
export function showIconProperties(
  cell: DrawingBase,
  { clientX, clientY }: ClickPlace,
  icon: IconElement | WaypointIcon,
  drop?: Command,
): void {
  const { waypoint, store } = cell
  if (!waypoint) return
  // A click at 600, 150 puts the pane at left 350px and top 0px, since 150 - 200 would lie above
  // the window's edge.
  store.commit('showPropertiesPane', {
    t_uuid: waypoint.t_uuid,
    obj: icon,
    css: { left: `${clientX - 250}px`, top: `${Math.max(0, clientY - 200)}px` },
    renderAll: (force) => void cell.renderAll(force),
    drop,
  })
}

/** Opens the properties of a dropped icon that has some, or that the itinerary needs them of. */
export function askForProperties(
  cell: DrawingBase,
  record: IconRecord,
  { eId, drop }: { eId?: string; drop?: Command },
  event: ClickPlace,
): void {
  const { waypoint, store } = cell
  if (!waypoint) return
  // A record with the position wpm means the waypoint's own icon; others are looked up by eId in
  // the drawing the record targets, or else in this cell's.
  const icon =
    record.position === 'wpm'
      ? waypoint.waypointIcon
      : elementsOf(waypoint, record.target ?? cell.kind).find((one) => one.eId === eId)
  if (!icon || (icon.type === 'Text' && !record.options)) return
  const { roadbook } = store.state.roadbook
  if (record.options || needsPropertiesForItinerary(icon as IconElement, roadbook.current_style))
    showIconProperties(cell, event, icon as IconElement, drop)
}
