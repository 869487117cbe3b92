import { isIcon, type IconElement, type LayeredElement, type TextElement } from '@/model/elements'
import type { IconRecord } from '@/model/icons/iconRecord'
import type { Waypoint } from '@/model/types'
import { tallness } from '../measure/iconBox'
import { CELL_HEIGHT, ORGANIZER_NOTES_WIDTH } from '../tulip/frame'
import { addElements, elementsOf, POSITION_CODES, withElements } from './elements'

const KIND = 'organizerNotes'
const CELL = { width: ORGANIZER_NOTES_WIDTH, height: CELL_HEIGHT }

const ORG_ICON_SIZE = 35
/** A code that is smaller does not scan from paper. */
export const ORG_QR_SIZE = 88
/** A code stands on its caption. */
const QR_ASPECT = 1.2
const GAP = 3
const TOP = 3
/** Below it stand the row's own boxes. */
const FOOT = 110
const SIDES = 7

const URL_CODES = ['QR Code', 'QR URL']

type Named = { name?: string }
const isQrIcon = ({ name = '' }: Named): boolean => [...URL_CODES, ...POSITION_CODES].includes(name)

/** What the organiser's code at a waypoint holds; undefined for an icon that is no code. */
export function qrPayloadFor(
  icon: Pick<IconElement, 'name' | 'options'>,
  { lat, lon, customURL }: Waypoint,
  defaultUrl: string,
): string | undefined {
  if (POSITION_CODES.includes(icon.name ?? '')) return `geo:${lat},${lon}`
  return isQrIcon(icon) ? icon.options?.url || customURL || defaultUrl : undefined
}

/** A code whose picture is still the palette's, which encodes nothing. */
export const isPlaceholderCode = (element: LayeredElement): element is IconElement =>
  isIcon(element) && isQrIcon(element) && element.src?.startsWith('/icons/') === true

/** An address code that never got an address. */
export const lacksAddress = (element: LayeredElement): boolean =>
  isPlaceholderCode(element) && URL_CODES.includes(element.name ?? '') && !element.options?.url

type SizedIcon = IconElement & { w: number }

const tallnessOf = (icon: IconElement) => (isQrIcon(icon) ? QR_ASPECT : tallness(icon))

/** At its own width, or narrower where it would be too high. */
function sized({ scaleX, scaleY, ...icon }: IconElement): SizedIcon {
  const tall = tallnessOf(icon)
  const w = Math.min(icon.w && icon.w > 0 ? icon.w : ORG_ICON_SIZE, (FOOT - TOP) / tall)
  return { ...icon, w, ...(icon.h && { h: w * tall }) }
}

/** Icons side by side from an edge on, to the right or to the left. */
function lineUp(icons: readonly SizedIcon[], from: number, direction: 1 | -1): SizedIcon[] {
  let edge = from
  return icons.map((icon) => {
    const x = edge + (direction * icon.w) / 2
    edge += direction * (icon.w + GAP)
    return { ...icon, x, y: TOP + (icon.w * tallnessOf(icon)) / 2 }
  })
}

const widthOf = (icons: readonly SizedIcon[]): number => icons.reduce((sum, { w }) => sum + w + GAP, -GAP)

/** Codes from the right, all other icons in the middle of what is left; texts and strokes stay. */
export function arrangeOrganizerNotes(waypoint: Waypoint): Waypoint {
  const elements = elementsOf(waypoint, KIND)
  const icons = elements.filter(isIcon).map(sized)
  if (!icons.length) return waypoint
  const codes = lineUp(icons.filter(isQrIcon), CELL.width - SIDES, -1)
  const markers = icons.filter((icon) => !isQrIcon(icon))
  const room = Math.min(CELL.width - SIDES, ...codes.map(({ x, w }) => x! - w / 2 - GAP))
  const start = SIDES + Math.max(0, (room - SIDES - widthOf(markers)) / 2)
  const placed = new Map([...codes, ...lineUp(markers, start, 1)].map((icon) => [icon.eId, icon]))
  return withElements(
    waypoint,
    KIND,
    elements.map((element) => placed.get(element.eId) ?? element),
  )
}

/** An icon of the palette as the organiser's column takes it; `code` is the picture of a QR code. */
export function dropOrganizerIcon(
  waypoint: Waypoint,
  { type: _, ...record }: IconRecord,
  eId: string,
  code?: { src: string; qrUrl: string },
): Waypoint {
  const w = isQrIcon(record) ? ORG_QR_SIZE : ORG_ICON_SIZE
  const icon: IconElement = {
    ...record,
    type: 'Icon',
    eId,
    angle: 0,
    w,
    ...(record.h && { h: w * tallness(record) }),
    ...(record.options && { options: { ...record.options } }),
    ...code,
  }
  return arrangeOrganizerNotes(addElements(waypoint, KIND, icon))
}

/** Where a new text of the column stands, wherever the pointer is. */
export const ORGANIZER_TEXT: Partial<TextElement> = {
  width: 222,
  maxWidth: 222,
  x: CELL.width / 2,
  y: CELL.height / 2,
  fontSize: 16,
  lineHeight: 1.1,
  textAlign: 'center',
}

/** Gives codes their pictures: `pictures` holds one by the code's `eId`. */
export function withCodes(
  waypoint: Waypoint,
  pictures: ReadonlyMap<string, { src: string; qrUrl: string; url?: string; w?: number }>,
): Waypoint {
  const elements = elementsOf(waypoint, KIND).map((element) =>
    pictures.has(element.eId) ? ({ ...element, ...pictures.get(element.eId) } as LayeredElement) : element,
  )
  return withElements(waypoint, KIND, elements)
}
