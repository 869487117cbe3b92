import { DEFAULT_ICON_WIDTH } from '@/constants'
import type { IconElement, Point, TextElement } from '@/model/elements'
import { numberOr } from '@/utils/data/numberOr'
import { boxAround, turnedSize, type Box } from './boxes'

export type PlacedIcon = Partial<Pick<IconElement, 'name' | 'x' | 'y' | 'w' | 'h' | 'scaleX' | 'scaleY'>>
export type PlacedText = Partial<
  Pick<
    TextElement,
    | 'text'
    | 'x'
    | 'y'
    | 'width'
    | 'fontSize'
    | 'lineHeight'
    | 'angle'
    | 'scaleX'
    | 'scaleY'
    | 'cap'
    | 'smartTag'
    | 'editable'
  >
>

/** An icon or a heading with its place. */
export interface Placed extends Point {
  item: PlacedIcon & PlacedText
  w: number
  /** Where it is not the one that follows from the width. */
  h?: number
}

/** Height of icons that come with a caption, as a share of their width. */
const CAPTIONED: ReadonlyMap<string, number> = new Map([
  ['QR GPS', 1.18],
  ['QR URL', 1.18],
  ['Elevation', 1.4],
])
/** Of the catalogue's square pictures. */
const CATALOGUE_SIZE = 144

export const isCode = ({ name = '' }: PlacedIcon) => /^QR |QRCode$/.test(name)

export const tallness = ({ name = '', w, h }: PlacedIcon) => CAPTIONED.get(name) ?? (h && w ? h / w : 1)

/** What an icon covers, its caption included. */
export const boxOf = ({ item, x, y, w, h = w * tallness(item) }: Placed): Box => boxAround({ x, y }, w, h)

/** An icon as it is stored, with the size at which it is drawn. */
export function drawnIcon<I extends IconElement>(item: I): Placed & { item: I } {
  const { name = '', src = '/icons/', width, height, angle } = item
  const own = numberOr(item.w, DEFAULT_ICON_WIDTH)
  let size = { w: own, h: own * tallness(item) }
  // Resized by hand, an icon is scaled from its picture's own size; one with a caption from its usual one.
  const natural =
    width && height
      ? { w: width, h: height }
      : src.startsWith('/icons/') && !CAPTIONED.has(name)
        ? { w: CATALOGUE_SIZE, h: CATALOGUE_SIZE }
        : size
  if (item.scaleX)
    size = {
      w: natural.w * Math.abs(item.scaleX),
      h: natural.h * Math.abs(numberOr(item.scaleY, item.scaleX)),
    }
  const turned = turnedSize({ width: size.w, height: size.h }, numberOr(angle, 0))
  return { item, x: numberOr(item.x, 0), y: numberOr(item.y, 0), w: turned.width, h: turned.height }
}
