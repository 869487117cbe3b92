import type { Point } from '@/model/elements'
import { freeBoxes, sizeOf, widen, type Box } from '../measure/boxes'
import { heightOf, leastLineHeight, measure, wrap, type MeasuredText } from '../measure/textMeasure'

/** A text's middle, and how its letters are set. */
export interface TextPlace extends Point {
  width: number
  fontSize: number
  lineHeight: number
  /** 1 for a note that was enlarged by hand: here its letters have that size. */
  scaleX?: number
  scaleY?: number
}

/** A text that may move, shrink and break into other lines. */
export interface Note {
  eId: string
  content: string
  /** How it stands when nothing is in its way. */
  home: TextPlace
  /** The upper edge of one that hangs under something, whatever its height. */
  top?: number
  /** Where it was seen last, which tells what it is read after. */
  seen: Box
  /** The width that it will need when its author has done. */
  growsTo?: number
  /** All notes are to stand evenly apart. */
  isInBlock?: boolean
  /** The parts of the cell where it stands as long as it can be read there. */
  boxes?: readonly Box[]
  /** It may stay as it is, whatever lies below it. */
  stays?: boolean
}

/** Between the lines of one note, in font sizes: they are closer to each other than to the next note. */
export const CLOSE_LINES = 0.8
/** Between two notes, in font sizes, and at least. */
const GAP = 0.25
export const LEAST_GAP = 3
/** In less than this share of the cell's width a note would break after each word. */
export const NARROW = 0.45
/** The way that a note rather makes than to break into a line more. */
const BREAK = 10
/** From a short warning that is read at once to the smallest print that holds every note. */
const [LARGEST, SMALLEST] = [34, 4]
const STEP = 0.94
/** Smaller letters are hard to read in a moving car. */
export const LEGIBLE = 10

/** Before they become smaller than this, notes rather stand beside each other's column. */
const COLUMN = 15

const SIZES = [Infinity]
for (let size = LARGEST; size > SMALLEST; size *= STEP) SIZES.push(Math.round(size * 10) / 10)

/** Notes beside each other, from left to right. */
type Line = readonly (Note & { measured: MeasuredText })[]

/** Between a note and what stands beside it. */
const AIR = 2
/** More of it where there is room: the number of a control would read on from a note, "then right 2". */
const MORE_AIR = 4

const gapFor = (size: number) => Math.max(LEAST_GAP, GAP * size)
const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0)
const clamp = (value: number, low: number, high: number) => Math.max(low, Math.min(value, high))

function isBeside(one: Box, other: Box): boolean {
  const shared = Math.min(one.bottom, other.bottom) - Math.max(one.top, other.top)
  const lower = Math.min(sizeOf(one).height, sizeOf(other).height)
  return shared > lower / 2 && (one.right <= other.left || other.right <= one.left)
}

/** The notes in the order in which a crew reads them. */
function linesOf(notes: readonly Note[]): Line[] {
  const lines: (Note & { measured: MeasuredText })[][] = []
  const height = ({ seen }: Note) => seen.top + seen.bottom
  for (const note of notes.toSorted((one, other) => height(one) - height(other))) {
    const line = lines.at(-1)
    const measured = { ...note, measured: measure(note.content) }
    if (line?.every((one) => isBeside(one.seen, note.seen))) line.push(measured)
    else lines.push([measured])
  }
  return lines.map((line) => line.toSorted((one, other) => one.seen.left - other.seen.left))
}

/** Middles of lengths one after the other, together as near to their own as these limits leave them. */
export function inTurn(
  own: readonly number[],
  lengths: readonly number[],
  [from, to]: readonly [number, number],
  gap: number,
): number[] {
  const half = lengths.map((length) => length / 2)
  // Where they are too long, the gaps between them close.
  const apart = Math.min(gap, (to - from - sum(lengths)) / Math.max(1, own.length - 1))
  const middles: number[] = []
  let begin = -Infinity
  for (const [i, middle] of own.entries()) {
    middles.push(Math.max(middle, begin + half[i]!))
    begin = middles[i]! + half[i]! + apart
  }
  const shift = sum(own.map((middle, i) => middle - middles[i]!)) / own.length
  let end = to
  for (let i = own.length - 1; i >= 0; i--) {
    middles[i] = Math.min(middles[i]! + shift, end - half[i]!)
    end = middles[i]! - half[i]! - apart
  }
  begin = from
  return middles.map((middle, i) => {
    const placed = Math.max(middle, begin + half[i]!)
    begin = placed + half[i]! + apart
    return placed
  })
}

/** One way to set a line, in which it can still move up and down. */
interface Setting {
  /** How far up and down its upper edge may be, and where it would be by itself. */
  highest: number
  lowest: number
  top: number
  height: number
  /** The way that its notes make at the side, and what it costs to break them. */
  aside: number
  breaks: number
  placesAt(top: number): TextPlace[]
}

/** The line in a box with letters up to this size; nothing where it is too long. */
function setLine(line: Line, box: Box, width: number, size: number, isAlone: boolean): Setting[] {
  const sizes = line.map(({ home }) => Math.min(size, home.fontSize))
  const gap = gapFor(Math.max(...sizes))
  const lengths = line.map(({ measured }, i) => wrap(measured, Infinity).longest * sizes[i]!)
  const share = (width - gap * (line.length - 1)) / sum(lengths)
  const widths = lengths.map((length) => (share < 1 ? length * share : length) + 0.01)
  if (line.some(({ measured }, i) => measured.widestWord * sizes[i]! > widths[i]!)) return []

  const set = line.map(({ measured, home, content }, i) => {
    const { lines, longest } = wrap(measured, widths[i]! / sizes[i]!)
    const own = isAlone ? home.lineHeight : Math.min(home.lineHeight, CLOSE_LINES)
    const lineHeight = Math.max(leastLineHeight(content), own)
    return {
      lineHeight,
      length: longest * sizes[i]!,
      height: heightOf(measured, lines, lineHeight) * sizes[i]!,
      breaks: lines - measured.paragraphs.length,
    }
  })
  const height = Math.max(...set.map((one) => one.height))
  if (height > sizeOf(box).height + 0.01) return []
  const own = line.map(({ home }) => home.x)
  const lengthsNow = set.map(({ length }) => length)
  const xsWith = (air: number) => inTurn(own, lengthsNow, [box.left + air, box.right - air], gap)
  // More air is no reason to go elsewhere.
  const nearest = xsWith(0)
  const spare = sizeOf(box).width - sum(lengthsNow) - gap * (line.length - 1)
  const xs = line.every(({ isInBlock }) => isInBlock) ? xsWith(clamp(spare / 2, 0, MORE_AIR)) : nearest
  const placesAt = (top: number) =>
    line.map(({ home }, i): TextPlace => {
      // At its own place it keeps its box, which its author may have made wider.
      const isHome = share >= 1 && xs[i] === home.x && home.width >= widths[i]! && home.width < Infinity
      const hugging = share < 1 ? widths[i]! : set[i]!.length + 2
      const look = {
        fontSize: sizes[i]!,
        lineHeight: set[i]!.lineHeight,
        width: isHome ? home.width : hugging,
      }
      return { ...home, ...look, x: xs[i]!, y: top + height / 2 }
    })
  return [
    {
      highest: box.top,
      lowest: box.bottom - height,
      top: line[0]!.top ?? sum(line.map(({ home }) => home.y)) / line.length - height / 2,
      height,
      aside: sum(own.map((x, i) => Math.abs(x - nearest[i]!))),
      breaks: sum(set.map(({ breaks }) => breaks)),
      placesAt,
    },
  ]
}

/** The line as it is, where nothing has to move it. */
function asItIs(line: Line, size: number): Setting[] {
  if (!line.every(({ stays, home }) => stays && home.fontSize <= size)) return []
  // Lines that their author has set close may stay so.
  const inset = gapFor(Math.max(...line.map(({ home }) => home.fontSize)))
  const top = Math.min(...line.map(({ seen }) => seen.top)) + inset
  const height = Math.max(...line.map(({ seen }) => seen.bottom)) - inset - top
  const placesAt = () => line.map(({ home }) => home)
  return [{ highest: top, lowest: top, top, height, aside: 0, breaks: 0, placesAt }]
}

interface Limits {
  /** The largest letters. */
  size: number
  /** The least width of a box in which notes may break. */
  narrow: number
  /** Notes stay below each other. */
  inColumn: boolean
}

/** All lines within these limits, each as near to its own place as those before and after it leave it. */
function setAll(
  lines: readonly Line[],
  free: readonly Box[],
  { size, narrow, inColumn }: Limits,
): Map<string, TextPlace> | undefined {
  const gap = gapFor(Math.min(size, Math.max(...lines.flat().map(({ home }) => home.fontSize))))
  const settings = lines.map((line) => [
    ...asItIs(line, size),
    ...((size >= LEGIBLE && line[0]!.boxes) || free).flatMap((box) => {
      const { width } = sizeOf(box)
      const isAside = line.some(
        ({ home, growsTo = 0 }) => home.x < box.left || home.x > box.right || growsTo > width,
      )
      if (inColumn && isAside) return []
      // It keeps its own width where that holds it.
      const widths = line.length > 1 || line[0]!.home.width >= width ? [width] : [line[0]!.home.width, width]
      return widths
        .flatMap((one) => setLine(line, box, one, size, lines.length === 1))
        .filter(({ breaks }) => !breaks || width >= narrow)
    }),
  ])
  // From the foot upwards: how far down each line may end, so that those below it have room.
  const ends: number[] = []
  let end = Infinity
  for (let i = lines.length - 1; i >= 0; i--) {
    ends[i] = end
    const tops = settings[i]!.flatMap(({ highest, lowest, height }) => {
      const top = Math.min(lowest, end - height)
      return top > highest - 0.02 ? top : []
    })
    if (!tops.length) return undefined
    end = Math.max(...tops) - gap
  }
  const set: Setting[] = []
  let begin = -Infinity
  for (const i of lines.keys()) {
    const [nearest] = settings[i]!.flatMap((setting) => {
      const high = Math.max(setting.highest, begin)
      const low = Math.min(setting.lowest, ends[i]! - setting.height)
      if (high > low + 0.05) return []
      const top = clamp(setting.top, high, low)
      return {
        ...setting,
        top,
        way: Math.hypot(setting.aside, 2 * (top - setting.top)) + BREAK * setting.breaks,
      }
    }).sort((one, other) => one.way - other.way)
    if (!nearest) return undefined
    set.push(nearest)
    begin = nearest.top + nearest.height + gap
  }
  const tops = lines.flat().every(({ isInBlock }) => isInBlock) ? evenly(set) : set.map(({ top }) => top)
  return new Map(
    set.flatMap(({ placesAt }, i) =>
      placesAt(tops[i]!).map((place, n) => [lines[i]![n]!.eId, place] as const),
    ),
  )
}

/** The upper edges of lines that are evenly apart, where all of them have room there. */
function evenly(set: readonly Setting[]): number[] {
  const [first, last] = [set[0]!, set.at(-1)!]
  const heights = sum(set.slice(0, -1).map(({ height }) => height))
  const between = (last.top - first.top - heights) / (set.length - 1)
  let next = first.top
  const tops = set.map(({ height }) => {
    const top = next
    next += height + between
    return top
  })
  const hasRoom = set.every(
    ({ highest, lowest }, i) => highest <= tops[i]! + 0.05 && tops[i]! <= lowest + 0.05,
  )
  return hasRoom ? tops : set.map(({ top }) => top)
}

/** The boxes in which notes may stand. */
export const freeFor = (area: Box, taken: readonly Box[]): Box[] =>
  freeBoxes(
    widen(area, -AIR),
    taken.map((one) => widen(one, AIR)),
  )

/**
 * Places for the notes of a cell in the order in which they are read, with the largest letters for which that has
 * room; undefined where there is none for more than the `least` size.
 */
export function placeNotes(
  notes: readonly Note[],
  area: Box,
  taken: readonly Box[],
  least = 0,
): Map<string, TextPlace> | undefined {
  const { width, height } = sizeOf(area)
  const free = freeFor(area, taken)
  const largest = Math.max(0, ...notes.map(({ home }) => home.fontSize))
  const beside = linesOf(notes)
  // Long ones may have no room at all beside each other.
  const below = least ? [] : [beside.flat().map((note) => [note])]
  for (const lines of [beside, ...below])
    for (const inColumn of [true, false])
      for (const size of SIZES) {
        if (size <= least || (inColumn && size < COLUMN)) break
        // The first try is for all that are larger.
        if (size < Infinity && size >= largest) continue
        // So many have no room at this size, however short they are.
        if (lines.length * Math.min(size, largest) > height) continue
        const places = setAll(lines, free, { size, narrow: size < LEGIBLE ? 0 : NARROW * width, inColumn })
        if (places) return places
      }
  return undefined
}

/** The same for a single text; at its own place and size where that is free. */
export const placeText = (
  content: string,
  home: TextPlace,
  area: Box,
  taken: readonly Box[],
): TextPlace | undefined => placeNotes([{ eId: '', content, home, seen: area }], area, taken)?.get('')
