import type { TextElement } from '@/model/elements'
import type { Waypoint } from '@/model/types'
import type { CellKind } from '../tulip/frame'
import { changeElement, elementOf } from './elements'
import { deleteElements, takeOver } from './deleteElements'
import { placeElement, type Placement } from './moveElement'

/** What its author has typed into a text, and its place where that has changed. */
export type TypedText = { text: string } & (Placement | Partial<Record<keyof Placement, undefined>>)

/** Stores what was typed. A text left empty goes. */
export function writeText(waypoint: Waypoint, kind: CellKind, eId: string, typed: TypedText): Waypoint {
  const element = elementOf(waypoint, kind, eId)
  if (element?.type !== 'Text') return waypoint
  if (!typed.text.trim()) return deleteElements(waypoint, kind, [eId])
  const owned = takeOver(waypoint, kind, element)
  return changeElement(owned, kind, eId, () => {
    const written: TextElement = {
      ...(typed.x === undefined ? element : (placeElement(element, typed) as TextElement)),
      text: typed.text,
      new: false,
    }
    // Worked out anew, a value would take the place of what was typed.
    if (element.src?.includes('${')) delete written.src
    if (element.smartTag === 'distance_to_next') written.color = '#000000'
    return written
  })
}
