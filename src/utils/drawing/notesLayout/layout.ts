import type { IconElement, OwnPlace } from '@/model/elements'
import type { Format } from '@/model/types'
import type { Box } from '../measure/boxes'
import { LEGIBLE, placeNotes, type Note, type TextPlace } from './flow'
import type { NotesRoom } from './rowOverNotes'
import { boxOfText, type StoredText } from './storedTexts'

/** All that a layout of the notes goes by. */
export interface Parts {
  icons: readonly IconElement[]
  texts: readonly StoredText[]
  room: NotesRoom
  format: Format
  /** Notes take their size from what they say. */
  isAutomatic?: boolean
  /** They come from another program: smaller icons and texts. */
  isImport?: boolean
  made?: Made
}

/** What has just been put into the notes or is being typed: the others make way for it. */
export interface Made {
  eId: string
  /** The upper edge from which it grows. */
  top?: number
}

/** A text's place, with its author's own where that is another one. */
export type PlacedText = TextPlace & { own?: OwnPlace }

/** The parts of the notes in one of many ways. */
export interface Layout {
  icons: readonly IconElement[]
  texts: ReadonlyMap<string, PlacedText>
  codes: readonly Box[]
  /** How well it can be read, up to 1. */
  merit: number
}

/** Larger letters are no reason for icons to make way. */
const LARGE_ENOUGH = 18
/** The merit of notes that can just be read. */
export const READABLE = LEGIBLE / LARGE_ENOUGH

/** The notes beside the rest of a layout, in the first of these rooms that lets them be read; if better than `least`. */
export function withNotes(
  rest: Layout,
  notes: readonly (Note & { own: TextPlace })[],
  rooms: readonly NotesRoom[],
  least: number,
): Layout {
  let best = { ...rest, merit: 0 }
  const wanted = ({ home }: Note) => Math.min(LARGE_ENOUGH, home.fontSize)
  const smallest = Math.min(...notes.map(wanted))
  for (const { area, taken } of rooms) {
    const merit = Math.max(least, best.merit) / rest.merit
    const places = placeNotes(notes, area, taken, merit * smallest)
    const reached = places
      ? Math.min(1, ...notes.map((note) => places.get(note.eId)!.fontSize / wanted(note)))
      : merit
    if (places && reached * rest.merit > best.merit) {
      const moved = notes.filter(({ eId, own }) => places.get(eId) !== own)
      const texts = moved.map((note) => [note.eId, withOwn(places.get(note.eId)!, note)] as const)
      best = { ...rest, texts: new Map([...rest.texts, ...texts]), merit: reached * rest.merit }
    }
    // The next one is for notes that could not be read here.
    if (reached >= READABLE) break
  }
  return best
}

function withOwn(place: TextPlace, { home, own, top, content }: Note & { own: TextPlace }): PlacedText {
  const { x, y, fontSize } = place
  // One that hangs from its upper edge is at home there, however long it is.
  const hangs = top !== undefined && Math.abs(boxOfText(place, content).top - top) < 0.5
  const homeY = hangs ? y : home.y
  if (x === home.x && y === homeY && fontSize === home.fontSize) return place
  const width = Number.isFinite(home.width) ? home.width : own.width
  return { ...place, own: { ...home, y: homeY, width, shown: { x, y, fontSize } } }
}

/** The first layout with this merit, or else the best one. */
export function firstWith<W extends { shrink: number }>(
  enough: number,
  ways: readonly W[],
  { icons }: Parts,
  lay: (way: W, least: number) => Layout,
): Layout {
  let best: Layout | undefined
  for (const way of ways) {
    if (best && way.shrink < 1 && !icons.length) continue
    const layout = lay(way, best?.merit ?? 0)
    if (!best || layout.merit > best.merit) best = layout
    if (best.merit >= enough) break
  }
  return best!
}
