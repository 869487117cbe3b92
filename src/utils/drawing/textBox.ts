/*
 * Turns a stored text element into the complete set of values that it is drawn with. What the text
 * says is worked out first, as the size of a control's label and the breaking of long words depend
 * on it. Position, width, size and scale then come from the notes layout if it has a place for the
 * text, else from the element, else from a default. The checks at the end sort out unusable stored
 * values, so that the next source applies.
 */
import type { TextElement } from '@/model/elements'
import { isNumber } from '@/utils/data/isNumber'
import { breaksWords, HEADING_LINES, LINE_HEIGHT, TEXT_SIZE } from './measure/textMeasure'
import type { CellContext } from './cellTexts/cellContext'
import {
  MISSING_DISTANCE,
  TC_TEXT_SIZE,
  fittingSize,
  isTakenOver,
  roomBesideIcon,
} from './cellTexts/controlTexts'
import { notesPlaces, type NotesContext } from './notesLayout/notesPlaces'
import { isHeading, knowsDistance, textContent } from './cellTexts/textContent'
import { textStyles, type TextStyles } from './textStyles'

/** A text as it is drawn. */
export interface TextBox {
  text: string
  x: number
  y: number
  /** "top" makes `y` the upper edge. */
  originY: 'center' | 'top'
  /** 0 lets the longest word say. */
  width: number
  fontSize: number
  /**
   * Relative to the font size, so it holds when a text shrinks.
   */
  lineHeight: number
  fontWeight: string | number
  fontStyle: 'normal' | 'italic'
  underline: boolean
  charSpacing: number
  textAlign: 'right' | 'center'
  color: string
  textBackgroundColor: string
  backgroundColor: string
  angle: number
  scaleX: number
  scaleY: number
  selectable: boolean
  editable: boolean
  /** Breaks a text without blanks where its line ends. */
  splitByGrapheme: boolean
  styles: TextStyles
}

/** Everything that a text's look depends on, worked out; stored values of a wrong kind count as absent. */
export function textBox(element: TextElement, context: NotesContext): TextBox {
  const content = textContent(element, context)
  const heading = isHeading(element)
  const isFilledIn = element.color === MISSING_DISTANCE && knowsDistance(element, context)
  const place = notesPlaces(context).texts.get(element.eId)
  // A size from the layout wins, because its width and position were worked out for it. A stored
  // size of 0 or less falls through to the usual one.
  const fontSize =
    place?.fontSize ?? controlSize(element, content, context) ?? positive(element.fontSize) ?? TEXT_SIZE
  // A place gives the middle of the text, so an origin of "top" only counts without one; otherwise
  // the text would hang half its height too low.
  return {
    text: content,
    x: place?.x ?? finite(element.x) ?? 0,
    y: place?.y ?? finite(element.y) ?? 0,
    originY: element.originY === 'top' && !place ? 'top' : 'center',
    width: place?.width ?? positive(element.width) ?? 0,
    fontSize,
    lineHeight: heading ? HEADING_LINES : (place?.lineHeight ?? positive(element.lineHeight) ?? LINE_HEIGHT),
    fontWeight: weight(element.fontWeight),
    fontStyle: element.fontStyle === 'italic' ? 'italic' : 'normal',
    underline: element.underline === true,
    charSpacing: finite(element.charSpacing) ?? 0,
    textAlign: heading ? 'right' : 'center',
    color: isFilledIn ? 'black' : color(element.color) || color(element.fill) || 'black',
    textBackgroundColor: color(element.textBackgroundColor),
    backgroundColor: color(element.backgroundColor),
    angle: finite(element.angle) ?? 0,
    scaleX: place?.scaleX ?? positive(element.scaleX) ?? 1,
    scaleY: place?.scaleY ?? positive(element.scaleY) ?? 1,
    selectable: element.selectable !== false,
    editable: element.editable !== false,
    splitByGrapheme: context.kind === 'notes' && breaksWords(content),
    styles: textStyles(place ? { ...element, ...place } : element, content, context),
  }
}

/** Where its icon has put it, a time control's label shrinks until its longest line fits beside that. */
function controlSize(element: TextElement, content: string, context: CellContext): number | undefined {
  const { smartTag, originY } = element
  // Undefined lets the stored size count.
  if (smartTag !== 'tc' || originY !== 'top' || isTakenOver(context.waypoint, 'tc')) return undefined
  return fittingSize(content.split('\n'), roomBesideIcon(context), TC_TEXT_SIZE)
}

function finite(value: unknown): number | undefined {
  // Numbers stored as strings are accepted, "12" as 12. A blank string is left as it is, since
  // `Number` would make it a 0 that passes for a real position.
  const number = typeof value === 'string' && value.trim() ? Number(value) : value
  return isNumber(number) ? number : undefined
}

function positive(value: unknown): number | undefined {
  const number = finite(value)
  return number !== undefined && number > 0 ? number : undefined
}

function color(value: unknown): string {
  // Lets through names, hex values and forms like rgb(0, 0, 0), but no quotes, colons or
  // semicolons. The result for a refused value is falsy but not undefined, so fallbacks need `||`,
  // not `??`.
  return typeof value === 'string' && /^[#\w(),.%\s/-]*$/.test(value) ? value : ''
}

function weight(value: unknown): string | number {
  // Unlike the measures, a weight is not converted: 700 stays, while the string "700" becomes
  // bold.
  return value === 'normal' || value === 'bold' || (typeof value === 'number' && value > 0) ? value : 'bold'
}
