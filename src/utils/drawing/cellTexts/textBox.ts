import type { IconElement, LayeredElement, TextElement } from '../../../model/elements'
import { middleOf, noteTextAvailableHeightForIcons } from '../notesLayout/arrange'
import { pickNoteTextFontSize, sizesItself } from '../notesLayout/noteTextSize'
import type { CellContext } from './cellContext'
import { TC_TEXT_SIZE, fittingSize, isTakenOver, roomBesideIcon } from './controlTexts'
import { isHeading, textContent } from './textContent'
import { textStyles, type TextStyles } from './textStyles'

export interface TextContext extends CellContext {
  elements: readonly LayeredElement[]
  /** Notes take the size that fits while the layout assistant and the roadbook's setting say so. */
  autoSizeText: boolean
}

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
  styles: TextStyles
}

/** Icons that a note makes room for. */
export function noteIcons(elements: readonly LayeredElement[]): IconElement[] {
  return elements.filter((element) => element.type === 'Icon').filter((icon) => !icon.isStreetView)
}

export function isSizedByContent(element: TextElement, { kind, autoSizeText }: TextContext): boolean {
  return autoSizeText && kind === 'notes' && sizesItself(element)
}

/** True when a note shares the cell with icons and headings at most: it has a place of its own then. */
export function hasOneNote(elements: readonly LayeredElement[]): boolean {
  return elements.filter((one) => one.type === 'Text' && !one.cap).length === 1
}

export function noteFontSize(
  { text, width }: Pick<TextElement, 'text' | 'width'>,
  { elements, format }: Pick<TextContext, 'elements' | 'format'>,
): number {
  const icons = noteIcons(elements)
  const room =
    icons.length && format !== 'road_rally' ? noteTextAvailableHeightForIcons(icons, format) : undefined
  return pickNoteTextFontSize(text, icons.length > 0, positive(width) ?? 180, room)
}

/** Everything that a text's look depends on, worked out; stored values of a wrong kind count as absent. */
export function textBox(element: TextElement, context: TextContext): TextBox {
  const content = textContent(element, context)
  const heading = isHeading(element)
  const automatic = isSizedByContent(element, context)
  const centred = automatic && hasOneNote(context.elements) && !noteIcons(context.elements).length
  const fontSize = automatic
    ? noteFontSize({ ...element, text: content }, context)
    : (controlSize(element, content, context) ?? positive(element.fontSize) ?? 18)
  return {
    text: content,
    x: finite(element.x) ?? 0,
    y: centred ? middleOf(context.format) : (finite(element.y) ?? 0),
    originY: element.originY === 'top' ? 'top' : 'center',
    width: positive(element.width) ?? 0,
    fontSize,
    lineHeight: heading ? 0.8 : (positive(element.lineHeight) ?? 1.25),
    fontWeight: weight(element.fontWeight),
    fontStyle: element.fontStyle === 'italic' ? 'italic' : 'normal',
    underline: element.underline === true,
    charSpacing: finite(element.charSpacing) ?? 0,
    textAlign: heading ? 'right' : 'center',
    color: color(element.color) || color(element.fill) || 'black',
    textBackgroundColor: color(element.textBackgroundColor),
    backgroundColor: color(element.backgroundColor),
    angle: finite(element.angle) ?? 0,
    scaleX: positive(element.scaleX) ?? 1,
    scaleY: positive(element.scaleY) ?? 1,
    selectable: element.selectable !== false,
    editable: element.editable !== false,
    styles: textStyles(element, content, context),
  }
}

/** A time control's label shrinks until its longest line fits beside the icon. */
function controlSize(element: TextElement, content: string, context: CellContext): number | undefined {
  if (element.smartTag !== 'tc' || isTakenOver(context.waypoint, 'tc')) return undefined
  return fittingSize(content.split('\n'), roomBesideIcon(context), TC_TEXT_SIZE)
}

function finite(value: unknown): number | undefined {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value
  return typeof number === 'number' && Number.isFinite(number) ? number : undefined
}

function positive(value: unknown): number | undefined {
  const number = finite(value)
  return number !== undefined && number > 0 ? number : undefined
}

function color(value: unknown): string {
  return typeof value === 'string' && /^[#\w(),.%\s/-]*$/.test(value) ? value : ''
}

function weight(value: unknown): string | number {
  return value === 'normal' || value === 'bold' || (typeof value === 'number' && value > 0) ? value : 'bold'
}
