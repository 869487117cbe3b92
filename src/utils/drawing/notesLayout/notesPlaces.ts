import type { IconElement, LayeredElement } from '@/model/elements'
import type { CellContext } from '../cellTexts/cellContext'
import { drawsMarker } from '../etMarkers/etMarkers'
import { layOutArranged } from './arranged'
import { layOutByHand } from './byHand'
import { READABLE, type Layout, type Made, type Parts, type PlacedText } from './layout'
import { notesRoom, ORGANIZER_ROOM, signPlace, type SignPlace } from './rowOverNotes'
import { textsOf } from './storedTexts'

export interface NotesContext extends CellContext {
  elements: readonly LayeredElement[]
  made?: Made
}

/** Where the parts of the notes stand that the layout has a say in, by `eId`. */
export interface NotesPlaces {
  texts: ReadonlyMap<string, PlacedText>
  /** Those that stand elsewhere than they are stored. */
  icons: ReadonlyMap<string, IconElement>
  sign?: SignPlace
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

function partsOf(context: NotesContext): Parts {
  const { kind, waypoint, settings, format, elements, made } = context
  return {
    icons: noteIcons(elements),
    texts: textsOf(context),
    room: kind === 'notes' ? notesRoom(waypoint, settings, format) : { area: ORGANIZER_ROOM, taken: [] },
    format,
    isAutomatic: settings.notesTextAutoSize === true,
    made,
  }
}

/** The layout with the places of what it has no say in. */
function placesOf({ waypoint, format }: NotesContext, { icons, room }: Parts, layout: Layout): NotesPlaces {
  const { markers } = room
  const moved = layout.icons.filter((icon) => !icons.includes(icon)).map((icon) => [icon.eId, icon] as const)
  return {
    texts: new Map([...layout.texts, ...(markers?.texts ?? [])]),
    icons: new Map([...moved, ...(markers?.icons ?? [])]),
    sign: waypoint.notes.sign && signPlace(layout.codes, room.whole ?? room, format),
  }
}

const known = new WeakMap<NotesContext, NotesPlaces>()

/**
 * The notes as they can be read: each part where its author has put it, as long as it is whole there and clear of
 * what the row prints over it. What is not named stays as it is stored.
 */
export function notesPlaces(context: NotesContext): NotesPlaces {
  let places = known.get(context)
  if (!places) known.set(context, (places = placesByHand(context)))
  return places
}

function placesByHand(context: NotesContext): NotesPlaces {
  const { kind, waypoint, elements } = context
  if (kind === 'tulip' || (!elements.length && !waypoint.notes.sign))
    return { texts: new Map(), icons: new Map() }
  const parts = partsOf(context)
  const layout = layOutByHand(parts)
  // Without markers its author's layout holds as long as there is room for any letters at all.
  const isEnough = layout.merit >= (parts.room.markers ? READABLE : 0.2)
  if (isEnough || kind === 'organizerNotes' || keepPlaces(elements)) return placesOf(context, parts, layout)
  const anew = layOutArranged({ ...parts, made: undefined })
  return placesOf(context, parts, anew.merit > layout.merit ? anew : layout)
}

/** The same as the layout assistant wants them. */
export function arrangedPlaces(context: NotesContext): NotesPlaces {
  const parts = partsOf(context)
  return placesOf(context, parts, layOutArranged(parts))
}
