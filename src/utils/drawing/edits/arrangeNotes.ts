import type { LayeredElement } from '@/model/elements'
import type { Waypoint } from '@/model/types'
import type { CellContext } from '../cellTexts/cellContext'
import { arrangedElements, keepPlaces, notesPlaces, type NotesContext } from '../notesLayout/notesPlaces'
import { drawsMarker } from '../etMarkers/etMarkers'
import { notesRoom } from '../notesLayout/rowOverNotes'
import { cellSize } from '../tulip/frame'
import { changeElement, elementOf, elementsOf, withElements } from './elements'
import { keepInside } from './keepInside'

/** Tidies the notes, in the room that distance markers leave. */
export function arrangeNotes(
  waypoint: Waypoint,
  { format, settings, next }: Pick<CellContext, 'format' | 'settings' | 'next'>,
): Waypoint {
  if (keepPlaces(elementsOf(waypoint, 'notes'))) return waypoint
  const context = { kind: 'notes' as const, format, settings, next, waypoint }
  const elements = arrangedElements(
    { ...context, elements: elementsOf(waypoint, 'notes') },
    notesRoom(waypoint, settings, format),
  )
  // What is shown is stored too, so that nothing stirs when the assistant is switched off.
  return withElements(waypoint, 'notes', asShown({ ...context, elements, assisted: true, arranged: true }))
}

/**
 * Without the layout assistant things stay where they are put, as far as they are whole there: the notes
 * that a new icon covers make way, and a new text finds its room among the icons.
 */
export function makeWay(
  waypoint: Waypoint,
  added: string | undefined,
  { format, settings, next }: Pick<CellContext, 'format' | 'settings' | 'next'>,
): Waypoint {
  const element = elementOf(waypoint, 'notes', added ?? '')
  if (!element) return waypoint
  const isText = element.type === 'Text'
  const whole = isText
    ? waypoint
    : changeElement(waypoint, 'notes', element.eId, () => keepInside(element, cellSize('notes', format), 0))
  return withElements(
    whole,
    'notes',
    asShown({
      kind: 'notes',
      format,
      settings,
      next,
      waypoint: whole,
      elements: whole.notes.elements,
      ...(isText ? { typed: added } : { added }),
    }),
  )
}

/** The loose parts of distance markers where they are drawn: who moves one of them leaves the others there. */
export function markersAsShown(waypoint: Waypoint, context: NotesContext): Waypoint {
  const isLoose = (element: LayeredElement) => drawsMarker(element) && !('etGroup' in element)
  return withElements(waypoint, 'notes', asShown(context, isLoose))
}

/** Distance markers are left out as a rule: they come back to their own places when there is room again. */
function asShown(
  context: NotesContext,
  isMeant = (element: LayeredElement) => !drawsMarker(element),
): LayeredElement[] {
  const { texts, icons } = notesPlaces(context)
  return context.elements.map((element) => {
    if (!isMeant(element)) return element
    const place = element.type === 'Text' && texts.get(element.eId)
    return place ? { ...element, ...place, originY: undefined } : (icons.get(element.eId) ?? element)
  })
}
