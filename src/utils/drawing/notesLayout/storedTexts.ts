import type { TextElement } from '@/model/elements'
import { numberOr } from '@/utils/data/numberOr'
import { drawsMarker } from '../etMarkers/etMarkers'
import { boxAround, turnedSize, type Box, type Size } from '../measure/boxes'
import { boxOfText, type TextPlace } from './fitText'
import { sizesItself } from './noteTextSize'
import { HEADING_LINES, heightOfHeading, LINE_HEIGHT, TEXT_SIZE } from '../measure/textMeasure'
import { isControlTag } from '../cellTexts/controlTexts'
import type { NotesContext } from './notesPlaces'
import { isHeading, textContent } from '../cellTexts/textContent'

/** A text of the notes as it is stored, with what it says now. */
export interface StoredText {
  text: TextElement
  content: string
  place: TextPlace
  box: Box
}

/** All texts but those of distance markers. */
export const textsOf = (context: NotesContext): StoredText[] =>
  context.elements
    .filter((element) => element.type === 'Text')
    .filter((text) => !drawsMarker(text))
    .map((text) => storedText(text, textContent(text, context)))

function storedText(text: TextElement, content: string): StoredText {
  const heading = isHeading(text)
  const scale = isEnlarged(text) ? text.scaleX! : 1
  const stored = {
    x: numberOr(text.x, 0),
    y: numberOr(text.y, 0),
    width: numberOr(text.width, heading ? 0 : 180) * scale,
    fontSize: numberOr(text.fontSize, TEXT_SIZE) * scale,
    lineHeight: heading ? HEADING_LINES : numberOr(text.lineHeight, LINE_HEIGHT),
    ...(scale !== 1 && { scaleX: 1, scaleY: 1 }),
  }
  const place = heading ? hugging(stored, content) : stored
  place.x += Math.max(0, stored.width - place.width) / 2
  const lines = boxOfText(place, content)
  const ownHeight = heading ? heightOfHeading(content, place.fontSize) : lines.bottom - lines.top
  const size = { width: lines.right - lines.left, height: ownHeight }
  const { width, height } = keepsShape(text) ? asDrawn(text, size) : size
  const down = text.originY === 'top' ? height / 2 : 0
  return { text, content, place, box: boxAround({ x: place.x, y: place.y + down }, width, height) }
}

/** In a box just as wide as a heading, which stands at the right of its box, it is where its place says. */
export function hugging(place: TextPlace, content: string): TextPlace {
  const { left, right } = boxOfText(place, content)
  return { ...place, width: right - left + 1 }
}

/** A note or a control's text that its author has made larger or smaller is one with letters of another size. */
function isEnlarged(text: TextElement): boolean {
  const { scaleX = 1, scaleY = 1, angle, smartTag } = text
  const isEven = Math.abs(scaleY / scaleX - 1) < 0.01
  return scaleX > 0 && scaleX !== 1 && isEven && !angle && (sizesItself(text) || isControlTag(smartTag))
}

/** True for other texts that were turned or stretched: they can only move and shrink as they are. */
export const keepsShape = (text: TextElement): boolean =>
  !isEnlarged(text) && Boolean(text.angle || (text.scaleX ?? 1) !== 1 || (text.scaleY ?? 1) !== 1)

/** What such a text covers, by its size before that. */
function asDrawn({ angle, scaleX, scaleY }: TextElement, { width, height }: Size): Size {
  const size = { width: width * Math.abs(scaleX ?? 1), height: height * Math.abs(scaleY ?? 1) }
  return turnedSize(size, numberOr(angle, 0))
}
