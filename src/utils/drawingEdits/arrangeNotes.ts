/*
 * Lays out the icons and texts of a waypoint's notes and returns a waypoint carrying the result.
 */
import type { Format, RouteSettings, Waypoint } from '../../model/types'
import { hasEtMarkers } from '../etMarkers/etMarkers'
import { arrange } from '../notesLayout/arrange'
import { elementsOf, withElements } from './elements'

/** Tidies the notes. Distance markers stand in rows of their own, which the layout leaves alone. */
export function arrangeNotes(
  waypoint: Waypoint,
  format: Format,
  { notesTextAutoSize }: Pick<RouteSettings, 'notesTextAutoSize'>,
): Waypoint {
  if (hasEtMarkers(waypoint)) return waypoint
  // What counts is the change arrange makes to the elements themselves, so it gets copies; street
  // view icons are not passed on but stay in the list.
  const elements = elementsOf(waypoint, 'notes').map((element) => ({ ...element }))
  arrange(
    elements.filter((element) => element.type === 'Icon').filter((icon) => !icon.isStreetView),
    elements.filter((element) => element.type === 'Text'),
    format,
    false,
    notesTextAutoSize === true,
  )
  return withElements(waypoint, 'notes', elements)
}
