import type { IconElement, LayeredElement, TextElement } from '../../../model/elements'
import { drawsMarker } from '../etMarkers/etMarkers'
import { homeOf } from '../notesLayout/arrange'
import { contains, covers, type Box } from '../notesLayout/boxes'
import { clearIcons, shrunkIcon, type DrawnIcon } from '../notesLayout/clearIcons'
import { boxOfText, fitIntoCorner, fitNotes, fitText, isWithin, type TextPlace } from '../notesLayout/fitText'
import { NOTE_TEXT_SIZE_SMALL, pickNoteTextFontSize, sizesItself } from '../notesLayout/noteTextSize'
import { boxOf, isCode, placedIcon } from '../notesLayout/iconBox'
import { middleOf } from '../notesLayout/placeIcons'
import {
  notesRoom,
  ORGANIZER_ROOM,
  signPlace,
  withSign,
  type NotesRoom,
  type SignPlace,
} from '../notesLayout/rowOverNotes'
import type { CellContext } from './cellContext'
import { isControlTag } from './controlTexts'
import { placeControlTexts, type StoredText } from './stackControlTexts'
import { HEADING_LINES, isHeading, textContent } from './textContent'

export interface NotesContext extends CellContext {
  elements: readonly LayeredElement[]
  /** For the layout assistant, which keeps notes clear of icons and of each other, and sizes them. */
  assisted?: boolean
  /** `eId` of the note that is being typed, which keeps clear of everything too. */
  typed?: string
  /** The icons have just been given new places: a text on one of them is there by chance. */
  arranged?: boolean
  /** `eId` of an icon that has just been put into the notes: what it covers makes way for it. */
  added?: string
}

/** True for notes that another program's roadbook came with, each part in its place. */
export const keepsItsPlaces = (element: LayeredElement): boolean =>
  element.type === 'Text' && element.fontSizeLocked === true

/** Icons that a note makes room for. */
export function noteIcons(elements: readonly LayeredElement[]): IconElement[] {
  return elements
    .filter((element) => element.type === 'Icon')
    .filter((icon) => !icon.isStreetView && !drawsMarker(icon))
}

/** Where the parts of the notes stand that the layout has a say in, by `eId`. */
export interface NotesPlaces {
  texts: ReadonlyMap<string, TextPlace>
  /** Those that stand elsewhere than they are stored. */
  icons: ReadonlyMap<string, IconElement>
  sign?: SignPlace
}

const known = new WeakMap<NotesContext, NotesPlaces>()

/**
 * The notes as they can be read: everything whole, and clear of what the row prints over it. Whoever types,
 * and the layout assistant, also keep texts clear of icons and of each other. What is not named stays as it is
 * stored. Nothing hangs on the assistant but what it edits: a row looks the same wherever it is opened.
 */
export function notesPlaces(context: NotesContext): NotesPlaces {
  let places = known.get(context)
  if (!places) known.set(context, (places = layOut(context)))
  return places
}

function layOut(context: NotesContext): NotesPlaces {
  const { kind, assisted, waypoint, elements, settings, format } = context
  if (kind === 'organizerNotes') return besideCodes(context)
  if (kind !== 'notes' || (!elements.length && !waypoint.notes.sign))
    return { texts: new Map(), icons: new Map() }
  const row = notesRoom(waypoint, settings, format)
  const open = row.whole ?? row
  const items = noteIcons(elements)
  if (elements.some(keepsItsPlaces)) {
    const codes = items.filter(isCode).map((item) => boxOf(placedIcon(item)))
    return { texts: new Map(), icons: new Map(), sign: waypoint.notes.sign && signPlace(codes, open, format) }
  }

  let best: (PlacedTexts & { icons: DrawnIcon[]; codes: Box[] }) | undefined
  for (const { shrink = 1, controlSize } of waysOf(context)) {
    const smaller = items.map((item) => (isCode(item) ? item : shrunkIcon(item, shrink)))
    const icons = clearIcons(smaller, open, format)
    const codes = icons.filter(({ item }) => isCode(item)).map(boxOf)
    const placed = placeTexts(context, icons, withSign(assisted ? row : open, codes, format), controlSize)
    if (!best || placed.smallest > best.smallest) best = { ...placed, icons, codes }
    if (best.smallest >= LEGIBLE) break
  }
  const { texts, icons, codes } = best!
  const stored = new Set<LayeredElement>(elements)
  return {
    texts,
    icons: new Map(icons.flatMap(({ item }) => (stored.has(item) ? [] : [[item.eId, item]]))),
    sign: waypoint.notes.sign && signPlace(codes, open, format),
  }
}

/** In the organiser's column only a code is sure of its place. */
function besideCodes(context: NotesContext): NotesPlaces {
  const icons = noteIcons(context.elements).map(placedIcon)
  const room = { area: ORGANIZER_ROOM, taken: icons.filter(({ item }) => isCode(item)).map(boxOf) }
  const places = textsOf(context).map((text) => [text.text.eId, asideOf(text, icons, room)] as const)
  return { texts: new Map(places.filter((one): one is [string, TextPlace] => !!one[1])), icons: new Map() }
}

/** How the others make way for a note that would be too small among them. */
interface Way {
  /** Icons that were placed by hand stay there, but shrink. */
  shrink?: number
  /** The texts of controls go into the corner, at this size. */
  controlSize?: number
}

function waysOf({ assisted, typed, elements }: NotesContext): Way[] {
  const hasControl = () => elements.some((one) => one.type === 'Text' && isControlTag(one.smartTag))
  if (assisted) return [{}, ...(hasControl() ? [13, 11, 10] : []).map((controlSize) => ({ controlSize }))]
  return [{}, ...(typed ? [0.85, 0.7, 0.55] : []).map((shrink) => ({ shrink }))]
}

/** A crew can read notes of this size in a moving car. */
const LEGIBLE = 10

interface PlacedTexts {
  texts: Map<string, TextPlace>
  /** The smallest size of those that have to find room. */
  smallest: number
}

function placeTexts(
  context: NotesContext,
  icons: DrawnIcon[],
  room: NotesRoom,
  controlSize?: number,
): PlacedTexts {
  const { assisted, typed, added, arranged, settings, format } = context
  const places = new Map<string, TextPlace>()
  const texts = textsOf(context)
  if (!texts.length) return { texts: places, smallest: Infinity }

  const taken: Box[] = []
  const settle = ({ text, content, box }: StoredText, place?: TextPlace) => {
    if (place) places.set(text.eId, place)
    taken.push(place ? boxOfText(place, content) : box)
  }
  // Just put there, or moved for what the row prints: a text under one of them is there by chance.
  const stored = new Set<LayeredElement>(context.elements)
  const newIcons = icons.filter(({ item }) => item.eId === added || !stored.has(item))
  const codes = icons.filter(({ item }) => isCode(item)).map(boxOf)
  const controls = texts.filter(({ text }) => isControlTag(text.smartTag))
  const notes = texts.filter(({ text }) => sizesItself(text) && isStraight(text))
  const watched = notes.filter(
    ({ text, box }) => assisted || text.eId === typed || newIcons.some((icon) => covers(boxOf(icon), box)),
  )

  for (const text of texts)
    if (!controls.includes(text) && !notes.includes(text))
      settle(text, isHeading(text.text) && isStraight(text.text) ? asideOf(text, icons, room) : undefined)
  const controlRoom = { ...room, taken: [...room.taken, ...taken] }
  const stack = controlSize
    ? fitIntoCorner(
        controls.map(({ content }) => content),
        controlSize,
        icons.map(boxOf),
        controlRoom,
      )
    : placeControlTexts(controls, icons, controlRoom)
  for (const [index, control] of controls.entries()) settle(control, stack[index])
  // Headings and controls change by themselves, and come to need the room of a note beside them.
  const over = { ...room, taken: [...room.taken, ...taken] }
  for (const note of notes)
    if (!watched.includes(note))
      settle(note, asideOf(note, icons, over) ?? fitAtHome(note, room, room.taken) ?? note.place)

  const automatic = assisted && settings.notesTextAutoSize === true
  const isAlone = texts.length === 1
  const fitted = fitNotes(
    watched.map(({ text, content, place, box }) => {
      // It is seen where it will be arranged.
      const isArranged = assisted && isAlone && text.eId === typed
      const y = automatic && isAlone && !icons.length ? middleOf(format) : place.y
      // A text that was put on an icon, such as the number on a board, belongs there.
      const belongsTo = (icon: DrawnIcon) =>
        !arranged &&
        !isArranged &&
        !newIcons.includes(icon) &&
        !isCode(icon.item) &&
        contains(boxOf(icon), box)
      return {
        content,
        largest: automatic ? pickNoteTextFontSize(content, icons.length > 0) : place.fontSize,
        home: isArranged ? homeOf(icons, format, { autoSizeText: automatic }) : { ...place, y: () => y },
        taken: [...taken, ...icons.filter((icon) => !belongsTo(icon)).map(boxOf)],
      }
    }),
    room,
  )
  for (const [index, note] of watched.entries()) {
    // Over an icon a note can still be guessed, under the row's own boxes it is gone.
    const whole = fitted.places[index] ?? fitAtHome(note, room, [...room.taken, ...codes], LEAST_LEGIBLE)
    places.set(note.text.eId, whole ?? note.place)
  }
  return { texts: places, smallest: fitted.smallest }
}

/** As near to its own place as it is whole. */
const fitAtHome = (
  { content, place }: StoredText,
  { area }: NotesRoom,
  taken: readonly Box[],
  largest = place.fontSize,
) => fitText(content, largest, { ...place, y: () => place.y }, area, taken)

/** Where a text goes that the row's own boxes cover; to no icon instead. */
const asideOf = (text: StoredText, icons: readonly DrawnIcon[], room: NotesRoom) =>
  room.taken.some((one) => covers(one, text.box)) || !isWithin(room.area, text.box)
    ? fitAtHome(text, room, [...room.taken, ...icons.map(boxOf)])
    : undefined

/** Of a note that has no room beside the icons. */
const LEAST_LEGIBLE = 8

/** Turned and scaled texts are their author's own work. */
const isStraight = ({ angle, scaleX, originY }: TextElement) =>
  !angle && (scaleX ?? 1) === 1 && originY !== 'top'

const textsOf = (context: NotesContext): StoredText[] =>
  context.elements
    .filter((element) => element.type === 'Text')
    .filter((text) => !drawsMarker(text))
    .map((text) => storedText(text, textContent(text, context)))

const numberOr = (value: unknown, otherwise: number) => Number(value) || otherwise

function storedText(text: TextElement, content: string): StoredText {
  const place = {
    x: numberOr(text.x, 0),
    y: numberOr(text.y, 0),
    width: numberOr(text.width, 180),
    fontSize: numberOr(text.fontSize, NOTE_TEXT_SIZE_SMALL),
    lineHeight: isHeading(text) ? HEADING_LINES : numberOr(text.lineHeight, 1.25),
  }
  const box = boxOfText(place, content)
  const down = text.originY === 'top' ? (box.bottom - box.top) / 2 : 0
  return { text, content, place, box: { ...box, top: box.top + down, bottom: box.bottom + down } }
}
