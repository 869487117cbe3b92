import { DEFAULT_ICON_WIDTH, TERRAIN_TULIP_ICON_SCALE } from '@/constants'
import { tulipWidthFor } from '@/formatGeometry'
import {
  isIcon,
  type ArrowDistanceElement,
  type IconElement,
  type LayeredElement,
  type Point,
} from '@/model/elements'
import type { IconRecord } from '@/model/icons/iconRecord'
import { InitialDropZ, type Waypoint } from '@/model/types'
import { newWaypointIcon } from '@/model/waypointIcon'
import type { CellContext } from '../cellTexts/cellContext'
import { elevationText } from '../cellTexts/iconLabels'
import { convertToText } from '../cellTexts/convertToText'
import { boxAround, covers } from '../measure/boxes'
import { boxOf, drawnIcon } from '../measure/iconBox'
import { dropControl, withCompanionTexts } from './dropControl'
import { addElements, elementsOf, withElements } from './elements'
import { isTime, timePlace } from './timePlace'

export interface IconDrop {
  record: IconRecord
  /** Where the pointer let go, in drawing units. */
  pointer: Point
  /** Where the pointer held the icon's tile. */
  grab: Point
}

export interface DropContext extends Omit<CellContext, 'waypoint'> {
  findIcon(id: string): IconRecord | undefined
  isTerrainIcon(id: string): boolean
}

export interface Dropped {
  waypoint: Waypoint
  /** The new element, which becomes the selected one. */
  eId?: string
  /** False when the drawing keeps the places it has. */
  arranges?: boolean
}

/** The new element's name, and where it goes. */
interface DropPlace {
  eId: string
  /** Its centre. */
  at: Point
  pointer: Point
}

const NARROW_TULIP = tulipWidthFor('cross_country')
const RADIO = '42cb69d4-a78b-43c7-9367-a332ce79a447'

/** What a waypoint becomes when an icon of the palette is dropped on one of its drawings. */
export function dropIcon(
  waypoint: Waypoint,
  { record, pointer, grab }: IconDrop,
  context: DropContext,
): Dropped {
  const { kind, format } = context
  // The icon's centre comes to lie where the centre of its tile was.
  const at = {
    x: pointer.x - grab.x + DEFAULT_ICON_WIDTH / 2,
    y: pointer.y - grab.y + DEFAULT_ICON_WIDTH / 2,
  }
  const eId = crypto.randomUUID()

  const filled = kind === 'notes' && fillMarkerSlot(waypoint, record)
  if (filled) return filled
  if (kind === 'tulip' && record.is_flexible)
    return { waypoint: addElements(waypoint, kind, flexibleArrow(eId, record, pointer)), eId }

  const artwork = kind === 'tulip' && record.tulipVersionId && context.findIcon(record.tulipVersionId)
  const icon = artwork ? { ...record, id: artwork.id, name: artwork.name, src: artwork.src } : record
  let edited = kind === 'notes' ? giveBackSmartTexts(waypoint, icon) : waypoint
  if (icon.id === RADIO) edited = { ...edited, showCoordinates: true }

  if (icon.position === 'distbox' && format === 'cross_country_dakar')
    return { waypoint: toggleModification(edited, icon), arranges: false }

  return withWaypointIcon(place(edited, icon, { eId, at, pointer }, context), icon, context)
}

function place(waypoint: Waypoint, icon: IconRecord, to: DropPlace, context: DropContext): Dropped {
  const { kind, format } = context
  if (icon.position === 'wpm') return { waypoint: { ...waypoint, waypointIcon: newWaypointIcon(icon) } }
  if (icon.canvasHints?.type === 'SignIcon')
    return { waypoint: { ...waypoint, notes: { ...waypoint.notes, sign: { text: 'Text', icon } } } }

  if (icon.convert_to === '${gps}')
    return { waypoint: { ...waypoint, showCoordinates: !waypoint.showCoordinates } }
  if (icon.convert_to === '${signalStrength}')
    return { waypoint: { ...waypoint, showSignalStrength: !waypoint.showSignalStrength } }
  if (icon.convert_to) {
    const { eId, at } = to
    const place = isTime(icon.convert_to) ? timePlace(waypoint, format) : templatePlace(icon, at)
    const text = convertToText(icon, { eId, ...place })
    return { waypoint: addElements(waypoint, icon.target ?? kind, text), eId }
  }
  return icon.name === 'Elevation'
    ? placeElevation(waypoint, icon, to, context)
    : placeIcon(waypoint, icon, to, context)
}

function placeElevation(
  waypoint: Waypoint,
  { type: _, ...fields }: IconRecord,
  { eId, at }: DropPlace,
  { kind, settings }: DropContext,
): Dropped {
  const element: IconElement = {
    ...fields,
    ...at,
    type: 'Icon',
    eId,
    angle: 0,
    w: DEFAULT_ICON_WIDTH,
    z: elementsOf(waypoint, kind).length,
    targetType: kind,
    elevationText: elevationText(waypoint.ele ?? 0, settings.units === 'metric'),
  }
  return { waypoint: addElements(waypoint, kind, element), eId }
}

/** An icon that stays an icon: on top of the notes, and at its own depth in a tulip. */
function placeIcon(
  waypoint: Waypoint,
  record: IconRecord,
  { eId, at, pointer }: DropPlace,
  context: DropContext,
): Dropped {
  const { kind } = context
  const control = record.control_point ? dropControl(waypoint, record, kind) : { waypoint, icon: record }
  const elements = elementsOf(control.waypoint, kind)
  const element = iconElement(control.icon, eId, at, elements, context)
  const depth = kind === 'tulip' ? depthInTulip(elements, record) : undefined
  if (depth === undefined) {
    const added = addElements(control.waypoint, kind, element)
    return { waypoint: kind === 'notes' ? withCompanionTexts(added, record, context) : added, eId }
  }
  // Beside a roundabout, an icon comes to lie where it was let go.
  const besideRoundabout = elements.some((one) => one.type === 'Icon' && one.isRoundabout)
  const half = DEFAULT_ICON_WIDTH / 2
  const placed = besideRoundabout ? { ...element, x: pointer.x + half, y: pointer.y + half } : element
  return { waypoint: withElements(control.waypoint, kind, elements.toSpliced(depth, 0, placed)), eId }
}

function iconElement(
  icon: IconRecord,
  eId: string,
  at: Point,
  others: readonly LayeredElement[],
  { kind, format, settings, isTerrainIcon }: DropContext,
): IconElement {
  const { type: _, ...fields } = icon
  const isEnlarged = kind === 'tulip' && settings.largerTulipTerrainIcons && isTerrainIcon(icon.id)
  const w = icon.w || DEFAULT_ICON_WIDTH * (isEnlarged ? TERRAIN_TULIP_ICON_SCALE : 1)
  const own = icon.system ? templatePlace(icon, at, kind === 'tulip' ? tulipWidthFor(format) : undefined) : at
  // Two controls of one row have the same place in the notes.
  const isTaken =
    kind === 'notes' &&
    others.filter(isIcon).some((other) => covers(boxOf(drawnIcon(other)), boxAround(own, w)))
  return { angle: 0, ...fields, type: 'Icon', eId, w, ...(isTaken ? at : own) }
}

/** The place of an icon among a tulip's elements that belongs under or right above its track. */
function depthInTulip(elements: readonly LayeredElement[], { template }: IconRecord): number | undefined {
  const depth = Number(template?.z ?? InitialDropZ.aboveAll)
  const track = elements.findIndex((one) => one.type === 'Track')
  if (depth === InitialDropZ.aboveAll || track < 0) return undefined
  if (depth !== InitialDropZ.belowTrack) return track + 1
  const firstRoad = elements.findIndex((one) => one.type === 'Road')
  return firstRoad < 0 ? track : Math.min(firstRoad, track)
}

/** The catalogue's places are those of the narrow tulip; in a wider one the junction lies further right. */
function templatePlace({ template }: IconRecord, at: Point, tulipWidth = NARROW_TULIP): Point {
  const x = template?.x && template.x + (tulipWidth - NARROW_TULIP) / 2
  return { x: x || at.x, y: template?.y || at.y }
}

function withWaypointIcon(dropped: Dropped, icon: IconRecord, { findIcon }: DropContext): Dropped {
  const own = icon.set_wpt_icon && findIcon(icon.set_wpt_icon)
  return own ? { ...dropped, waypoint: { ...dropped.waypoint, waypointIcon: newWaypointIcon(own) } } : dropped
}

function flexibleArrow(eId: string, icon: IconRecord, { x, y }: Point): ArrowDistanceElement {
  const ends = [
    { x, y: y + 28 },
    { x, y: y - 28 },
  ]
  return {
    type: 'ArrowDistance',
    eId,
    points: icon.number_of_dots === 2 ? ends : ends.toSpliced(1, 0, { x, y }),
  }
}

/** Marks a row as changed or new since the roadbook was handed out; the same mark again takes it off. */
export function toggleModification(waypoint: Waypoint, { type }: IconRecord): Waypoint {
  if (type !== 'modif' && type !== 'newnote') return waypoint
  return { ...waypoint, modType: waypoint.modType === type ? undefined : type }
}

/** A control dropped anew brings its texts along, also those that the author had taken over. */
function giveBackSmartTexts(waypoint: Waypoint, { smartTag }: IconRecord): Waypoint {
  const tags = waypoint.overridenSmartTags
  if (!smartTag || !(tags instanceof Map) || !tags.size) return waypoint
  const gone = smartTag === 'tc' ? [smartTag, 'distance_to_next'] : [smartTag]
  return { ...waypoint, overridenSmartTags: new Map([...tags].filter(([tag]) => !gone.includes(tag))) }
}

/** The first distance marker that still waits for its icon takes the dropped one. */
function fillMarkerSlot(waypoint: Waypoint, icon: IconRecord): Dropped | undefined {
  const markers = waypoint.etDistanceMarkers ?? []
  const isSlot = (element: LayeredElement, index: number): element is IconElement =>
    element.type === 'Icon' && element.etGroup === true && element.etDistanceIndex === index
  const marker = markers.find(
    ({ type, iconEId, index }) =>
      type === 'icon' && !iconEId && waypoint.notes.elements.some((element) => isSlot(element, index)),
  )
  if (!marker) return undefined
  let eId = ''
  const elements = waypoint.notes.elements.map((element) => {
    if (!isSlot(element, marker.index)) return element
    eId = element.eId
    const { type: _, position: _position, h: _height, ...fields } = icon
    const { etGroup, etDistanceIndex, etType, etCapSuffix, x, y, w, scaleX, scaleY } = element
    const kept = { eId, etGroup, etDistanceIndex, etType, etCapSuffix, x, y, w, scaleX, scaleY }
    return { ...element, ...fields, ...kept }
  })
  return {
    waypoint: {
      ...withElements(waypoint, 'notes', elements),
      etDistanceMarkers: markers.map((one) => (one === marker ? { ...one, iconEId: eId } : one)),
    },
    eId,
    arranges: false,
  }
}
