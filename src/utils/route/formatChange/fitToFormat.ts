/*
 * Refits waypoints from one format to another through a temporary record. applyFormatChange
 * replaces the waypoints of the object it is given, so the caller's array is not reassigned, and
 * the result has to be read from the record after that call.
 */
import type { Format, Waypoint } from '@/model/types'
import { keepInside } from '@/utils/drawing/edits/keepInside'
import { cellSize } from '@/utils/drawing/tulip/frame'
import { isOffCanvas } from './elementShifts'
import { applyFormatChange } from './formatChange'

/** Waypoints from a roadbook of another format, with their drawings whole in this one's cells. */
export function fitToFormat(waypoints: Waypoint[], from: Format, to: Format): Waypoint[] {
  const copied = { current_style: from, waypoints }
  const { tulip } = applyFormatChange(copied, to)
  if (from === to || !tulip.offCanvas) return copied.waypoints
  const size = cellSize('tulip', to)
  return copied.waypoints.map((waypoint) => ({
    ...waypoint,
    tulip: {
      ...waypoint.tulip,
      elements: waypoint.tulip.elements.map((element) =>
        isOffCanvas(element, size.width) ? keepInside(element, size) : element,
      ),
    },
  }))
}
