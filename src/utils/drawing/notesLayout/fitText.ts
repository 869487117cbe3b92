import type { Point } from '../../../model/elements'
import { boxAround, covers, freeBoxes, placeWithin, type Box } from './boxes'
import { heightOf, measure, wrap } from './textMeasure'

/** From a short warning that is read at once to the smallest print that a crew can still read. */
const SIZES = [34, 24, 18, 16, 14, 13, 12, 11, 10, 9, 8, 7, 6]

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
}

/**
 * The largest size, up to the given one, at which a text is whole: within the area and clear of all
 * that is taken. It moves only where its own place is too small.
 */
export function fitText(
  text: string,
  largest: number,
  home: TextHome,
  area: Box,
  taken: readonly Box[],
): TextPlace {
  const measured = measure(text)
  const sizes = [largest, ...SIZES.filter((size) => size < largest)]
  let free: Box[] | undefined
  for (const fontSize of sizes) {
    const at = (width: number) => {
      const { lines, longest } = wrap(measured, width / fontSize)
      return { width: longest * fontSize, height: heightOf(lines, home.lineHeight) * fontSize }
    }
    const isWhole = (width: number) => measured.widestWord * fontSize <= width
    const own = at(home.width)
    const place = { x: home.x, y: home.y(own.height) }
    const box = boxAround(place, own.width, own.height)
    if (isWhole(home.width) && isWithin(area, box) && !taken.some((one) => covers(one, box)))
      return { ...place, width: home.width, fontSize }

    free ??= freeBoxes(
      widen(area, -AIR),
      taken.map((one) => widen(one, AIR)),
    )
    const [nearest] = free
      .filter((room) => isWhole(room.right - room.left))
      .map((room) => ({ room, size: at(room.right - room.left) }))
      .filter(({ room, size }) => size.height <= room.bottom - room.top)
      .map(({ room, size }) => {
        const { x, y } = placeWithin(room, size, place)
        const width = Math.min(room.right - room.left, size.width + 2)
        return { x, y, width, fontSize, way: Math.hypot(x - place.x, y - place.y) }
      })
      .sort((one, other) => one.way - other.way)
    if (nearest) return { x: nearest.x, y: nearest.y, width: nearest.width, fontSize }
  }
  return { x: home.x, y: (area.top + area.bottom) / 2, width: home.width, fontSize: sizes.at(-1)! }
}

/** Between a text that has to move and what stands beside it. */
const AIR = 2

const widen = ({ left, right, ...box }: Box, by: number) => ({ ...box, left: left - by, right: right + by })

/** How far the edge of a text's own place may reach into the margin. */
const MARGIN = 3

const isWithin = (area: Box, box: Box) =>
  box.left >= area.left - MARGIN &&
  box.right <= area.right + MARGIN &&
  box.top >= area.top - MARGIN &&
  box.bottom <= area.bottom + MARGIN
