import type { IconElement, LayeredElement } from '@/model/elements'
import { drawsMarker } from '../etMarkers/etMarkers'
import { arrange } from './arrange'
import type { Box } from '../measure/boxes'
import { clearIcons, isUnder, shrunkIcon, type DrawnIcon } from './clearIcons'
import type { TextPlace } from './fitText'
import { boxOf, drawnIcon, isCode } from '../measure/iconBox'
import {
  notesRoom,
  ORGANIZER_ROOM,
  signPlace,
  withSign,
  type NotesRoom,
  type SignPlace,
} from './rowOverNotes'
import type { CellContext } from '../cellTexts/cellContext'
import { isControlTag } from '../cellTexts/controlTexts'
import { asideOf, LARGE_ENOUGH, placeTexts, type PlacedTexts } from './placeTexts'
import { textsOf } from './storedTexts'
import { textContent } from '../cellTexts/textContent'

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

/** True for notes that another program's roadbook came with: each part stays in its place, where it is whole. */
export const keepPlaces = (elements: readonly LayeredElement[]): boolean =>
  elements.some((element) => element.type === 'Text' && element.fontSizeLocked === true)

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

function layOut(given: NotesContext): NotesPlaces {
  const context = given.assisted && keepPlaces(given.elements) ? { ...given, assisted: false } : given
  const { kind, waypoint, elements, settings, format } = context
  if (kind === 'organizerNotes') return besideCodes(context)
  if (kind !== 'notes' || (!elements.length && !waypoint.notes.sign))
    return { texts: new Map(), icons: new Map() }
  const row = notesRoom(waypoint, settings, format)
  const places = withRoomForAll(context, row)
  if (!row.markers) return places
  return {
    ...places,
    texts: new Map([...places.texts, ...row.markers.texts]),
    icons: new Map([...places.icons, ...row.markers.icons]),
  }
}

/** What stood there before markers came, or before a control's text grew, is laid out anew where it has no room left. */
function withRoomForAll(context: NotesContext, row: NotesRoom): NotesPlaces {
  const places = besideMarkers(context, row)
  const isEnough = places.smallest >= (row.markers ? LEGIBLE : SMALLEST)
  if (context.assisted || isEnough || keepPlaces(context.elements)) return places
  const elements = arrangedElements(context, row)
  const arranged = { ...context, elements, assisted: true, arranged: true }
  const anew = besideMarkers(arranged, row)
  if (anew.smallest <= places.smallest) return places
  const texts = textsOf(arranged).map(({ text, place }) => [text.eId, place] as const)
  const icons = noteIcons(elements).map((icon) => [icon.eId, icon] as const)
  return {
    ...anew,
    texts: new Map([...texts, ...anew.texts]),
    icons: new Map([...icons, ...anew.icons]),
  }
}

/** The notes as the layout assistant lays them out in this room. */
export function arrangedElements(context: NotesContext, room: NotesRoom): LayeredElement[] {
  const elements = context.elements.map((element) =>
    element.type === 'Text' ? { ...element, text: textContent(element, context) } : { ...element },
  )
  const texts = elements.filter((element) => element.type === 'Text').filter((text) => !drawsMarker(text))
  const autoSizeText = context.settings.notesTextAutoSize === true
  arrange(noteIcons(elements), texts, context.format, { autoSizeText, room })
  return elements
}

function besideMarkers(context: NotesContext, row: NotesRoom): NotesPlaces & { smallest: number } {
  const { assisted, waypoint, elements, format } = context
  const open = row.whole ?? row
  const items = noteIcons(elements)

  let best: (PlacedTexts & { icons: DrawnIcon[]; codes: Box[] }) | undefined
  for (const { shrink = 1, controlSize } of waysOf(context)) {
    const smaller = items.map((item) => (isCode(item) ? item : shrunkIcon(item, shrink)))
    const icons = clearIcons(smaller, open, format)
    const codes = icons.filter(({ item }) => isCode(item)).map(boxOf)
    const placed = placeTexts(context, icons, withSign(assisted ? row : open, codes, format), controlSize)
    if (!best || placed.smallest > best.smallest) best = { ...placed, icons, codes }
    if (best.smallest >= (assisted ? LARGE_ENOUGH : LEGIBLE)) break
  }
  const { texts, icons, codes, smallest } = best!
  const stored = new Set<LayeredElement>(elements)
  const over = withSign(open, codes, format).taken
  const isCovered = icons.some((icon) => !isCode(icon.item) && isUnder(icon, over))
  return {
    texts,
    icons: new Map(icons.flatMap(({ item }) => (stored.has(item) ? [] : [[item.eId, item]]))),
    sign: waypoint.notes.sign && signPlace(codes, open, format),
    smallest: isCovered ? 0 : smallest,
  }
}

/** In the organiser's column only a code is sure of its place. */
function besideCodes(context: NotesContext): NotesPlaces {
  const icons = noteIcons(context.elements).map(drawnIcon)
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

/** Without markers its author's layout holds as long as there is room for any letters at all. */
const SMALLEST = 1
/** A crew can read notes of this size in a moving car. */
const LEGIBLE = 10
