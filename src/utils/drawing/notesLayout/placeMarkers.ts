import { ET_GROUP_LEFT_INSET, ET_ROW_HEIGHT, ET_ROW_TOP, NOTES_WIDTH } from '@/constants'
import { notesWidthFor } from '@/formatGeometry'
import type { IconElement, TextElement } from '@/model/elements'
import { numberOr } from '@/utils/data/numberOr'
import type { CellContext } from '../cellTexts/cellContext'
import { markerLabels } from '../cellTexts/iconLabels'
import { isHeading, textContent } from '../cellTexts/textContent'
import { boxAround, covers, isWithin, type Box } from '../measure/boxes'
import type { TextPlace } from './flow'
import { drawnIcon } from '../measure/iconBox'
import { suffixSize, widthOf } from '../measure/textMeasure'
import { drawsMarker, getEtMarkers } from '../etMarkers/etMarkers'
import { MARKER_FONT_SIZE, MARKER_GLYPH_WIDTH, MARKER_SPACING } from '../etMarkers/markerLook'
import { markersRoom } from './markersRoom'

/** How distance markers are drawn among their notes. */
export interface MarkerPlaces {
  /** The parts that are not drawn as they are stored, by `eId`. */
  texts: ReadonlyMap<string, TextPlace>
  icons: ReadonlyMap<string, IconElement>
  /** What the other notes leave free. */
  lines: readonly Box[]
}

/** Height of digits, as a share of the font size. */
const DIGITS = 0.75
/** The white at the sides of the sign before a distance. */
const GLYPH_EDGE = 3
const GAP = 4
/** Height of a marker's line, in which its yellow ground touches no other. */
const LINE_HEIGHT = 33
/** The smallest that a crowd of markers gets, as a share of the usual size. */
const SMALLEST = 0.28

/** A part of a marker with its centre and the size of its letters, on which its width depends. */
interface Part {
  element: IconElement | TextElement
  widthAt(fontSize: number): number
  x: number
  y: number
  fontSize: number
  isMoved?: boolean
}

/** A marker, its parts from left to right. */
type Line = readonly Part[]

function partOf(element: IconElement | TextElement, context: CellContext): Part {
  const fontSize = MARKER_FONT_SIZE * Math.min(1, notesWidthFor(context.format) / NOTES_WIDTH)
  const stored = { element, x: numberOr(element.x, 0), y: numberOr(element.y, 0), fontSize }
  if (element.type === 'Text') {
    const content = textContent(element, context)
    const [, letters = '', suffix = ''] = /^(.*?)([AC]?)$/s.exec(content) ?? []
    const ems = widthOf(letters) + (isHeading(element) ? 0 : MARKER_SPACING * content.length)
    const widthAt = (size: number) => ems * size + widthOf(suffix) * suffixSize(size)
    return { ...stored, fontSize: numberOr(element.fontSize, fontSize), widthAt }
  }
  if (!element.etGroup) {
    const widthAt = (size: number) => (MARKER_GLYPH_WIDTH * size) / MARKER_FONT_SIZE - 2 * GLYPH_EDGE
    return { ...stored, fontSize: (drawnIcon(element).w / MARKER_GLYPH_WIDTH) * MARKER_FONT_SIZE, widthAt }
  }

  // One element that draws a whole marker: it has its place by the marker's row.
  const markers = getEtMarkers(context.waypoint)
  const row = markers.findIndex(({ index }) => index === element.etDistanceIndex)
  const { distance, heading = '' } = markerLabels(element, markers[row])
  const side = element.etType === 'distance' ? 0 : 2 * GAP + numberOr(element.w, MARKER_GLYPH_WIDTH)
  const widthAt = (size: number) => (widthOf(distance) + widthOf(heading) + side / MARKER_FONT_SIZE) * size
  return {
    element,
    widthAt,
    x: ET_GROUP_LEFT_INSET + widthAt(MARKER_FONT_SIZE) / 2,
    y: ET_ROW_TOP + ET_ROW_HEIGHT * Math.max(0, row),
    fontSize: MARKER_FONT_SIZE,
    isMoved: true,
  }
}

const rank = ({ element }: Part) => (element.type === 'Icon' ? 0 : isHeading(element) ? 2 : 1)

/** The markers that the notes draw, in their order. */
function linesOf(context: CellContext): Line[] {
  const parts = context.waypoint.notes.elements
    .filter((element): element is IconElement | TextElement => drawsMarker(element))
    .map((element) => partOf(element, context))
  const known = getEtMarkers(context.waypoint).map(({ index }) => index as number | undefined)
  const indexes = new Set([...known, ...parts.map(({ element }) => element.etDistanceIndex)])
  return [...indexes]
    .map((index) => parts.filter(({ element }) => element.etDistanceIndex === index))
    .filter((line) => line.length)
    .map((line) => line.toSorted((one, other) => rank(one) - rank(other)))
}

const boxOfPart = ({ x, y, fontSize, widthAt }: Part): Box =>
  boxAround({ x, y }, widthAt(fontSize), DIGITS * fontSize)

/** A part with its ground, which the row's own frames would cut. */
const groundOfPart = ({ x, y, fontSize, widthAt }: Part): Box =>
  boxAround({ x, y }, widthAt(fontSize), (LINE_HEIGHT / MARKER_FONT_SIZE) * fontSize)

/** True where nothing lies over another: neither parts over each other nor what is `taken` over them. */
function areApart(parts: readonly Part[], taken: readonly Box[] = []): boolean {
  const boxes = parts.map(boxOfPart)
  return boxes.every((box, i) => ![...taken, ...boxes.slice(i + 1)].some((other) => covers(box, other)))
}

const lengthOf = (line: Line, shrink: number) =>
  line.reduce((length, { fontSize, widthAt }) => length + widthAt(fontSize * shrink) + GAP, -GAP)

/** The parts side by side, the heading at the right; smaller where they need it. */
function inLine(line: Line, y: number, right: number, shrink = 1): Part[] {
  if (lengthOf(line, shrink) > right - ET_GROUP_LEFT_INSET && shrink > SMALLEST)
    return inLine(line, y, right, shrink - 0.02)
  let left = ET_GROUP_LEFT_INSET
  return line.map((part) => {
    const fontSize = part.fontSize * shrink
    const width = part.widthAt(fontSize)
    const x = rank(part) === 2 ? right - width / 2 : left + width / 2
    left += width + GAP
    return { ...part, x, y, fontSize, isMoved: true }
  })
}

/** All markers one under the other, as large as the row's own boxes leave them room. */
function stack(lines: readonly Line[], area: Box, taken: readonly Box[], shrink = 1): Part[] {
  const height = LINE_HEIGHT * shrink
  let top = area.top
  const rows = lines.map((line) => {
    let right = area.right - GAP
    for (;;) {
      const row = { left: area.left, top, right, bottom: top + height }
      const over = taken.find((one) => covers(one, row))
      if (!over) break
      const isBeside = over.left - GAP > ET_GROUP_LEFT_INSET + lengthOf(line, shrink)
      if (isBeside) right = over.left - GAP
      else [top, right] = [over.bottom, area.right - GAP]
    }
    top += height
    return { line, y: top - height / 2, right }
  })
  // Headings stand one below the other, also beside what only some of them have to make way for.
  const narrowest = Math.min(...rows.map(({ right }) => right))
  const parts = rows.flatMap(({ line, y, right }) => {
    const fits = ET_GROUP_LEFT_INSET + lengthOf(line, shrink) <= narrowest
    return inLine(line, y, fits ? narrowest : right, shrink)
  })
  return top <= area.bottom + 1 || shrink <= SMALLEST ? parts : stack(lines, area, taken, shrink - 0.02)
}

/**
 * Distance markers stand in the lines that they were given, or where their author has put their parts. Where
 * something would lie over them there, or they over each other, all of them find room together. The other notes need
 * `othersArea` to be read.
 */
export function placeMarkers(
  context: CellContext,
  room: Box,
  over: readonly Box[],
  othersArea: number,
): MarkerPlaces {
  const lines = linesOf(context)
  const width = notesWidthFor(context.format)
  const asStored = lines.flatMap((line) =>
    areApart(line) ? line : inLine(line, line[0]!.y, width - ET_GROUP_LEFT_INSET),
  )
  const { area, code } = markersRoom(context.waypoint, { count: lines.length, othersArea }, room, over)
  const taken = code ? [...over, code] : over
  const isWhole = asStored.every((part) => isWithin(area, groundOfPart(part))) && areApart(asStored, taken)
  const parts = isWhole ? asStored : stack(lines, area, taken)

  const texts = new Map<string, TextPlace>()
  const icons = new Map<string, IconElement>()
  for (const { element, x, y, fontSize, widthAt, isMoved } of parts) {
    if (!isMoved) continue
    const scale = fontSize / MARKER_FONT_SIZE
    if (element.type === 'Text')
      texts.set(element.eId, { x, y, width: widthAt(fontSize) + 1, fontSize, lineHeight: 1 })
    else if (element.etGroup) icons.set(element.eId, { ...element, x, y, scaleX: scale, scaleY: scale })
    else {
      const w = MARKER_GLYPH_WIDTH * scale
      icons.set(element.eId, { ...element, x, y, w, h: undefined, scaleX: undefined, scaleY: undefined })
    }
  }
  // A code stands beside those that end before it.
  const lineOf = (part: Part): Box => {
    const line = boxAround({ x: width / 2, y: part.y }, width, 1.1 * part.fontSize)
    return code && boxOfPart(part).right <= code.left ? { ...line, right: code.left } : line
  }
  return { texts, icons, lines: parts.map(lineOf) }
}
