import { getCapCoordReserved, notesWidthFor } from '@/formatGeometry'
import type { LayeredElement, Point } from '@/model/elements'
import { waypointMeaning } from '@/model/icons/meaning'
import type { Format, RouteSettings, Waypoint } from '@/model/types'
import { drawsMarker } from '../etMarkers/etMarkers'
import { placeMarkers, type MarkerPlaces } from './placeMarkers'
import { FRAME } from '../tulipRoom'
import { CELL_HEIGHT, ORGANIZER_NOTES_WIDTH } from '../tulip/frame'
import { areaOf, boxAround, freeBoxes, nearestPlace, type Box } from '../measure/boxes'
import { isCode } from '../measure/iconBox'

/** The part of the notes cell that a layout may use, and what lies over it. */
export interface NotesRoom {
  area: Box
  taken: Box[]
  /** Distance markers stand in lines of their own, which the other notes leave free. */
  markers?: MarkerPlaces
  /** The size of the road sign, if there is one, as a share of the usual size. */
  sign?: number
  /** The room for a note that is too long to leave the foot of the cell free. */
  whole?: NotesRoom
}

const MARGIN = 3
/** Left and right of a full row of icons. */
const SIDE = 2.5
/** Of a road sign's picture: it is as wide as this, and stands in the middle of a square one. */
const SIGN = { width: 104, height: 56, inset: 80, y: 30 }
const SMALLEST_SIGN = 0.35

/** The organiser's column above its boxes. */
export const ORGANIZER_ROOM: Box = {
  left: SIDE,
  top: MARGIN,
  right: ORGANIZER_NOTES_WIDTH - SIDE,
  bottom: 109,
}

/** The cell without anything over it. */
export function emptyRoom(format: Format): NotesRoom {
  const bottom = CELL_HEIGHT - (getCapCoordReserved(format) || MARGIN)
  return { area: { left: SIDE, top: MARGIN, right: notesWidthFor(format) - SIDE, bottom }, taken: [] }
}

/** Where a road sign stands in the notes. */
export interface SignPlace extends Point {
  scale: number
}

const nextSmaller = (scale: number) => (scale > SMALLEST_SIGN ? Math.max(SMALLEST_SIGN, scale * 0.95) : 0)

/** The sign makes way for codes and for what the row prints, and shrinks where it must. */
export function signPlace(codes: readonly Box[], room: NotesRoom, format: Format): SignPlace {
  const { area, taken, sign = 1 } = room
  const home = { x: notesWidthFor(format) - SIGN.inset, y: SIGN.y }
  const free = freeBoxes({ ...area, top: area.top - 1 }, [...codes, ...taken])
  for (let scale = sign; scale > 0; scale = nextSmaller(scale)) {
    const place = nearestPlace(free, { width: SIGN.width * scale, height: SIGN.height * scale }, home)
    if (place) return { ...place, scale }
  }
  return { ...home, scale: SMALLEST_SIGN }
}

/** What a letter of a note needs, in a size that can be read, and an icon that can be told. */
const LETTER_AREA = 60
const ICON_AREA = 900
const CODE_AREA = 7500
/** The share of a cell that can be filled. */
const FILLED = 0.8

/** What these parts of the notes need to be read. */
function areaNeeded(elements: readonly LayeredElement[]): number {
  const areas = elements.map((element) => {
    if (element.type === 'Text') return (element.text ?? '').length * LETTER_AREA
    return element.type === 'Icon' ? (isCode(element) ? CODE_AREA : ICON_AREA) : 0
  })
  return areas.reduce((sum, one) => sum + one, 0)
}

/** The more there is beside a road sign, the smaller it is. */
function sizeOfSign(elements: readonly LayeredElement[], { area, taken }: NotesRoom): number {
  const others = areaNeeded(elements)
  const left = taken.reduce((sum, one) => sum - areaOf(one), FILLED * areaOf(area) - others)
  const size = Math.sqrt(Math.max(0, left) / (SIGN.width * SIGN.height))
  return Math.min(1, Math.max(SMALLEST_SIGN, size))
}

/** The same room with the road sign, if there is one, where these codes leave it a place. */
export function withSign(room: NotesRoom, codes: readonly Box[], format: Format): NotesRoom {
  if (!room.sign) return room
  const place = signPlace(codes, room, format)
  const sign = boxAround(place, SIGN.width * place.scale, SIGN.height * place.scale)
  const add = ({ area, taken }: NotesRoom) => ({ area, taken: [...taken, sign] })
  return { ...add(room), whole: room.whole && add(room.whole) }
}

/**
 * What a row prints over its notes, in the places that its foreground has for them. The strip of
 * heading and coordinates at the foot of a cross-country row stays free as long as the notes can be read.
 */
export function notesRoom(waypoint: Waypoint, settings: RouteSettings, format: Format): NotesRoom {
  const inRow = roomInRow(waypoint, settings, format)
  const { elements, sign } = waypoint.notes
  const room = sign ? withSizeOfSign(inRow, elements) : inRow
  if (!elements.some(drawsMarker)) return room
  const isShared = Boolean(sign) || !elements.every(drawsMarker)
  const { area, taken } = (!isShared && room.whole) || room
  const signArea = (room.sign ?? 0) ** 2 * SIGN.width * SIGN.height
  const others = elements.filter((element) => !drawsMarker(element))
  const besideCode = others.filter((element) => element.type !== 'Icon' || !isCode(element))
  const othersArea = (areaNeeded(besideCode) + signArea) / FILLED
  const markers = placeMarkers({ kind: 'notes', waypoint, settings, format }, area, taken, othersArea)
  const add = (one: NotesRoom) => ({ ...one, taken: [...one.taken, ...markers.lines], markers })
  const beside = { ...add(room), whole: room.whole && add(room.whole) }
  return sign ? withSizeOfSign(beside, others) : beside
}

function withSizeOfSign(room: NotesRoom, elements: readonly LayeredElement[]): NotesRoom {
  const sign = Math.min(room.sign ?? 1, sizeOfSign(elements, room))
  return { ...room, sign, whole: room.whole && { ...room.whole, sign } }
}

function roomInRow(waypoint: Waypoint, settings: RouteSettings, format: Format): NotesRoom {
  const width = notesWidthFor(format)
  const { area } = emptyRoom(format)
  const taken: Box[] = []
  if (format === 'road_rally') {
    if (waypoint.showCoordinates) taken.push({ left: 106, top: 87, right: 199, bottom: 135 })
    if (waypoint.showSignalStrength) taken.push({ left: 74, top: 106, right: 104, bottom: 135 })
    return { area, taken }
  }
  const { t_dz, t_fz, t_midZone, t_controlOrdinal, t_cap } = waypoint
  // An icon that has just been put into the notes frames them too.
  const isDanger = waypointMeaning(waypoint).danger === 3
  const frame = {
    top: isDanger || t_dz ? FRAME : 0,
    side: isDanger || t_dz || t_fz || t_midZone ? FRAME : 0,
    bottom: isDanger || t_fz ? FRAME : 0,
  }
  const cell = { left: 0, top: 0, right: width, bottom: CELL_HEIGHT }
  if (frame.top) taken.push({ ...cell, bottom: frame.top })
  if (frame.side) taken.push({ ...cell, left: width - frame.side })
  if (frame.bottom) taken.push({ ...cell, top: CELL_HEIGHT - frame.bottom })
  const isCrossCountry = format === 'cross_country'
  const showCoords = isCrossCountry && (waypoint.showCoordinates ?? settings.showCoordinates)
  if (settings.showControlPointOrdinals && t_controlOrdinal !== undefined) {
    const x = width - 17 - (frame.side ? 5 : 0)
    taken.push(boxAround({ x, y: 116 - (showCoords ? 25 : frame.bottom ? 5 : 0) }, 36))
  }
  const framed = {
    left: area.left,
    top: Math.max(area.top, frame.top + 1),
    right: Math.min(area.right, width - frame.side - 1),
    bottom: Math.min(area.bottom, CELL_HEIGHT - frame.bottom - 1),
  }
  if (!isCrossCountry) return { area: framed, taken }

  const boxes = [...taken]
  const foot = { top: 110, bottom: CELL_HEIGHT }
  if (t_cap !== -1 && (waypoint.showHeading ?? settings.showHeadings))
    boxes.push({ left: 0, right: 55, ...foot })
  if (showCoords) boxes.push({ left: 120, right: width, ...foot })
  const bottom = CELL_HEIGHT - Math.max(MARGIN, frame.bottom + 1)
  const whole = { area: { ...framed, bottom }, taken: boxes }
  return { area: framed, taken, whole }
}
