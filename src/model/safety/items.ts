/*
 * Creates the items of the safety plan, lists those that a route holds and says where each one
 * stands. The create functions share one base and let the caller's overrides replace their
 * defaults. Items live either on a waypoint or on the stage; one walk over both places serves the
 * listing and the search by `eId`. Positions pass through one filter that drops unusable points,
 * so an anchor is null when no usable point is left.
 */
import type { LatLng, Route, Waypoint } from '@/model/types'
import { findSafetyIconById } from './safetyIcons'
import type {
  GeoSafetyItem,
  SafetyAreaItem,
  SafetyCategory,
  SafetyIconItem,
  SafetyLabelItem,
  SafetyRoadbookIconItem,
  SafetyTapeItem,
} from './types'
import { tapeVariantSpec, zoneKindSpec } from './vocabularies'

export const newEId = (): string => crypto.randomUUID()

/**
 * The clock is read once, so a new item has equal times of creation and update.
 */
function newItem() {
  const now = Date.now()
  return { eId: newEId(), z: 0, createdAt: now, updatedAt: now }
}

export const createSafetyIcon = (
  iconId: string,
  { lat, lng }: LatLng,
  category: SafetyCategory = 'safety',
  overrides: Partial<SafetyIconItem> = {},
): SafetyIconItem => ({
  ...newItem(),
  type: 'icon',
  iconId,
  lat,
  lng,
  category,
  rotation: 0,
  scale: 1,
  ...overrides,
})

export const createSafetyLabel = (
  lat: number,
  lng: number,
  text: string,
  category: SafetyCategory = 'safety',
  overrides: Partial<SafetyLabelItem> = {},
): SafetyLabelItem => ({ ...newItem(), type: 'label', lat, lng, text, category, ...overrides })

export function createSafetyPolygon(
  coordinates: LatLng[],
  category: SafetyCategory = 'safety',
  overrides: Partial<SafetyAreaItem> = {},
): SafetyAreaItem {
  // The kind is looked up before the item is built, because the colours come from the same entry.
  // An unknown kind gets the entry that the lookup falls back to.
  const { id: kind, fill: fillColor, stroke: strokeColor } = zoneKindSpec(overrides.kind)
  const look = { fillColor, strokeColor, strokeWidth: 2 }
  // The order of the spreads matters: overrides after `look` let the caller's own colours win, and
  // `kind` comes last so that an unknown kind among the overrides cannot return.
  return { ...newItem(), type: 'polygon', coordinates, category, ...look, ...overrides, kind }
}

export function createSafetyTapeLine(
  coordinates: LatLng[],
  variant = 'red-white',
  category: SafetyCategory = tapeVariantSpec(variant).category,
  overrides: Partial<SafetyTapeItem> = {},
): SafetyTapeItem {
  return { ...newItem(), type: 'tapeline', coordinates, variant, category, ...overrides }
}

export const isGeoSafetyIcon = (item: GeoSafetyItem): item is SafetyIconItem => item.type === 'icon'

export const isGeoSafetyPolygon = (item: GeoSafetyItem): item is SafetyAreaItem => item.type === 'polygon'

/** Whether the item is measured against the track as a point; labels are not. */
export const hasPosition = (item: GeoSafetyItem): item is SafetyIconItem | SafetyRoadbookIconItem =>
  item.type === 'icon' || item.type === 'roadbook-icon'

export const normalizeCategory = (category: string | undefined): SafetyCategory =>
  category === 'media' ? 'media' : 'safety'

/** What an icon is for counts, whatever it was placed as. */
export function itemCategory(item: GeoSafetyItem): SafetyCategory {
  // Undefined for items that are not icons and for ids that the library does not know; both then
  // go by their own category.
  const icon = isGeoSafetyIcon(item) ? findSafetyIconById(item.iconId) : undefined
  return normalizeCategory(icon?.audience ?? item.category)
}

type SafetyRoute = Pick<Route, 'waypoints' | 'stageGeoSafetyItems'>

/** An item with the position in the route of the waypoint that holds it; -1 for the stage. */
export interface PlacedItem {
  item: GeoSafetyItem
  waypointIndex: number
}

/**
 * One shared list for all waypoints without items, so asking again gives the same reference. It is
 * readonly because a change would show up everywhere.
 */
const NO_ITEMS: readonly GeoSafetyItem[] = []

export const itemsOf = (waypoint: Waypoint | undefined): readonly GeoSafetyItem[] =>
  waypoint?.geoSafetyItems ?? NO_ITEMS

/** Every item of the roadbook: those of the waypoints in their order, then the stage's. */
export function allPlacedItems({ waypoints, stageGeoSafetyItems = [] }: SafetyRoute): PlacedItem[] {
  const placed: PlacedItem[] = []
  waypoints.forEach((waypoint, waypointIndex) => {
    for (const item of itemsOf(waypoint)) placed.push({ item, waypointIndex })
  })
  for (const item of stageGeoSafetyItems) placed.push({ item, waypointIndex: -1 })
  return placed
}

export const allSafetyItems = (route: SafetyRoute): GeoSafetyItem[] =>
  allPlacedItems(route).map(({ item }) => item)

/**
 * Walks the waypoints first, so if an `eId` occurred twice, the first waypoint's item would be
 * found before the stage's.
 */
export const findGeoSafetyItem = (route: SafetyRoute, eId: string): PlacedItem | undefined =>
  allPlacedItems(route).find(({ item }) => item.eId === eId)

/** The map takes no latitude beyond the poles. */
const isOnEarth = (point: LatLng | null | undefined): boolean =>
  Number.isFinite(point?.lng) && Math.abs(point!.lat) <= 90

/** The item's usable points. */
export function itemCoordinates(item: GeoSafetyItem): LatLng[] {
  // Areas and tapes carry a list of corners; the other items are a point themselves, with `lat`
  // and `lng` among their fields.
  const points = 'coordinates' in item ? item.coordinates : [item as LatLng]
  // Each point is copied with its two fields alone, which strips the rest of an item and keeps
  // callers from changing the stored corners.
  return (points ?? []).filter(isOnEarth).map(({ lat, lng }) => ({ lat, lng }))
}

export function meanPosition(points: readonly LatLng[]): LatLng | null {
  // An empty list would otherwise divide by zero and give NaN.
  if (!points.length) return null
  const sum = { lat: 0, lng: 0 }
  for (const { lat, lng } of points) {
    sum.lat += lat
    sum.lng += lng
  }
  return { lat: sum.lat / points.length, lng: sum.lng / points.length }
}

/** Where the item is for distances: an area's middle, a tape's middle corner. */
export function itemAnchor(item: GeoSafetyItem): LatLng | null {
  const points = itemCoordinates(item)
  if (item.type === 'polygon') return meanPosition(points)
  // With 5 corners the index is 2, with 4 it is 1, the earlier of the two in the middle. An empty
  // tape gives index -1, where nothing stands, and so null.
  return points[item.type === 'tapeline' ? Math.floor((points.length - 1) / 2) : 0] ?? null
}
