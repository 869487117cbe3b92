import { notesWidthFor } from '@/formatGeometry'
import type { LayeredElement } from '@/model/elements'
import type { Format, Route, Waypoint } from '@/model/types'
import {
  keepPlaces,
  noteIcons,
  notesPlaces,
  type NotesContext,
} from '@/utils/drawing/notesLayout/notesPlaces'
import { boxOfText, textsOf } from '@/utils/drawing/notesLayout/storedTexts'
import { arrangeNotes } from '@/utils/drawing/edits/arrangeNotes'
import { withElements } from '@/utils/drawing/edits/elements'
import { covers, type Box } from '@/utils/drawing/measure/boxes'
import { boxOf, drawnIcon } from '@/utils/drawing/measure/iconBox'
import { cellSize } from '@/utils/drawing/tulip/frame'
import { shifted } from './elementShifts'
import { formatOf, type Drawings } from './formatChange'
import { neighbourEntry } from '../neighbourEntry'

/** How far parts may reach into each other, or over the cell's edge. */
const EDGE = 2

/** Where the parts of the notes are seen. */
function boxesOf(context: NotesContext): [eId: string, box: Box][] {
  const { texts, icons } = notesPlaces(context)
  return [
    ...noteIcons(context.elements).map((icon): [string, Box] => [
      icon.eId,
      boxOf(drawnIcon(icons.get(icon.eId) ?? icon)),
    ]),
    ...textsOf(context).map(({ text, content, box }): [string, Box] => {
      const place = texts.get(text.eId)
      return [text.eId, place ? boxOfText(place, content) : box]
    }),
  ]
}

/** The parts that lie over another one or over the cell's edge, each time with a name of its own. */
function tanglesOf(context: NotesContext): string[] {
  const { width, height } = cellSize('notes', context.format)
  const boxes = boxesOf(context)
  return boxes.flatMap(([eId, { left, top, right, bottom }], index) => {
    const inner = { left: left + EDGE, top: top + EDGE, right: right - EDGE, bottom: bottom - EDGE }
    const isCut = inner.left < 0 || inner.top < 0 || inner.right > width || inner.bottom > height
    const covered = boxes.slice(0, index).filter(([, other]) => covers(other, inner))
    return [...(isCut ? [eId] : []), ...covered.map(([other]) => `${other} ${eId}`)]
  })
}

/** What the layout assistant gives a part of the notes. */
function placeOf(element: LayeredElement): string {
  if (element.type === 'Text') return String([element.x, element.y, element.fontSize])
  return element.type === 'Icon' ? String([element.x, element.y, element.w, element.scaleX]) : ''
}

/** True for notes that are just as the layout assistant would leave them. */
function isArranged(waypoint: Waypoint, context: NotesContext): boolean {
  const arranged = arrangeNotes(waypoint, context).notes.elements
  return waypoint.notes.elements.every((element, i) => placeOf(element) === placeOf(arranged[i]!))
}

/**
 * Another format has other room for the notes. The layout assistant does its own work anew, from the sizes that
 * they had `before`. So it does where they come to cover each other, which they did not then; but those of another
 * program's roadbook keep their size.
 */
export function untangleNotes(
  { waypoints, settings, current_style: format }: Drawings & Pick<Route, 'settings'>,
  before: Drawings,
): Waypoint[] {
  const from = formatOf(before)
  if (from === format) return waypoints
  return waypoints.map((waypoint, index) => {
    if (!waypoint.show || !waypoint.notes.elements.length) return waypoint
    const next = waypoints[neighbourEntry(waypoints, index, 1)]
    const contextOf = (waypoint: Waypoint, format: Format): NotesContext => {
      const { elements } = waypoint.notes
      return { kind: 'notes', format, settings, waypoint, next, elements }
    }
    const context = contextOf(waypoint, format)
    const old = before.waypoints[index]!
    const known = contextOf(old, from)
    const isFixed = keepPlaces(waypoint.notes.elements)
    if (!isFixed && isArranged(old, known)) {
      const placed: LayeredElement[] = [
        ...noteIcons(known.elements),
        ...textsOf(known).map(({ text }) => text),
      ]
      const elements = known.elements.map((element, i) =>
        placed.includes(element) ? element : waypoint.notes.elements[i]!,
      )
      return arrangeNotes(withElements(waypoint, 'notes', elements), context)
    }
    const tangles = tanglesOf(context)
    if (!tangles.length) return waypoint
    const wasThere = tanglesOf(known)
    if (tangles.every((one) => wasThere.includes(one))) return waypoint
    if (!isFixed) return arrangeNotes(waypoint, context)
    // As they were, in the middle of the cell.
    const shift = (notesWidthFor(format) - notesWidthFor(from)) / 2
    return withElements(
      waypoint,
      'notes',
      old.notes.elements.map((element) => shifted(element, shift)),
    )
  })
}
