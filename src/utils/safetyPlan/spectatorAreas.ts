/*
 * Picks spectator areas out of the safety items, reports which required details they lack, and
 * turns stated and derived values into lines of text. What an area does not state is worked out
 * from the icons around it: marshals standing inside its outline, and the nearest radio point with
 * its distance and bearing. Nothing is kept between calls, so each result depends on the arguments
 * alone.
 */
import { isGeoSafetyIcon, isGeoSafetyPolygon, itemCoordinates, meanPosition } from '@/model/safety/items'
import type {
  GeoSafetyItem,
  SafetyAreaItem,
  SafetyIconItem,
  SpectatorAreaDetails,
} from '@/model/safety/types'
import {
  barrierName,
  MARSHAL_ICON_IDS,
  polygonKind,
  RADIO_POINT_ICON_IDS,
  SPECTATOR_AREA_REQUIRED,
  tapingName,
} from '@/model/safety/vocabularies'
import { isNumber } from '@/utils/data/isNumber'
import {
  compassPoint,
  isNearRing,
  localMetres,
  pointInPolygon,
  pointToSegmentM,
  type CompassPoint,
} from './geometry'

export const isSpectatorArea = (item: GeoSafetyItem): item is SafetyAreaItem =>
  isGeoSafetyPolygon(item) && polygonKind(item) === 'spectator'

/** Whether the organiser has stated the count; a stated 0 is an answer too. */
export const areaMarshalCountIsTyped = (area: SafetyAreaItem): boolean =>
  Number.isFinite(area.spectatorArea?.predictedMarshalCount)

/** As stated, else the marshals who stand in the area, whichever post they belong to. */
export function areaMarshalCount(area: SafetyAreaItem, items: readonly GeoSafetyItem[]): number {
  // The assertions hold because the check accepts only a finite number; a stated 0 is returned as
  // it is.
  if (areaMarshalCountIsTyped(area)) return area.spectatorArea!.predictedMarshalCount!
  const ring = itemCoordinates(area)
  // Fewer than three corners enclose nothing.
  if (ring.length < 3) return 0
  const isNear = isNearRing(ring)
  return iconsOf(items, MARSHAL_ICON_IDS).filter((icon) => isNear(icon) && pointInPolygon(icon, ring)).length
}

/**
 * Icons without a finite position are dropped here, so no NaN reaches the distance comparisons.
 */
const iconsOf = (items: readonly GeoSafetyItem[], ids: ReadonlySet<string>): SafetyIconItem[] =>
  items
    .filter(isGeoSafetyIcon)
    .filter(({ iconId, lat, lng }) => ids.has(iconId) && Number.isFinite(lat) && Number.isFinite(lng))

export type RequiredAreaField = (typeof SPECTATOR_AREA_REQUIRED)[number]['key']

/**
 * Any falsy value counts as missing, an empty text or a 0 included; an item of another kind gives
 * an empty list.
 */
export const missingSpectatorAreaFields = (area: SafetyAreaItem): RequiredAreaField[] =>
  isSpectatorArea(area)
    ? SPECTATOR_AREA_REQUIRED.map(({ key }) => key).filter((key) => !area.spectatorArea?.[key])
    : []

/** What is known of an area without being stated. */
export interface DerivedAreaValues {
  fromRoadM?: number
  marshals?: number
}

/** What the pages and the KMZ say about an area, a line each. */
export function spectatorAreaLines(
  stated?: SpectatorAreaDetails | null,
  { fromRoadM, marshals }: DerivedAreaValues = {},
): string[] {
  const details = stated ?? {}
  const { postNumber, tapingRequirement, barrierRequirement, heightM, radioPointDistance } = details
  const notes = details.explanatoryNotes?.trim()
  // The stated count goes first and 0 is finite, so a stated 0 wins over 3 marshals found on the
  // map.
  const count = [details.predictedMarshalCount, marshals].find(Number.isFinite)
  // Absent values leave undefined, null, false or an empty text in the list, which the filter at
  // the end removes.
  return [
    postNumber && `Post ${postNumber}`,
    isNumber(count) && `Marshals: ${count}`,
    tapingRequirement && `Taping: ${tapingName(tapingRequirement)}`,
    barrierRequirement && `Barrier: ${barrierName(barrierRequirement)}`,
    isNumber(fromRoadM) && `From road: ${Math.round(fromRoadM)} m`,
    isNumber(heightM) && `Height above road: ${heightM} m`,
    isNumber(radioPointDistance) && `Nearest radio point: ${Math.round(radioPointDistance)} m`,
    notes,
  ].filter((line) => typeof line === 'string' && line !== '') as string[]
}

export interface NearestRadioPoint {
  item: SafetyIconItem
  /** From the area's nearest edge. */
  distanceM: number
  /** From the area's middle, clockwise from north. */
  bearingDeg: number
  compass: CompassPoint
}

export function nearestRadioPoint(
  area: SafetyAreaItem,
  items: readonly GeoSafetyItem[],
): NearestRadioPoint | null {
  const corners = itemCoordinates(area)
  const middle = meanPosition(corners)
  if (!middle) return null
  // With the middle as origin, a place's x and y also give its direction from the middle.
  const ring = corners.map((corner) => localMetres(corner, middle))
  let nearest: NearestRadioPoint | null = null
  for (const item of iconsOf(items, RADIO_POINT_ICON_IDS)) {
    const place = localMetres(item, middle)
    // At i = 0, `at(-1)` takes the last corner, which closes the outline. The distance is to the
    // edge, also for a point inside.
    const distanceM = Math.min(...ring.map((corner, i) => pointToSegmentM(place, ring.at(i - 1)!, corner)))
    // At equal distance the earlier item stays.
    if (nearest && distanceM >= nearest.distanceM) continue
    // Passing x before y measures the angle from north: x = -10, y = 0 gives -90, which becomes
    // 270.
    const bearingDeg = ((Math.atan2(place.x, place.y) * 180) / Math.PI + 360) % 360
    nearest = { item, distanceM, bearingDeg, compass: compassPoint(bearingDeg) }
  }
  return nearest
}
