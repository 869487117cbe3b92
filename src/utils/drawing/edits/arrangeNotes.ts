import type { Waypoint } from '../../../model/types'
import type { CellContext } from '../cellTexts/cellContext'
import { keepsItsPlaces, noteBoxes, noteIcons } from '../cellTexts/noteBoxes'
import { textContent } from '../cellTexts/textContent'
import { hasEtMarkers } from '../etMarkers/etMarkers'
import { arrange } from '../notesLayout/arrange'
import { notesRoom } from '../notesLayout/rowOverNotes'
import { elementsOf, withElements } from './elements'

/** Tidies the notes. Distance markers stand in rows of their own, which the layout leaves alone. */
export function arrangeNotes(
  waypoint: Waypoint,
  { format, settings, next }: Pick<CellContext, 'format' | 'settings' | 'next'>,
): Waypoint {
  if (hasEtMarkers(waypoint) || elementsOf(waypoint, 'notes').some(keepsItsPlaces)) return waypoint
  const context: CellContext = { kind: 'notes', format, settings, next, waypoint }
  const elements = elementsOf(waypoint, 'notes').map((element) =>
    element.type === 'Text' ? { ...element, text: textContent(element, context) } : { ...element },
  )
  const texts = elements.filter((element) => element.type === 'Text')
  arrange(noteIcons(elements), texts, format, {
    autoSizeText: settings.notesTextAutoSize === true,
    room: notesRoom(waypoint, settings, format),
  })
  // What is shown is stored too, so that nothing stirs when the assistant is switched off.
  const places = noteBoxes({ ...context, elements, assisted: true })
  return withElements(
    waypoint,
    'notes',
    elements.map((element) => {
      const place = element.type === 'Text' && places.get(element.eId)
      return place ? { ...element, ...place, originY: undefined } : element
    }),
  )
}
