import type { LayeredElement } from '@/model/elements'
import type { Waypoint } from '@/model/types'
import type { CellContext } from '../cellTexts/cellContext'
import { textContent } from '../cellTexts/textContent'
import { drawsMarker } from '../etMarkers/etMarkers'
import {
  arrangedPlaces,
  keepPlaces,
  notesPlaces,
  type NotesContext,
  type NotesPlaces,
} from '../notesLayout/notesPlaces'
import { cellSize } from '../tulip/frame'
import { changeElement, elementOf, elementsOf, withElements } from './elements'
import { keepInside } from './keepInside'

type Surroundings = Pick<CellContext, 'format' | 'settings' | 'next'>

const contextOf = (waypoint: Waypoint, { format, settings, next }: Surroundings): NotesContext => ({
  kind: 'notes',
  format,
  settings,
  next,
  waypoint,
  elements: elementsOf(waypoint, 'notes'),
})

/** Tidies the notes, in the room that distance markers leave; `typed` is the one that its author is writing. */
export function arrangeNotes(waypoint: Waypoint, surroundings: Surroundings, typed?: string): Waypoint {
  const context = { ...contextOf(waypoint, surroundings), made: typed ? { eId: typed } : undefined }
  if (keepPlaces(context.elements)) return waypoint
  // A text that the program writes is stored as it reads where it is laid out.
  const elements = context.elements.map((element) =>
    element.type === 'Text' ? { ...element, text: textContent(element, context) } : element,
  )
  return asPlaced(
    { ...context, waypoint: withElements(waypoint, 'notes', elements) },
    arrangedPlaces(context),
  )
}

/**
 * Without the layout assistant things stay where they are put, as far as they are whole there: the notes
 * that a new icon covers make way, and a new text finds its room among the icons.
 */
export function makeWay(
  waypoint: Waypoint,
  made: string | undefined,
  surroundings: Surroundings,
  top?: number,
): Waypoint {
  const element = elementOf(waypoint, 'notes', made ?? '')
  if (!element) return waypoint
  const whole =
    element.type === 'Text'
      ? waypoint
      : changeElement(waypoint, 'notes', element.eId, () =>
          keepInside(element, cellSize('notes', surroundings.format), 0),
        )
  const context = { ...contextOf(whole, surroundings), made: { eId: element.eId, top } }
  return asPlaced(context, notesPlaces(context))
}

/** The loose parts of distance markers where they are drawn: who moves one of them leaves the others there. */
export function markersAsShown(waypoint: Waypoint, context: NotesContext): Waypoint {
  const isLoose = (element: LayeredElement) => drawsMarker(element) && !('etGroup' in element)
  return asPlaced({ ...context, waypoint }, notesPlaces(context), isLoose)
}

/** Distance markers are left out as a rule: they come back to their own places when there is room again. */
function asPlaced(
  { waypoint }: NotesContext,
  { texts, icons }: NotesPlaces,
  isMeant = (element: LayeredElement) => !drawsMarker(element),
): Waypoint {
  const elements = elementsOf(waypoint, 'notes').map((element) => {
    if (!isMeant(element)) return element
    const place = element.type === 'Text' && texts.get(element.eId)
    return place
      ? { ...element, own: undefined, ...place, originY: undefined }
      : (icons.get(element.eId) ?? element)
  })
  return withElements(waypoint, 'notes', elements)
}
