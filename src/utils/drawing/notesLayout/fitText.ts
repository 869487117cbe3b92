import type { Point } from '@/model/elements'
import { boxAround, covers, freeBoxes, placeWithin, type Box } from '../measure/boxes'
import type { NotesRoom } from './rowOverNotes'
import { heightOf, leastLineHeight, measure, wrap } from '../measure/textMeasure'

/** From a short warning that is read at once to the smallest print that holds every note. */
const SIZES = [34, 24, 18, 16, 15, 14, 13, 12, 11, 10.5, 10, 9.5, 9, 8.5, 8, 7.5, 7, 6.5, 6, 5.5, 5, 4.5, 4]

/** The least distance of a text's lines, in font sizes. */
export const CLOSE_LINES = 0.8

/** Where a text stands when nothing is in its way. */
export interface TextHome {
  x: number
  width: number
  lineHeight: number
  /** Its middle, by its height. */
  y(height: number): number
}

export interface TextPlace extends Point {
  width: number
  fontSize: number
  lineHeight: number
  /** 1 for a note that was enlarged by hand: here its letters have that size. */
  scaleX?: number
  scaleY?: number
}

/**
 * The largest size, up to the given one, at which a text is whole: within the area and clear of all
 * that is taken. It moves only where its own place is too small; undefined where there is no room for
 * more than the `least` size.
 */
export function fitText(
  text: string,
  largest: number,
  home: TextHome,
  area: Box,
  taken: readonly Box[],
  { least = 0, turns = [] }: { least?: number; turns?: readonly Turn[] } = {},
): TextPlace | undefined {
  const measured = measure(text)
  const lineHeight = Math.max(home.lineHeight, leastLineHeight(text))
  const close = Math.max(Math.min(home.lineHeight, CLOSE_LINES), leastLineHeight(text))
  // Lines close up before letters shrink.
  const looks = [largest, ...SIZES.filter((size) => size < largest)].map((size) => [size, close] as const)
  if (close < lineHeight) looks.unshift([largest, lineHeight])
  let free: Box[] | undefined
  for (const [fontSize, lineHeight] of looks) {
    if (fontSize <= least) break
    const at = (width: number) => {
      const { lines, longest } = wrap(measured, width / fontSize)
      return { width: longest * fontSize, height: heightOf(measured, lines, lineHeight) * fontSize }
    }
    const isWhole = (width: number) => measured.widestWord * fontSize <= width
    const own = at(home.width)
    const place = { x: home.x, y: home.y(own.height) }
    const box = boxAround(place, own.width, own.height)
    const atHome = [...taken, ...turns.map(({ home }) => home)]
    if (isWhole(home.width) && isWithin(area, box) && !atHome.some((one) => covers(one, box)))
      return { ...place, width: home.width, fontSize, lineHeight }

    free ??= freeBoxes(
      widen(area, -AIR),
      [...taken, ...turns.map(({ away }) => away)].map((one) => widen(one, AIR)),
    )
    const [nearest] = free
      .flatMap((room) => {
        const whole = room.right - room.left
        // It keeps its own width where that holds it.
        const width = [Math.min(whole, home.width), whole].find(
          (width) => isWhole(width) && at(width).height <= room.bottom - room.top,
        )
        return width ? { room, width, size: at(width) } : []
      })
      .map(({ room, width, size }) => {
        const { x, y } = placeWithin(room, size, place)
        const way = Math.hypot(x - place.x, y - place.y)
        return { place: { x, y, width: Math.min(width, size.width + 2), fontSize, lineHeight }, way }
      })
      .sort((one, other) => one.way - other.way)
    if (nearest) return nearest.place
  }
  return undefined
}

/** Between a text that has to move and what stands beside it. */
const AIR = 2

/** Between two notes, which would read on from one into the other. */
export const GAP = 3

export const widen = ({ left, right, ...box }: Box, by: number) => ({
  ...box,
  left: left - by,
  right: right + by,
})

/** How far the edge of a text's own place may reach into the margin. */
const MARGIN = 3

export const isWithin = (area: Box, box: Box) =>
  box.left >= area.left - MARGIN &&
  box.right <= area.right + MARGIN &&
  box.top >= area.top - MARGIN &&
  box.bottom <= area.bottom + MARGIN

export interface NoteToFit {
  content: string
  largest: number
  home: TextHome
  /** What this note has to keep clear of, but for the other notes and what lies over the cell. */
  taken: readonly Box[]
  /** Of notes that stay where they are. */
  turns?: readonly Turn[]
}

/** Notes stand side by side where their middles are this near in height, and this far from each other. */
const ONE_LINE = 8
const ONE_WORD = 30
const isBeside = (one: Point, other: Point) =>
  Math.abs(one.y - other.y) < ONE_LINE && Math.abs(one.x - other.x) > ONE_WORD

/** From the first to the last that is read. */
const byTurn = (one: Point, other: Point) => (isBeside(one, other) ? one.x - other.x : one.y - other.y)

/** What another note takes from one that has to be read before or after it. */
export interface Turn {
  /** At the place that its author gave it. */
  home: Box
  /** Anywhere else. */
  away: Box
}

const EVERYWHERE: Box = { left: -1000, top: -1000, right: 1000, bottom: 1000 }

/** A crew reads notes in the order in which their author has put them: `own` is the place of the one in this box. */
export function turnOf(box: Box, own: Point, other: Point): Turn {
  const { left, top, right, bottom } = box
  if (isBeside(own, other)) {
    const away = other.x > own.x ? { right, bottom } : { left, top }
    return { home: box, away: { ...EVERYWHERE, ...away } }
  }
  return other.y >= own.y
    ? { home: { ...EVERYWHERE, bottom: top }, away: { ...EVERYWHERE, bottom } }
    : { home: { ...EVERYWHERE, top: bottom }, away: { ...EVERYWHERE, top } }
}

/** Sizes that several notes agree on where the first ones would leave too little to the last. */
const LIMITS = [18, 14, 12, 10, 9, 8, 7, 6, 5]
/** Smaller notes are hard to read, and use all of the cell. */
const SMALL = 10

export interface FittedNotes {
  places: (TextPlace | undefined)[]
  /** The smallest size among them; 0 where one finds no room. */
  smallest: number
}

/** Places for all notes of a cell; none for one that finds no room for more than the `least` size. */
export function fitNotes(notes: readonly NoteToFit[], room: NotesRoom, least = 0): FittedNotes {
  const inOrder = fitInto(room, notes, least)
  if (!room.whole || inOrder.smallest >= SMALL) return inOrder
  const inWhole = fitInto(room.whole, notes, Math.max(least, inOrder.smallest))
  return inWhole.smallest > inOrder.smallest ? inWhole : inOrder
}

function fitInto({ area, taken: over }: NotesRoom, notes: readonly NoteToFit[], least: number): FittedNotes {
  const inOrder = [...notes.keys()]
  // Of two at one height, the one that came first is read first.
  const own = notes.map(({ home }, index) => ({ x: home.x, y: home.y(0) + index / 1000 }))
  const atTop = (home: TextHome): TextHome => ({ ...home, y: (height) => area.top + height / 2 })
  const fit = (limit: number, order = inOrder, isPacked = false, best = 0) => {
    const placed: { index: number; box: Box }[] = []
    const places: (TextPlace | undefined)[] = notes.map(() => undefined)
    for (const index of order) {
      const { content, largest, home, taken, turns = [] } = notes[index]!
      const others = [...over, ...taken, ...placed.map(({ box }) => box)]
      const inTurn = [...turns, ...placed.map((one) => turnOf(one.box, own[one.index]!, own[index]!))]
      const at = isPacked ? atTop(home) : home
      const options = { least: Math.max(least, best), turns: inTurn }
      const place = fitText(content, Math.min(largest, limit), at, area, others, options)
      if (!place && best) return { places, smallest: 0 }
      if (place) placed.push({ index, box: widen(boxOfText(place, content), GAP) })
      places[index] = place
    }
    return { places, smallest: Math.min(...places.map((place) => place?.fontSize ?? 0)) }
  }
  let best = fit(Infinity)
  if (notes.length < 2) return best
  const fromTop = inOrder.toSorted((a, b) => byTurn(own[a]!, own[b]!))
  const fromFoot = fromTop.toReversed()
  const longestFirst = inOrder.toSorted((a, b) => notes[b]!.content.length - notes[a]!.content.length)
  for (const limit of LIMITS) {
    if (best.smallest >= limit || limit <= least) break
    for (const [order, isPacked] of [
      [inOrder, false],
      [fromFoot, false],
      [longestFirst, false],
      // Where each stays near its own place, too little is left between them.
      [fromTop, true],
    ] as const) {
      const fitted = fit(limit, order, isPacked, best.smallest)
      if (fitted.smallest > best.smallest) best = fitted
      if (best.smallest >= limit) break
    }
  }
  return best
}

export function boxOfText({ x, y, width, fontSize, lineHeight }: TextPlace, content: string): Box {
  const measured = measure(content)
  const { lines, longest } = wrap(measured, width / fontSize)
  return boxAround({ x, y }, longest * fontSize, heightOf(measured, lines, lineHeight) * fontSize)
}

/** Texts as far to the upper right as they can be, where they leave the most to a long note. */
export function fitIntoCorner(
  contents: readonly string[],
  fontSize: number,
  icons: readonly Box[],
  room: NotesRoom,
): (TextPlace | undefined)[] {
  const { right, top } = room.area
  const notes = contents.map((content) => {
    const width = wrap(measure(content), Infinity).longest * fontSize + 1
    const home = { x: right - width / 2, width, lineHeight: 1, y: (height: number) => top + height / 2 }
    return { content, largest: fontSize, home, taken: icons }
  })
  return fitNotes(notes, room).places
}
