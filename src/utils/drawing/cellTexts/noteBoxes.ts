import type { IconElement, LayeredElement, TextElement } from '../../../model/elements'
import { DEFAULT_ICON_WIDTH } from '../../../constants'
import { hasEtMarkers } from '../etMarkers/etMarkers'
import { homeOf } from '../notesLayout/arrange'
import { boxAround, covers, type Box } from '../notesLayout/boxes'
import { fitText, type TextPlace } from '../notesLayout/fitText'
import { NOTE_TEXT_SIZE_SMALL, pickNoteTextFontSize, sizesItself } from '../notesLayout/noteTextSize'
import { boxOf, middleOf, type Placed } from '../notesLayout/placeIcons'
import { notesRoom } from '../notesLayout/rowOverNotes'
import { heightOf, measure, wrap } from '../notesLayout/textMeasure'
import type { CellContext } from './cellContext'
import { isControlTag } from './controlTexts'
import { stackControlTexts } from './stackControlTexts'
import { textContent } from './textContent'

export interface NotesContext extends CellContext {
  elements: readonly LayeredElement[]
  /** The layout assistant is on: it sees to it that all notes can be read. */
  assisted: boolean
  /** `eId` of the note that is being typed, which stays whole without the assistant too. */
  typed?: string
}

/** True for notes that another program's roadbook came with, each part in its place. */
export const keepsItsPlaces = (element: LayeredElement): boolean =>
  element.type === 'Text' && element.fontSizeLocked === true

/** Icons that a note makes room for. */
export function noteIcons(elements: readonly LayeredElement[]): IconElement[] {
  return elements.filter((element) => element.type === 'Icon').filter((icon) => !icon.isStreetView)
}

const known = new WeakMap<NotesContext, ReadonlyMap<string, TextPlace>>()

/**
 * Where the texts of the notes stand, by `eId`, so that each can be read: clear of what the row prints
 * over them, of icons and of each other. A text that is not named stays as it is stored.
 */
export function noteBoxes(context: NotesContext): ReadonlyMap<string, TextPlace> {
  let boxes = known.get(context)
  if (!boxes) known.set(context, (boxes = layOut(context)))
  return boxes
}

function layOut(context: NotesContext): ReadonlyMap<string, TextPlace> {
  const { kind, assisted, typed, waypoint, elements, settings, format } = context
  const places = new Map<string, TextPlace>()
  const texts = elements.filter((element) => element.type === 'Text')
  if (!(assisted || typed) || kind !== 'notes' || !texts.length || hasEtMarkers(waypoint)) return places
  if (elements.some(keepsItsPlaces)) return places

  const { area, taken } = notesRoom(waypoint, settings, format)
  const icons = noteIcons(elements).map(placedIcon)
  const notes = texts.filter(isFree)
  const controls = texts.filter(({ smartTag }) => isControlTag(smartTag))
  const fixed = texts.filter((text) => !notes.includes(text) && !controls.includes(text))
  const occupied = [...taken, ...fixed.map((text) => boxOfText(text, storedPlace(text), context))]
  for (const [text, place] of stackControlTexts(controls, icons, { area, taken: occupied }, context))
    places.set(text.eId, place)
  for (const text of controls)
    occupied.push(boxOfText(text, places.get(text.eId) ?? storedPlace(text), context))

  const automatic = assisted && settings.notesTextAutoSize === true
  const isAlone = texts.length === 1
  for (const note of assisted ? notes : notes.filter(({ eId }) => eId === typed)) {
    const stored = storedPlace(note)
    const own = {
      x: stored.x,
      width: stored.width,
      lineHeight: lineHeightOf(note),
      y: () => (automatic && isAlone && !icons.length ? middleOf(format) : stored.y),
    }
    // It is seen where it will be arranged.
    const isArranged = assisted && isAlone && note.eId === typed
    const home = isArranged ? homeOf(icons, format, { autoSizeText: automatic }) : own
    // A text that was put on an icon, such as the number on a board, belongs there.
    const beside = icons.map(boxOf).filter((box) => isArranged || !covers(box, boxAround(stored, 1)))
    const content = textContent(note, context)
    const largest = automatic ? pickNoteTextFontSize(content, icons.length > 0) : stored.fontSize
    const place = fitText(content, largest, home, area, [...occupied, ...beside])
    places.set(note.eId, place)
    occupied.push(boxOfText(note, place, context))
  }
  return places
}

/** Turned and scaled texts are their author's own work. */
const isFree = (text: TextElement) =>
  sizesItself(text) && !text.angle && (text.scaleX ?? 1) === 1 && text.originY !== 'top'

const numberOr = (value: unknown, otherwise: number) => Number(value) || otherwise

function placedIcon(item: IconElement): Placed {
  const w = numberOr(item.w, DEFAULT_ICON_WIDTH) * numberOr(item.scaleX, 1)
  return { item, x: numberOr(item.x, 0), y: numberOr(item.y, 0), w }
}

const lineHeightOf = ({ lineHeight }: TextElement) => numberOr(lineHeight, 1.25)

function storedPlace({ x, y, width, fontSize }: TextElement): TextPlace {
  return {
    x: numberOr(x, 0),
    y: numberOr(y, 0),
    width: numberOr(width, 180),
    fontSize: numberOr(fontSize, NOTE_TEXT_SIZE_SMALL),
  }
}

function boxOfText(text: TextElement, { x, y, width, fontSize }: TextPlace, context: CellContext): Box {
  const { lines, longest } = wrap(measure(textContent(text, context)), width / fontSize)
  const height = heightOf(lines, lineHeightOf(text)) * fontSize
  return boxAround({ x, y: text.originY === 'top' ? y + height / 2 : y }, longest * fontSize, height)
}
