import type { IconElement, LayeredElement, TextElement } from '../../../model/elements'
import { DEFAULT_ICON_WIDTH } from '../../../constants'
import { hasEtMarkers } from '../etMarkers/etMarkers'
import { homeOf } from '../notesLayout/arrange'
import { contains, covers } from '../notesLayout/boxes'
import { boxOfText, fitNotes, fitText, type TextPlace } from '../notesLayout/fitText'
import { NOTE_TEXT_SIZE_SMALL, pickNoteTextFontSize, sizesItself } from '../notesLayout/noteTextSize'
import { boxOf, isCode, middleOf, type Placed } from '../notesLayout/placeIcons'
import { notesRoom, openNotesRoom } from '../notesLayout/rowOverNotes'
import type { CellContext } from './cellContext'
import { isControlTag } from './controlTexts'
import { stackControlTexts, type StoredText } from './stackControlTexts'
import { textContent } from './textContent'

export interface NotesContext extends CellContext {
  elements: readonly LayeredElement[]
  /** The layout assistant is on: it sees to it that all notes can be read. */
  assisted: boolean
  /** `eId` of the note that is being typed, which keeps clear of everything without the assistant too. */
  typed?: string
  /** `eId` of an icon that has just been put into the notes: what it covers makes way for it. */
  added?: string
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
 * Where the texts of the notes stand, by `eId`, so that each can be read: whole, and clear of what the
 * row prints over them. The layout assistant, and whoever types, also keep them clear of icons and of each
 * other. A text that is not named stays as it is stored.
 */
export function noteBoxes(context: NotesContext): ReadonlyMap<string, TextPlace> {
  let boxes = known.get(context)
  if (!boxes) known.set(context, (boxes = layOut(context)))
  return boxes
}

function layOut(context: NotesContext): ReadonlyMap<string, TextPlace> {
  const { kind, assisted, typed, added, waypoint, elements, settings, format } = context
  const places = new Map<string, TextPlace>()
  if (kind !== 'notes' || hasEtMarkers(waypoint) || elements.some(keepsItsPlaces)) return places
  const texts = elements
    .filter((element) => element.type === 'Text')
    .map((text) => storedText(text, textContent(text, context)))
  if (!texts.length) return places

  const room = (assisted ? notesRoom : openNotesRoom)(waypoint, settings, format)
  const icons = noteIcons(elements).map(placedIcon)
  const newIcon = icons.find(({ item }) => added !== undefined && item.eId === added)
  const controls = texts.filter(({ text }) => isControlTag(text.smartTag))
  const notes = texts.filter(({ text }) => isFree(text))
  const fixed = texts.filter((text) => !notes.includes(text) && !controls.includes(text))
  const taken = [...room.taken, ...fixed.map(({ box }) => box)]

  // The text of a single control stays where its icon has put it.
  const codes = icons.filter(({ item }) => isCode(item)).map(boxOf)
  const isCovered = ({ box }: StoredText, index: number) =>
    [...codes, ...controls.slice(0, index).map((one) => one.box)].some((other) => covers(other, box))
  const isCrowded = assisted ? controls.length + codes.length > 1 : controls.some(isCovered)
  const stack = isCrowded ? stackControlTexts(controls, icons, { ...room, taken }) : []
  for (const [index, { text, content, box }] of controls.entries()) {
    const place = stack[index]
    if (place) places.set(text.eId, place)
    taken.push(place ? boxOfText(place, content) : box)
  }

  const watched = notes.filter(
    ({ text, box }) => assisted || text.eId === typed || (newIcon && covers(boxOf(newIcon), box)),
  )
  for (const note of notes.filter((one) => !watched.includes(one))) {
    const { text, content, place } = note
    const own = { ...place, y: () => place.y }
    places.set(text.eId, fitText(content, place.fontSize, own, room.area, room.taken) ?? place)
    taken.push(boxOfText(places.get(text.eId)!, content))
  }
  const automatic = assisted && settings.notesTextAutoSize === true
  const isAlone = texts.length === 1
  const fitted = fitNotes(
    watched.map(({ text, content, place, box }) => {
      // It is seen where it will be arranged.
      const isArranged = assisted && isAlone && text.eId === typed
      const y = automatic && isAlone && !icons.length ? middleOf(format) : place.y
      return {
        content,
        largest: automatic ? pickNoteTextFontSize(content, icons.length > 0) : place.fontSize,
        home: isArranged ? homeOf(icons, format, { autoSizeText: automatic }) : { ...place, y: () => y },
        // A text that was put on an icon, such as the number on a board, belongs there.
        taken: [
          ...taken,
          ...icons.filter((icon) => isArranged || icon === newIcon || !contains(boxOf(icon), box)).map(boxOf),
        ],
      }
    }),
    room.area,
  )
  for (const [index, { text, content, place }] of watched.entries()) {
    // Over an icon a note can still be guessed, under the row's own boxes it is gone.
    const own = { ...place, y: () => place.y }
    const whole = fitted.places[index] ?? fitText(content, LEAST_LEGIBLE, own, room.area, room.taken)
    places.set(text.eId, whole ?? place)
  }
  return places
}

/** Of a note that has no room beside the icons. */
const LEAST_LEGIBLE = 8

/** Turned and scaled texts are their author's own work. */
const isFree = (text: TextElement) =>
  sizesItself(text) && !text.angle && (text.scaleX ?? 1) === 1 && text.originY !== 'top'

const numberOr = (value: unknown, otherwise: number) => Number(value) || otherwise

function placedIcon(item: IconElement): Placed & { item: IconElement } {
  const w = numberOr(item.w, DEFAULT_ICON_WIDTH) * numberOr(item.scaleX, 1)
  return { item, x: numberOr(item.x, 0), y: numberOr(item.y, 0), w }
}

function storedText(text: TextElement, content: string): StoredText {
  const place = {
    x: numberOr(text.x, 0),
    y: numberOr(text.y, 0),
    width: numberOr(text.width, 180),
    fontSize: numberOr(text.fontSize, NOTE_TEXT_SIZE_SMALL),
    lineHeight: numberOr(text.lineHeight, 1.25),
  }
  const box = boxOfText(place, content)
  const down = text.originY === 'top' ? (box.bottom - box.top) / 2 : 0
  return { text, content, place, box: { ...box, top: box.top + down, bottom: box.bottom + down } }
}
