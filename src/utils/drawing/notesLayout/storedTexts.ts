import type { IconElement, OwnPlace, TextElement } from '@/model/elements'
import { numberOr } from '@/utils/data/numberOr'
import { drawsMarker } from '../etMarkers/etMarkers'
import { boxAround, middleOf, turnedSize, type Box, type Size } from '../measure/boxes'
import {
  HEADING_LINES,
  heightOf,
  heightOfHeading,
  LINE_HEIGHT,
  measure,
  TEXT_SIZE,
  wrap,
} from '../measure/textMeasure'
import { isControlTag } from '../cellTexts/controlTexts'
import { isHeading, textContent } from '../cellTexts/textContent'
import type { TextPlace } from './flow'
import { sizesItself } from './noteTextSize'
import type { NotesContext } from './notesPlaces'

/** A text of the notes with what it says now. */
export interface StoredText {
  text: TextElement
  content: string
  /** As it is seen. */
  place: TextPlace
  box: Box
  /** As its author has it. */
  own: TextPlace
}

/** All texts but those of distance markers. */
export const textsOf = (context: NotesContext): StoredText[] =>
  context.elements
    .filter((element) => element.type === 'Text')
    .filter((text) => !drawsMarker(text))
    .map((text) => storedText(text, textContent(text, context)))

export function storedText(text: TextElement, content: string): StoredText {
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
  const box = boxAround({ x: place.x, y: place.y + down }, width, height)
  const seen = { ...place, y: middleOf(box).y }
  return { text, content, place: seen, box, own: scale === 1 ? ownPlace(text.own, seen) : seen }
}

export const asNote = ({ text: { eId }, content, own, box }: StoredText) => ({
  eId,
  content,
  own,
  home: own,
  seen: box,
})

/** True for texts that only move and shrink as a whole. */
export const isStill = ({ text }: StoredText): boolean => isHeading(text) || keepsShape(text)

/** An icon that had to make way, as its author has it; one that was moved or resized since stays as it is. */
export function ownIcon(icon: IconElement): IconElement {
  const { shown, x, y, w, h, scaleX, scaleY } = icon.own ?? {}
  const isShown = shown?.x === icon.x && shown?.y === icon.y && shown?.scaleX === icon.scaleX
  return isShown && x !== undefined ? { ...icon, own: undefined, x, y, w, h, scaleX, scaleY } : icon
}

/** The icon at another place or in another size than its `own`, to which it comes back. */
export function awayFrom({ x, y, w, h, scaleX, scaleY }: IconElement, icon: IconElement): IconElement {
  const shown = { x: icon.x, y: icon.y, scaleX: icon.scaleX }
  return { ...icon, own: { x, y, w, h, scaleX, scaleY, shown } }
}

/** Who has moved a text or changed its size since the layout has placed it has given it another place. */
function ownPlace(own: OwnPlace | undefined, seen: TextPlace): TextPlace {
  if (!own) return seen
  const { fontSize, lineHeight, width, x, y, shown } = own
  const isMoved = shown?.x !== seen.x || shown.y !== seen.y
  const place = isMoved ? seen : { ...seen, x: numberOr(x, seen.x), y: numberOr(y, seen.y) }
  if (shown?.fontSize !== seen.fontSize) return place
  return {
    ...place,
    width: numberOr(width, seen.width),
    fontSize: numberOr(fontSize, seen.fontSize),
    lineHeight: numberOr(lineHeight, seen.lineHeight),
  }
}

export function boxOfText({ x, y, width, fontSize, lineHeight }: TextPlace, content: string): Box {
  const measured = measure(content)
  const { lines, longest } = wrap(measured, width / fontSize)
  return boxAround({ x, y }, longest * fontSize, heightOf(measured, lines, lineHeight) * fontSize)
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
