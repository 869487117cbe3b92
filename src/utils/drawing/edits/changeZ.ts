/*
 * Moves one element within the list of a cell and returns the same waypoint when the element is
 * not found or is already there.
 */
import type { Waypoint } from '@/model/types'
import type { CellKind } from '../tulip/frame'
import { elementsOf, withElements } from './elements'

export type ZChange = 'bringToFront' | 'bringForward' | 'sendBackward' | 'sendToBack'

/** Moves an element in the order of drawing; at the end of the way nothing changes. */
export function changeZ(waypoint: Waypoint, kind: CellKind, eId: string, how: ZChange): Waypoint {
  const elements = elementsOf(waypoint, kind)
  const top = elements.length - 1
  const from = elements.findIndex((element) => element.eId === eId)
  if (from < 0) return waypoint
  const to = {
    bringToFront: top,
    bringForward: Math.min(top, from + 1),
    sendBackward: Math.max(0, from - 1),
    sendToBack: 0,
  }[how]
  if (to === from) return waypoint
  const moved = { ...elements[from]!, z: to }
  // The target index counts after the removal: bringing `a` forward in a, b, c leaves b, c and
  // puts `a` at 1, giving b, a, c.
  return withElements(waypoint, kind, elements.toSpliced(from, 1).toSpliced(to, 0, moved))
}
