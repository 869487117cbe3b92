/*
 * Turns the drawing of a notes cell into marks, lines, texts and pictures, placed in the notes
 * frame. The canvas is flattened, marks and printed glyphs are looked for in the whole list, and
 * one pass in drawing order sorts what is left. Both finders answer with the primitives
 * themselves, so the pass must walk the same array that they were given.
 */
import type { ArrowStroke } from './arrows'
import { captionFrom, type DrawnText } from './captions'
import { isGreenRowFill, isRedControlDisc, isStroke } from './classify'
import { DecorationCollector, type DrawnLine } from './decorations'
import { detectPrintedGlyphs } from './glyphClusters'
import { findMarks, type DrawnMarks } from './marks'
import { drawnPictureFrom, type DrawnPicture } from './pictures'
import { flattenCanvas, NOTES_FRAME } from './primitives'

/** What is drawn in a cell, by what becomes of it. */
export interface DrawnCell extends DrawnMarks {
  lines: DrawnLine[]
  texts: DrawnText[]
  pictures: DrawnPicture[]
}

/** Falls more than it leans. */
const pointsDown = ({ tip, tail }: ArrowStroke) => tip.y - tail.y > Math.abs(tip.x - tail.x)

export function parseDrawnNotes(canvas: readonly Element[]): DrawnCell {
  const primitives = flattenCanvas(canvas)
  const { marks, arrows, consumed } = findMarks(primitives, NOTES_FRAME)
  // An arrow from (12, 20) to (10, 50) falls 30 and leans 2, so it is taken out here and never
  // reaches the decorations.
  for (const { stroke, prim } of arrows) if (pointsDown(stroke)) consumed.add(prim)
  const printed = detectPrintedGlyphs(primitives)
  const decorations = new DecorationCollector(NOTES_FRAME)
  // The collector's array is handed over while still empty; the cell relies on it being filled in
  // place.
  const cell: DrawnCell = { ...marks, lines: decorations.lines, texts: [], pictures: [] }
  for (const primitive of primitives) {
    const { element } = primitive
    if (consumed.has(primitive) || printed.has(primitive)) continue
    if (isGreenRowFill(element) || isRedControlDisc(element)) continue
    if (isStroke(element)) {
      decorations.add(primitive)
      continue
    }
    decorations.breakRun()
    if (element.localName === 'ftext') cell.texts.push(...captionFrom(primitive, primitives, NOTES_FRAME))
    if (element.localName === 'fpicture') cell.pictures.push(...drawnPictureFrom(primitive, NOTES_FRAME))
  }
  return cell
}
