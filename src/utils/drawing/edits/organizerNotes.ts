import { isIcon, type IconElement, type LayeredElement, type TextElement } from '@/model/elements'
import type { IconRecord } from '@/model/icons/iconRecord'
import type { Waypoint } from '@/model/types'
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

/** Icons side by side from an edge on, to the right or to the left. */
function lineUp(icons: readonly IconElement[], from: number, direction: 1 | -1): IconElement[] {
  let edge = from
  return icons.map(({ scaleX, scaleY, ...icon }) => {
    const w = icon.w && icon.w > 0 ? icon.w : ORG_ICON_SIZE
    const x = edge + (direction * w) / 2
    edge += direction * (w + GAP)
    return { ...icon, w, x, y: TOP + (w * (isQrIcon(icon) ? QR_ASPECT : 1)) / 2 }
  })
}

const widthOf = (icons: readonly IconElement[]): number =>
  icons.reduce((sum, { w }) => sum + (w && w > 0 ? w : ORG_ICON_SIZE) + GAP, -GAP)

/** Codes from the right, all other icons in the middle of what is left; texts and strokes stay. */
export function arrangeOrganizerNotes(waypoint: Waypoint): Waypoint {
  const elements = elementsOf(waypoint, KIND)
  const icons = elements.filter(isIcon)
  if (!icons.length) return waypoint
  const codes = lineUp(icons.filter(isQrIcon), CELL.width - SIDES, -1)
  const markers = icons.filter((icon) => !isQrIcon(icon))
  const room = Math.min(CELL.width - SIDES, ...codes.map(({ x, w }) => x! - w! / 2 - GAP))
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
  const icon: IconElement = {
    ...record,
    type: 'Icon',
    eId,
    angle: 0,
    w: isQrIcon(record) ? ORG_QR_SIZE : ORG_ICON_SIZE,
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
