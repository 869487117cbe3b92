import type { IconElement, LayeredElement } from '@/model/elements'
import { drawsMarker } from '../etMarkers/etMarkers'
import type { Box } from '../notesLayout/boxes'
import { clearIcons, shrunkIcon, type DrawnIcon } from '../notesLayout/clearIcons'
import type { TextPlace } from '../notesLayout/fitText'
import { boxOf, drawnIcon, isCode } from '../notesLayout/iconBox'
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
import { asideOf, LARGE_ENOUGH, placeTexts, type PlacedTexts } from './placeTexts'
import { textsOf } from './storedTexts'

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
  const places = besideMarkers(context, row)
  if (!row.markers) return places
  return {
    ...places,
    texts: new Map([...places.texts, ...row.markers.texts]),
    icons: new Map([...places.icons, ...row.markers.icons]),
  }
}

function besideMarkers(context: NotesContext, row: NotesRoom): NotesPlaces {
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

/** A crew can read notes of this size in a moving car. */
const LEGIBLE = 10
