import type { Point } from '@/model/elements'
import { getCapCoordReserved, notesWidthFor } from '@/formatGeometry'
import type { Format } from '@/model/types'
import { CELL_HEIGHT } from '../tulip/frame'
import { boxAround, freeBoxes, nearestPlace, type Box } from '../measure/boxes'
import { boxOf, isCode, tallness, type Placed, type PlacedIcon } from '../measure/iconBox'
import { withSign, type NotesRoom } from './rowOverNotes'

export const ICON_PADDING_HORIZ = 5
const ICON_PADDING_VERT = 3

/** Smaller ones can't be read from a printed page. */
const CODE_WIDTH = 80
/** Of the white around a code, what it may share with its neighbour: so two stand in the narrowest cell. */
const CODE_EDGE = 2

/** Centre line of a note without icons. */
export function centreLine(format: Format): number {
  return (CELL_HEIGHT - getCapCoordReserved(format)) / 2
}

/** A crew can tell smaller ones no longer: before that, icons begin another row. */
export const LEAST_ICON_WIDTH = 23

export interface RowOptions {
  /** Width of the largest icon. */
  largest: number
  /** Makes all icons smaller by this factor, for a long note. */
  shrink?: number
  at: 'middle' | 'top' | 'left'
}

/** Icons side by side, or at the left one under the other; codes keep their size and stand aside. */
export function rowOf(
  items: Placed['item'][],
  { largest, shrink = 1, at }: RowOptions,
  format: Format,
  room: NotesRoom,
): Placed[] {
  const width = notesWidthFor(format)
  const { area } = room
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
  const inOneRow = Math.min(
    largest,
    (area.right - area.left + ICON_PADDING_HORIZ) / count - ICON_PADDING_HORIZ,
  )
  const mayBreak = taken.length > 0 || inOneRow < LEAST_ICON_WIDTH
  const rowCounts = Array.from({ length: mayBreak || at === 'left' ? count : 1 }, (_, i) => i + 1)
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
          x: at === 'left' ? area.left + ICON_PADDING_HORIZ + size.width / 2 : width / 2,
          y: at === 'top' ? area.top + size.height / 2 : centreLine(format),
        }
        // Where nothing at all is free, they cover something.
        const place = nearestPlace(free, size, home) ?? (w >= 1 ? undefined : home)
        if (place) return { w, columns, left: place.x - size.width / 2, top: place.y - size.height / 2 }
      }
  }
  const whole = fitFrom(codes.length ? largest : Math.max(inOneRow, Math.min(largest, LEAST_ICON_WIDTH)))
  const { w, columns, left, top } = shrink < 1 ? fitFrom(whole.w * shrink) : whole
  return [
    ...others.map((item, i) => ({
      item,
      w,
      x: left + w / 2 + (i % columns) * (w + ICON_PADDING_HORIZ),
      y: top + (w * tallest) / 2 + Math.floor(i / columns) * (w * tallest + ICON_PADDING_VERT),
    })),
    ...codes,
  ]
}

/** Road rally's icons, one under the other at the left. */
export function columnOf(icons: PlacedIcon[], shrink: number, format: Format, room: NotesRoom): Placed[] {
  const width = notesWidthFor(format)
  const codes = icons.filter(isCode)
  const others = icons.filter((icon) => !isCode(icon))
  const count = others.length
  const usual = (CELL_HEIGHT - 4 * ICON_PADDING_VERT) / 3
  const largest = usual * shrink
  const besideCodes = codes.length ? width - codes.length * CODE_WIDTH - 3 * ICON_PADDING_HORIZ : largest
  const heights = others.map((icon) => Math.max(1, tallness(icon)))
  const inAll = heights.reduce((sum, height) => sum + height, 0)
  const w = Math.min(largest, besideCodes, (CELL_HEIGHT - ICON_PADDING_VERT * (count + 1)) / inAll)
  if (count && w < Math.min(largest, LEAST_ICON_WIDTH))
    return rowOf(icons, { largest: usual, shrink, at: 'left' }, format, room)
  let bottom = 0
  const column = others.map((item, i) => {
    const height = w * heights[i]!
    bottom += ICON_PADDING_VERT + height
    return { item, x: w / 2 + ICON_PADDING_HORIZ, y: bottom - height / 2, w }
  })
  const x = count ? w + 2 * ICON_PADDING_HORIZ + CODE_WIDTH / 2 : width / 2
  const isCrowded = codes.length > 1 || shrink < 1
  const home = isCrowded ? { x: width, y: 0 } : { x, y: CELL_HEIGHT / 2 - 10 }
  return [...column, ...placeCodes(codes, home, room, column.map(boxOf))]
}

/** Each code at the free place nearest to the wanted one. */
export function placeCodes<I extends Placed['item']>(
  codes: readonly I[],
  home: Point,
  { area, taken }: NotesRoom,
  icons: readonly Box[] = [],
): (Placed & { item: I })[] {
  const placed: (Placed & { item: I })[] = []
  const w = Math.min(CODE_WIDTH, (area.right - area.left) / codes.length + 2 * CODE_EDGE)
  const width = w - 2 * CODE_EDGE
  for (const item of codes) {
    const others = placed.map((code) => boxAround(code, width, w * tallness(code.item)))
    const free = freeBoxes(area, [...taken, ...icons, ...others])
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
