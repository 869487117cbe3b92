import type { LayeredElement } from '../../../model/elements'
import type { Waypoint } from '../../../model/types'
import type { CellContext } from '../cellTexts/cellContext'
import { keepsItsPlaces, noteBoxes, noteIcons, type NotesContext } from '../cellTexts/noteBoxes'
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
  return withElements(waypoint, 'notes', asShown({ ...context, elements, assisted: true }))
}

/** Without the layout assistant an icon stays where it is put, and the notes that it covers make way. */
export function makeWay(
  waypoint: Waypoint,
  added: string | undefined,
  context: Pick<CellContext, 'format' | 'settings' | 'next'>,
): Waypoint {
  const elements = elementsOf(waypoint, 'notes')
  if (!elements.some(({ type, eId }) => type === 'Icon' && eId === added)) return waypoint
  const { format, settings, next } = context
  const shown = asShown({ kind: 'notes', format, settings, next, waypoint, elements, assisted: false, added })
  return withElements(waypoint, 'notes', shown)
}

function asShown(context: NotesContext): LayeredElement[] {
  const places = noteBoxes(context)
  return context.elements.map((element) => {
    const place = element.type === 'Text' && places.get(element.eId)
    return place ? { ...element, ...place, originY: undefined } : element
  })
}
