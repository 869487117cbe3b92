import type { TextElement } from '@/model/elements'
import { drawsMarker } from '../etMarkers/etMarkers'
import { boxAround, type Box } from '../notesLayout/boxes'
import { boxOfText, type TextPlace } from '../notesLayout/fitText'
import { NOTE_TEXT_SIZE_SMALL } from '../notesLayout/noteTextSize'
import { HEADING_LINES, heightOfHeading } from '../notesLayout/textMeasure'
import type { NotesContext } from './notesPlaces'
import { isHeading, textContent } from './textContent'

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

const numberOr = (value: unknown, otherwise: number) => Number(value) || otherwise

function storedText(text: TextElement, content: string): StoredText {
  const heading = isHeading(text)
  const stored = {
    x: numberOr(text.x, 0),
    y: numberOr(text.y, 0),
    width: numberOr(text.width, heading ? 0 : 180),
    fontSize: numberOr(text.fontSize, NOTE_TEXT_SIZE_SMALL),
    lineHeight: heading ? HEADING_LINES : numberOr(text.lineHeight, 1.25),
  }
  const place = heading ? hugging(stored, content) : stored
  place.x += Math.max(0, stored.width - place.width) / 2
  const lines = boxOfText(place, content)
  const box = heading
    ? boxAround(place, lines.right - lines.left, heightOfHeading(content, place.fontSize))
    : lines
  const down = text.originY === 'top' ? (box.bottom - box.top) / 2 : 0
  return { text, content, place, box: { ...box, top: box.top + down, bottom: box.bottom + down } }
}

/** In a box just as wide as a heading, which stands at the right of its box, it is where its place says. */
export function hugging(place: TextPlace, content: string): TextPlace {
  const { left, right } = boxOfText(place, content)
  return { ...place, width: right - left + 1 }
}

/** Turned and scaled texts are their author's own work. */
export const isStraight = ({ angle, scaleX, originY }: TextElement) =>
  !angle && (scaleX ?? 1) === 1 && originY !== 'top'
