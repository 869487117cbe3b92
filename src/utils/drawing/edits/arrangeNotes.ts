import type { LayeredElement } from '../../../model/elements'
import type { Format, RouteSettings, Waypoint } from '../../../model/types'
import { hasEtMarkers } from '../etMarkers/etMarkers'
import { hasOneNote, noteFontSize, noteIcons } from '../cellTexts/textBox'
import { arrange } from '../notesLayout/arrange'
import { sizesItself } from '../notesLayout/noteTextSize'
import { elementsOf, withElements } from './elements'

/** True for notes that another program's roadbook came with, each part in its place. */
const keepsItsPlaces = (element: LayeredElement) => element.type === 'Text' && element.fontSizeLocked === true

/** Tidies the notes. Distance markers stand in rows of their own, which the layout leaves alone. */
export function arrangeNotes(
  waypoint: Waypoint,
  format: Format,
  { notesTextAutoSize }: Pick<RouteSettings, 'notesTextAutoSize'>,
): Waypoint {
  if (hasEtMarkers(waypoint) || elementsOf(waypoint, 'notes').some(keepsItsPlaces)) return waypoint
  const elements = elementsOf(waypoint, 'notes').map((element) => ({ ...element }))
  const texts = elements.filter((element) => element.type === 'Text')
  arrange(noteIcons(elements), texts, format, false, notesTextAutoSize === true)
  // What is shown is stored too, so that nothing changes its size when the assistant is switched off.
  if (notesTextAutoSize === true && !hasOneNote(elements))
    for (const text of texts.filter(sizesItself)) text.fontSize = noteFontSize(text, { elements, format })
  return withElements(waypoint, 'notes', elements)
}
