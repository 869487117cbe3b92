import type { Waypoint } from '@/model/types'
import { arrangeNotes, makeWay } from '@/utils/drawing/edits/arrangeNotes'
import { keepPlaces } from '@/utils/drawing/notesLayout/notesPlaces'
import type { DrawingBase } from '../DrawingBase'

/**
 * The notes as the layout assistant wants them, while it is on; `added` is what has just come in or been typed, and
 * may still be typed on.
 */
export function rearrange(
  cell: DrawingBase,
  waypoint: Waypoint,
  added?: string,
  isOpen = false,
  top?: number,
): Waypoint {
  const { kind, scene } = cell
  if (kind !== 'notes' || !scene) return waypoint
  return cell.isAssisted && !keepPlaces(waypoint.notes.elements)
    ? arrangeNotes(waypoint, scene, isOpen ? added : undefined)
    : makeWay(waypoint, added, scene, top)
}
