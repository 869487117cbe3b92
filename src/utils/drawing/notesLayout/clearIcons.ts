import { DEFAULT_ICON_WIDTH } from '@/constants'
import type { IconElement, Point } from '@/model/elements'
import type { Format } from '@/model/types'
import { freeBoxes, nearestPlace, type Box } from '../measure/boxes'
import { boxOf, drawnIcon, isCode, type Placed } from '../measure/iconBox'
import { codePlace, placeCodes } from './placeIcons'
import { withSign, type NotesRoom } from './rowOverNotes'

export type DrawnIcon = Placed & { item: IconElement }

/** How far a box may reach over an icon's edge, where pictures are white. */
const EDGE = 2
/** Steps in which an icon shrinks to find a nearer place, and the way that one step is worth. */
const SHRINKS = [1, 0.9, 0.8, 0.7, 0.6, 0.5, 0.4]
const WAY_PER_STEP = 8

const within = ({ left, top, right, bottom }: Box): Box => ({
  left: left + EDGE,
  top: top + EDGE,
  right: right - EDGE,
  bottom: bottom - EDGE,
})

const reachesOver = (one: Box) => (other: Box) =>
  one.left < other.right && other.left < one.right && one.top < other.bottom && other.top < one.bottom

/** True where one of these boxes lies on the icon. */
export const isUnder = (icon: DrawnIcon, boxes: readonly Box[]) =>
  boxes.some(reachesOver(within(boxOf(icon))))

/**
 * The icons of a cell as they are drawn: one that the row's own boxes, a road sign or a code would cover
 * stands beside them, as near to its own place as it can. All others stay where they are.
 */
export function clearIcons(items: readonly IconElement[], room: NotesRoom, format: Format): DrawnIcon[] {
  let icons = items.map(drawnIcon)
  const othersOf = (icon: DrawnIcon) => icons.filter((one) => one !== icon).map(boxOf)
  let codes: Box[] = []
  let isCrowded = false
  for (const [index, code] of icons.entries()) {
    if (!isCode(code.item)) continue
    const taken = [...room.taken, ...codes.map(within)]
    if (isUnder(code, taken)) {
      const others = othersOf(code)
      const placeBeside = (boxes: Box[]) => codePlace(code, freeBoxes(room.area, [...taken, ...boxes]), code)
      const place = placeBeside(others) ?? placeBeside(others.map(within)) ?? placeBeside([])
      if (place) icons[index] = moved(code, place)
      else isCrowded = true
    }
    codes.push(boxOf(icons[index]!))
  }
  // One of them stands where it leaves no room for the next.
  if (isCrowded && codes.length > 1) {
    const aside = { x: room.area.right, y: (room.area.top + room.area.bottom) / 2 }
    const placed = placeCodes(items.filter(isCode), aside, room)
    codes = placed.map(boxOf)
    icons = icons.map((icon) => {
      const place = placed.find(({ item }) => item.eId === icon.item.eId)
      return place ? moved(icon, place, place.w / icon.w) : icon
    })
  }
  const { area, taken } = withSign(room, codes, format)
  for (const [index, icon] of icons.entries()) {
    const over = [...taken, ...codes]
    if (isCode(icon.item) || !isUnder(icon, over)) continue
    const place = placeAsWhole(boxOf(icon), freeBoxes(area, [...over, ...othersOf(icon).map(within)]))
    if (place) icons[index] = moved(icon, place, place.shrink)
  }
  return icons
}

/** Where something stands that keeps its shape, as near to its own place as it can; smaller for a nearer one. */
export function placeAsWhole(
  { left, top, right, bottom }: Box,
  free: readonly Box[],
): (Point & { shrink: number }) | undefined {
  const home = { x: (left + right) / 2, y: (top + bottom) / 2 }
  const [nearest] = SHRINKS.flatMap((shrink, step) => {
    const size = { width: (right - left) * shrink, height: (bottom - top) * shrink }
    const place = nearestPlace(free, size, home)
    if (!place) return []
    const way = Math.hypot(place.x - home.x, place.y - home.y) + step * WAY_PER_STEP
    return [{ way, place: { ...place, shrink } }]
  }).sort((one, other) => one.way - other.way)
  return nearest?.place
}

const moved = ({ item }: DrawnIcon, { x, y }: Point, shrink = 1): DrawnIcon =>
  drawnIcon({ ...shrunkIcon(item, shrink), x, y })

export function shrunkIcon(icon: IconElement, shrink: number): IconElement {
  if (shrink === 1) return icon
  const { w = DEFAULT_ICON_WIDTH, h, scaleX, scaleY } = icon
  return {
    ...icon,
    w: w * shrink,
    ...(h && { h: h * shrink }),
    ...(scaleX && { scaleX: scaleX * shrink }),
    ...(scaleY && { scaleY: scaleY * shrink }),
  }
}
