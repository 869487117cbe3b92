import { phrase } from '@/configs/i18n'
import { notesWidthFor, tulipWidthFor } from '@/formatGeometry'
import type { LayeredElement } from '@/model/elements'
import { isFormat, tulipShift } from '@/model/formats'
import type { Format, Route, Waypoint } from '@/model/types'
import { elementBox } from '@/utils/drawing/elementBox'
import { middleOf } from '@/utils/drawing/measure/boxes'
import { keepInside } from '@/utils/drawing/edits/keepInside'
import { withTimeInPlace } from '@/utils/drawing/edits/timePlace'
import { cellSize } from '@/utils/drawing/tulip/frame'
import { roadsInside } from '@/utils/drawing/tulip/roadsInside'
import { scaled, shifted } from './elementShifts'

export type Drawings = Pick<Route, 'current_style' | 'waypoints'>

/** A roadbook upgraded from an older version can have no format. */
export function formatOf({ current_style }: Pick<Route, 'current_style'>): Format {
  return isFormat(current_style) ? current_style : 'cross_country'
}

/** What the wider tulip has shown, whole in the narrower one. */
function wholeTulip(elements: readonly LayeredElement[], from: Format, to: Format): LayeredElement[] {
  const size = cellSize('tulip', to)
  return roadsInside(elements, to).map((element) => {
    const box = elementBox(element)
    if (!box || (box.left >= 0 && box.right <= size.width)) return element
    const wasOutside = Math.abs(middleOf(box).x - size.width / 2) > tulipWidthFor(from) / 2
    return wasOutside ? element : keepInside(element, size)
  })
}

/** Wider notes are no higher than they were: what has grown with them comes in from their edge. */
function wholeNote(element: LayeredElement, format: Format): LayeredElement {
  const size = cellSize('notes', format)
  const box = elementBox(element)
  const isCut = box && (box.top < 0 || box.bottom > size.height)
  // Texts find their places whenever they are drawn.
  return isCut && element.type !== 'Text' ? keepInside(element, size, 0) : element
}

/**
 * Fits every drawing to another format's cells. The route gets its changed waypoints at the very end,
 * so that a failure leaves it as it was. Its `current_style` is left to the caller. Answers how many
 * elements had to move or to shrink, since the narrower tulip would have cut them.
 */
export function applyFormatChange(route: Drawings, to: Format): number {
  const from = formatOf(route)
  const dx = tulipShift(from, to)
  if (from === to) return 0
  const ratio = notesWidthFor(to) / notesWidthFor(from)
  let fitted = 0

  const fit = (waypoint: Waypoint): Waypoint => {
    // Formats with the same tulip have the same notes.
    if (dx === 0) return waypoint
    const { tulip, notes } = waypoint
    const moved = tulip.elements.map((element) => shifted(element, dx))
    const whole = dx < 0 ? wholeTulip(moved, from, to) : moved
    fitted += whole.filter((element, index) => element !== moved[index]).length
    const isSame =
      !notes.elements.length && whole.every((element, index) => element === tulip.elements[index])
    if (isSame) return waypoint
    return {
      ...waypoint,
      tulip: { ...tulip, elements: whole },
      notes: { ...notes, elements: notes.elements.map((element) => wholeNote(scaled(element, ratio), to)) },
    }
  }
  route.waypoints = route.waypoints.map((waypoint) => withTimeInPlace(fit(waypoint), to))
  return fitted
}

/** The same number beforehand; changes nothing. */
export const previewFormatChange = (route: Drawings, to: Format): number =>
  applyFormatChange({ ...route }, to)

const TO_CROSS_COUNTRY = [
  phrase(
    'Section headers stop printing and distances run from the start of the stage; the headers stay on the waypoints in case you change back.',
  ),
  phrase(
    'A time control’s hold on a zone exit moves into the itinerary’s TARGET TIME cell, where cross country keeps it.',
  ),
  phrase('The itinerary prints Selective Section start and finish rows instead of one stage row.'),
]

const TO_ROAD_RALLY = [
  phrase(
    'The whole roadbook becomes one section until you mark control zones (Regroup, Service, Parc Fermé) on your time controls.',
  ),
  phrase(
    'Target times you typed into the itinerary for plain controls are DELETED, because road rally takes its timing from the section header’s TIME ALLOWED. Changing back does not bring them back.',
  ),
  phrase('Each special stage prints as one itinerary row, named from its section header.'),
]

/** What the author should know beforehand: translation keys. */
export function formatChangeNotes(from: Format, to: Format): readonly string[] {
  const [wasRoadRally, becomesRoadRally] = [from === 'road_rally', to === 'road_rally']
  if (wasRoadRally === becomesRoadRally) return []
  return becomesRoadRally ? TO_ROAD_RALLY : TO_CROSS_COUNTRY
}
