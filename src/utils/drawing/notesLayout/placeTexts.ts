import type { LayeredElement } from '@/model/elements'
import { homeOf } from './arrange'
import { boxAround, contains, covers, freeBoxes, type Box } from '../measure/boxes'
import { placeAsWhole, type DrawnIcon } from './clearIcons'
import {
  boxOfText,
  fitIntoCorner,
  fitNotes,
  fitText,
  GAP,
  isWithin,
  turnOf,
  widen,
  type NoteToFit,
  type TextPlace,
} from './fitText'
import { boxOf, isCode } from '../measure/iconBox'
import { pickNoteTextFontSize, sizesItself } from './noteTextSize'
import { centreLine } from './placeIcons'
import type { NotesRoom } from './rowOverNotes'
import { isControlTag } from '../cellTexts/controlTexts'
import type { NotesContext } from './notesPlaces'
import { placeControlTexts } from './stackControlTexts'
import { hugging, keepsShape, textsOf, type StoredText } from './storedTexts'
import { isHeading } from '../cellTexts/textContent'

export interface PlacedTexts {
  texts: Map<string, TextPlace>
  /** The smallest size of those that have to find room. */
  smallest: number
}

/**
 * Places for the texts among these icons. Those that the program writes come first, then the notes that stay where
 * they are, then those that look for room.
 */
export function placeTexts(
  context: NotesContext,
  icons: DrawnIcon[],
  room: NotesRoom,
  controlSize?: number,
): PlacedTexts {
  const { assisted, arranged, typed, added } = context
  const places = new Map<string, TextPlace>()
  const texts = textsOf(context)
  if (!texts.length) return { texts: places, smallest: Infinity }

  const taken: Box[] = []
  const settle = (text: StoredText, place?: TextPlace) => {
    if (place) places.set(text.text.eId, inOwnScale(text, place))
    taken.push(widen(place ? boxAt(text, place) : text.box, GAP))
  }
  // Just put there, or moved for what the row prints: a text under one of them, or on a code, is there by chance.
  const stored = new Set<LayeredElement>(context.elements)
  const newIcons = icons.filter(
    ({ item }) => arranged || isCode(item) || item.eId === added || !stored.has(item),
  )
  const codes = icons.filter(({ item }) => isCode(item)).map(boxOf)
  const controls = texts.filter(({ text }) => isControlTag(text.smartTag))
  const notes = texts.filter(({ text }) => sizesItself(text) && !keepsShape(text))
  const isUnderIcon = ({ box }: StoredText) => newIcons.some((icon) => covers(boxOf(icon), box))
  const others = texts.filter((text) => !controls.includes(text) && !notes.includes(text))
  const covered = others.filter((text) => isHidden(text, room) || isUnderIcon(text))
  for (const text of others) if (!covered.includes(text)) settle(text)
  for (const text of covered) settle(text, aside(text, icons, { ...room, taken: [...room.taken, ...taken] }))
  const controlRoom = { ...room, taken: [...room.taken, ...taken] }
  const stack = controlSize
    ? fitIntoCorner(
        controls.map(({ content }) => content),
        controlSize,
        icons.map(boxOf),
        controlRoom,
      )
    : placeControlTexts(controls, icons, controlRoom)
  const lines = controls.map((control, index) => {
    settle(control, stack[index])
    // In one line with the text of a control, a note would be read as part of it.
    return widen(taken.at(-1)!, ONE_LINE)
  })
  // Headings and controls change by themselves, and come to need the room of a note beside them.
  const over = { ...room, taken: [...room.taken, ...taken] }
  const looksForRoom = (note: StoredText) =>
    assisted || note.text.eId === typed || isHidden(note, over) || isUnderIcon(note)
  const fitAmong = (taken: readonly Box[], watched: readonly StoredText[]) => {
    const still = notes.filter((note) => !watched.includes(note))
    return fitNotes(
      watched.map((note) => {
        const boxes = still.map(({ box }) => widen(box, GAP))
        const others = [...taken, ...boxes]
        const turns = still.map(({ place }, index) => turnOf(boxes[index]!, place, note.place))
        const isAlone = texts.length === 1
        return { ...noteToFit(note, { context, icons, newIcons, taken: others, isAlone }), turns }
      }),
      room,
    )
  }
  const fit = (watched: readonly StoredText[]) => {
    const below = lines.length ? fitAmong([...taken, ...lines], watched) : undefined
    return below && below.smallest >= LARGE_ENOUGH ? below : fitAmong(taken, watched)
  }
  let watched = notes.filter(looksForRoom)
  let fitted = fit(watched)
  // The others move along where a note finds no room in its turn.
  if (fitted.smallest < LARGE_ENOUGH && watched.length && watched.length < notes.length) {
    const all = fit(notes)
    if (all.smallest > fitted.smallest) [watched, fitted] = [notes, all]
  }
  for (const note of notes) if (!watched.includes(note)) settle(note, note.place)
  for (const [index, note] of watched.entries()) {
    // Over an icon a note can still be guessed; over another text or under the row's own boxes it is gone.
    const clearOf = (...others: Box[]) =>
      fitAtHome(note, room, [...room.taken, ...codes, ...others], LEAST_LEGIBLE)
    const place = fitted.places[index] ?? clearOf(...taken) ?? clearOf() ?? note.place
    settle(note, place)
  }
  const isLost = controls.some((control, index) => !stack[index] && isHidden(control, controlRoom))
  return { texts: places, smallest: isLost ? 0 : fitted.smallest }
}

/** Texts that are nearer to each other read on. */
const ONE_LINE = 60
/** Below this size of a note, others make way for it. */
export const LARGE_ENOUGH = 14

interface Surroundings {
  context: NotesContext
  icons: readonly DrawnIcon[]
  /** Those under which a text is by chance. */
  newIcons: readonly DrawnIcon[]
  taken: readonly Box[]
  /** The cell holds no other text. */
  isAlone: boolean
}

/** What a note that looks for room asks for. */
function noteToFit(
  { text, content, place, box }: StoredText,
  { context, icons, newIcons, taken, isAlone }: Surroundings,
): NoteToFit {
  const { assisted, typed, arranged, settings, format } = context
  const automatic = assisted && settings.notesTextAutoSize === true
  // It is seen where it will be arranged.
  const isArranged = assisted && isAlone && text.eId === typed
  const y = automatic && isAlone && !icons.length ? centreLine(format) : place.y
  // A text that was put on an icon, such as the number on a board, belongs there.
  const belongsTo = (icon: DrawnIcon) =>
    !arranged && !isArranged && !newIcons.includes(icon) && !isCode(icon.item) && contains(boxOf(icon), box)
  return {
    content,
    largest: automatic && !place.scaleX ? pickNoteTextFontSize(content, icons.length > 0) : place.fontSize,
    home: isArranged ? homeOf(icons, format, { autoSizeText: automatic }) : { ...place, y: () => y },
    taken: [...taken, ...icons.filter((icon) => !belongsTo(icon)).map(boxOf)],
  }
}

/** As near to its own place as it is whole. */
const fitAtHome = (
  { content, place }: StoredText,
  { area }: NotesRoom,
  taken: readonly Box[],
  largest = place.fontSize,
) => fitText(content, largest, { ...place, y: () => place.y }, area, taken)

/** The same for one that its author has turned or stretched, which stays so. */
function fitAsWhole(
  { place, box }: StoredText,
  { area }: NotesRoom,
  taken: readonly Box[],
): TextPlace | undefined {
  const at = placeAsWhole(box, freeBoxes(area, taken))
  return (
    at && { ...place, x: at.x, y: at.y, width: place.width * at.shrink, fontSize: place.fontSize * at.shrink }
  )
}

/** What a text covers that stands at another place than its own. */
function boxAt({ text, content, place: own, box }: StoredText, place: TextPlace): Box {
  if (!keepsShape(text)) return boxOfText(place, content)
  const shrink = place.fontSize / own.fontSize
  return boxAround(place, (box.right - box.left) * shrink, (box.bottom - box.top) * shrink)
}

const isHidden = ({ box }: StoredText, { area, taken }: NotesRoom) =>
  taken.some((one) => covers(one, box)) || !isWithin(area, box)

/** Where a text goes that is covered; to no icon instead, as long as there is another place. */
function aside(text: StoredText, icons: readonly DrawnIcon[], room: NotesRoom): TextPlace | undefined {
  const fit = keepsShape(text.text) ? fitAsWhole : fitAtHome
  const place = fit(text, room, [...room.taken, ...icons.map(boxOf)]) ?? fit(text, room, room.taken)
  if (!place || keepsShape(text.text)) return place
  return isHeading(text.text) ? hugging(place, text.content) : inOwnScale(text, place)
}

const inOwnScale = ({ place: { scaleX, scaleY } }: StoredText, place: TextPlace): TextPlace =>
  scaleX ? { ...place, scaleX, scaleY } : place

/** The same for a text that only the row's own boxes make move. */
export const asideOf = (text: StoredText, icons: readonly DrawnIcon[], room: NotesRoom) =>
  isHidden(text, room) ? aside(text, icons, room) : undefined

/** Of a note that has no room beside the icons. */
const LEAST_LEGIBLE = 8
