import type { Point } from '@/model/elements'
import { getCapCoordReserved, notesWidthFor } from '@/formatGeometry'
import type { Format } from '@/model/types'
import { CELL_HEIGHT } from '../tulip/frame'
import { boxAround, freeBoxes, nearestPlace, sizeOf, type Box } from '../measure/boxes'
import { boxOf, isCode, tallness, type Placed } from '../measure/iconBox'
import { withSign, type NotesRoom } from './rowOverNotes'

/** Between icons, and left of a column of them. */
export const ICON_PADDING_HORIZ = 5
const ICON_PADDING_VERT = 3
/** So many icons stand in a column before they become smaller. */
const COLUMN = 3
/** A crew can tell smaller ones no longer: before that, icons begin another row. */
const LEAST_ICON_WIDTH = 23

/** Smaller ones can't be read from a printed page. */
const CODE_WIDTH = 80
/** Of the white around a code, what it may share with its neighbour: so two stand in the narrowest cell. */
const CODE_EDGE = 2

/** Where icons stand: in rows above the notes or beside them, or alone in the middle. */
export type Arrangement = 'top' | 'left' | 'middle'

/** Centre line of a note without icons. */
export const centreLine = (format: Format): number => (CELL_HEIGHT - getCapCoordReserved(format)) / 2

/** The largest width at which so many lengths have room one after the other. */
const widthIn = (length: number, count: number, gap: number) => (length + gap) / count - gap

/**
 * Icons side by side, in road rally and at the left one under the other, `shrink` times as large as they could be;
 * codes keep their size and stand aside.
 */
export function placeIcons(
  items: readonly Placed['item'][],
  { largest, shrink, at }: { largest: number; shrink: number; at: Arrangement },
  format: Format,
  room: NotesRoom,
): Placed[] {
  const width = notesWidthFor(format)
  const { area } = room
  const isColumn = format === 'road_rally' && at !== 'left'
  const ownCodes = items.filter(isCode)
  const isCodeAlone = items.length === 1 && at === 'middle' && !room.sign
  // In the corner they leave a note the lines under them too.
  const besideNote = { x: width, y: at === 'middle' ? centreLine(format) : 0 }
  const codes = placeCodes(ownCodes, isCodeAlone ? { x: width / 2, y: centreLine(format) } : besideNote, room)
  const others = items.filter((item) => !isCode(item))
  const count = others.length
  if (!count) return codes

  const boxes = codes.map(boxOf)
  const taken = [...withSign(room, boxes, format).taken, ...boxes]
  const free = freeBoxes(area, taken)
  const tallest = Math.max(1, ...others.map(tallness))
  const cell = sizeOf(area)
  const most = isColumn ? widthIn(cell.height, COLUMN, ICON_PADDING_VERT) : largest
  const inOneRow = isColumn
    ? widthIn(cell.height, count, ICON_PADDING_VERT) / tallest
    : widthIn(cell.width, count, ICON_PADDING_HORIZ)
  const rowCounts = Array.from({ length: count }, (_, i) => (isColumn ? count - i : i + 1))
  if (at === 'left') rowCounts.reverse()
  /** The first width from this one down at which they have room. */
  const fitFrom = (start: number) => {
    for (let w = start; ; w *= 0.95)
      for (const rows of rowCounts) {
        const columns = Math.ceil(count / rows)
        const size = {
          width: columns * (w + ICON_PADDING_HORIZ) - ICON_PADDING_HORIZ,
          height: rows * (w * tallest + ICON_PADDING_VERT) - ICON_PADDING_VERT,
        }
        const home = {
          x: isColumn || at === 'left' ? ICON_PADDING_HORIZ + size.width / 2 : width / 2,
          y: isColumn || at === 'top' ? area.top + size.height / 2 : centreLine(format),
        }
        // Where nothing at all is free, they cover something.
        const place = nearestPlace(free, size, home) ?? (w >= 1 ? undefined : home)
        if (place) return { w, columns, left: place.x - size.width / 2, top: place.y - size.height / 2 }
      }
  }
  const whole = fitFrom(Math.min(most, codes.length ? most : Math.max(inOneRow, LEAST_ICON_WIDTH)))
  const { w, columns, left, top } = shrink < 1 ? fitFrom(whole.w * shrink) : whole
  const placed = others.map((item, i) => ({
    item,
    w,
    x: left + w / 2 + (i % columns) * (w + ICON_PADDING_HORIZ),
    y: top + (w * tallest) / 2 + Math.floor(i / columns) * (w * tallest + ICON_PADDING_VERT),
  }))
  return [...placed, ...codes]
}

/** Each code at the free place nearest to the wanted one. */
export function placeCodes<I extends Placed['item']>(
  codes: readonly I[],
  home: Point,
  { area, taken }: NotesRoom,
): (Placed & { item: I })[] {
  const placed: (Placed & { item: I })[] = []
  const w = Math.min(CODE_WIDTH, sizeOf(area).width / codes.length + 2 * CODE_EDGE)
  const width = w - 2 * CODE_EDGE
  for (const item of codes) {
    const others = placed.map((code) => boxAround(code, width, w * tallness(code.item)))
    const free = freeBoxes(area, [...taken, ...others])
    placed.push({ item, ...(codePlace({ item, w, ...home }, free, home) ?? home), w })
  }
  return placed
}

/** The free place for a code that is nearest to the wanted one; its caption gives way first. */
export function codePlace({ item, w }: Placed, free: readonly Box[], home: Point): Point | undefined {
  const width = w - 2 * CODE_EDGE
  const caption = w * (tallness(item) - 1)
  const whole = nearestPlace(free, { width, height: w + caption }, home)
  if (whole) return whole
  const bare = nearestPlace(free, { width, height: width }, { x: home.x, y: home.y - caption / 2 })
  return bare && { x: bare.x, y: bare.y + caption / 2 }
}
