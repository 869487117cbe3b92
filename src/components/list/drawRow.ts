import { h } from 'vue'
import { renderToString } from 'vue/server-renderer'
import { drawCell, type DrawnCell } from '@/components/cell/drawCell'
import type { Route, Waypoint } from '@/model/types'
import type { StageFacts } from '@/utils/itinerary/stageFacts'
import type { Entry } from './entry'
import RowForeground from './RowForeground.vue'

/** A row drawn without the list. */
export interface DrawnRow {
  tulip: DrawnCell
  notes: DrawnCell
  organizerNotes?: DrawnCell
  /**
   * What is printed over the drawings, in the row's pixels. It belongs to a document of its own, so
   * none of its pictures is loaded.
   */
  foreground: SVGSVGElement
}

export interface RowDrawing {
  /** Draws the organiser's column too, with its times and speeds. */
  stage?: StageFacts
}

/**
 * Draws a waypoint's row off screen, for print, exports and the safety plan. It need not be in the
 * list, which may show only some of the rows, or another roadbook.
 */
export async function drawRow(
  route: Route,
  waypoint: Waypoint,
  { stage }: RowDrawing = {},
): Promise<DrawnRow> {
  const cell = (kind: 'tulip' | 'notes' | 'organizerNotes') => drawCell(route, waypoint, kind)
  const entry = { waypoint, settings: route.settings, format: route.current_style, selected: false }
  const [tulip, notes, organizerNotes, foreground] = await Promise.all([
    cell('tulip'),
    cell('notes'),
    stage && cell('organizerNotes'),
    drawForeground(entry, stage),
  ])
  return { tulip, notes, organizerNotes, foreground }
}

async function drawForeground(entry: Entry, stage: StageFacts | undefined): Promise<SVGSVGElement> {
  const text = await renderToString(h(RowForeground, { entry, stage: stage && (() => stage) }))
  const drawn = new DOMParser().parseFromString(text, 'text/html').querySelector('svg')!
  const isIconShown = entry.waypoint.waypointIcon?.options?.show === true
  for (const part of drawn.querySelectorAll('.unprintable'))
    if (!isIconShown || !part.classList.contains('waypointIcon')) part.remove()
  return drawn
}
