import { phrase } from '@/configs/i18n'
import { notesWidthFor, tulipWidthFor } from '@/formatGeometry'
import type { LayeredElement, WaypointDrawing } from '@/model/elements'
import { isFormat, tulipShift } from '@/model/formats'
import type { Format, Route } from '@/model/types'
import {
  anchorsOf,
  scaleElements,
  shiftElements,
  type CanvasChangeCount,
  type ChangedElements,
} from './elementShifts'

export interface FormatChangePreview extends CanvasChangeCount {
  from: Format
  to: Format
}

export interface FormatChangeResult {
  from: Format
  to: Format
  tulip: CanvasChangeCount
  notes: CanvasChangeCount
}

/** A roadbook upgraded from an older version can have no format. */
export function formatOf({ current_style }: Pick<Route, 'current_style'>): Format {
  return isFormat(current_style) ? current_style : 'cross_country'
}

function notesRatio(from: Format, to: Format): number {
  return notesWidthFor(to) / notesWidthFor(from)
}

/**
 * Fits every drawing to another format's cells. The route gets its changed waypoints at the very end,
 * so that a failure leaves it as it was. Its `current_style` is left to the caller.
 */
export function applyFormatChange(
  route: Pick<Route, 'current_style' | 'waypoints'>,
  to: Format,
): FormatChangeResult {
  const from = formatOf(route)
  const dx = tulipShift(from, to)
  const ratio = notesRatio(from, to)
  const result = { from, to, tulip: { moved: 0, offCanvas: 0 }, notes: { moved: 0, offCanvas: 0 } }

  const fit = <T extends WaypointDrawing>(
    drawing: T,
    changed: ChangedElements<LayeredElement[] | undefined>,
    count: CanvasChangeCount,
  ): T => {
    count.moved += changed.moved
    count.offCanvas += changed.offCanvas
    return changed.elements === drawing?.elements ? drawing : { ...drawing, elements: changed.elements }
  }
  const waypoints = route.waypoints.map((waypoint) => {
    const { tulip, notes } = waypoint
    const shifted = fit(tulip, shiftElements(tulip?.elements, dx, tulipWidthFor(to)), result.tulip)
    const scaled = fit(notes, scaleElements(notes?.elements, ratio, notesWidthFor(to)), result.notes)
    return shifted === tulip && scaled === notes ? waypoint : { ...waypoint, tulip: shifted, notes: scaled }
  })
  route.waypoints = waypoints
  return result
}

/** What a change would move, and what it would push out of the cells; changes nothing. */
export function previewFormatChange(route: Route, to: Format): FormatChangePreview {
  const from = formatOf(route)
  const dx = tulipShift(from, to)
  const ratio = notesRatio(from, to)
  const preview = { from, to, moved: 0, offCanvas: 0 }

  const look = (
    elements: readonly LayeredElement[] | undefined,
    moves: boolean,
    move: (x: number) => number,
    [before, after]: [number, number],
  ) => {
    for (const element of elements ?? []) {
      const anchors = anchorsOf(element)
      if (anchors.length === 0) continue
      if (moves) preview.moved++
      const wasInside = anchors.every((x) => x >= 0 && x <= before)
      if (wasInside && anchors.some((x) => move(x) < 0 || move(x) > after)) preview.offCanvas++
    }
  }
  for (const { tulip, notes } of route.waypoints) {
    look(tulip?.elements, dx !== 0, (x) => x + dx, [tulipWidthFor(from), tulipWidthFor(to)])
    look(notes?.elements, ratio !== 1, (x) => x * ratio, [notesWidthFor(from), notesWidthFor(to)])
  }
  return preview
}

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
