/*
 * Turns placed safety items into GeoJSON features for the map and narrows the list for the
 * planner's filter. Each item passes through two steps that know nothing of each other: one
 * derives its geometry, the other the properties by which it is styled. An item without a usable
 * geometry yields no feature, whatever its look. The item's eId travels in the properties, so that
 * a feature can be traced back to its item.
 */
import type { Feature, Position } from 'geojson'
import type { Translate } from '@/configs/i18n'
import { itemCategory, itemCoordinates, type PlacedItem } from '@/model/safety/items'
import type { GeoSafetyItem, SafetyCategory } from '@/model/safety/types'
import { polygonKind, tapeVariantSpec, zoneKindSpec } from '@/model/safety/vocabularies'
import type { LatLng } from '@/model/types'

/**
 * GeoJSON puts the longitude first, the reverse of how LatLng is usually read.
 */
export const positionOf = ({ lat, lng }: LatLng): Position => [lng, lat]

/** "#RRGGBB" of "#RRGGBBAA": the map has opacities of its own. */
export const stripAlpha = (color: string): string => color.replace(/^(#[\da-f]{6})[\da-f]{2}$/i, '$1')

/** What the planner's filter lets through. */
export interface ItemFilter {
  categories: readonly SafetyCategory[]
  search: string
}

export function filterItems(placed: readonly PlacedItem[], { categories, search }: ItemFilter): PlacedItem[] {
  // A search of nothing but spaces becomes empty and lets every name through; with a real query,
  // items without a name drop out.
  const query = search.trim().toLowerCase()
  return placed.filter(
    ({ item }) =>
      categories.includes(itemCategory(item)) && (!query || item.name?.toLowerCase().includes(query)),
  )
}

/** The items of one kind, drawn by one source of the map. */
export type FeatureKind = 'icon' | 'polygon' | 'tapeline' | 'label'

/**
 * Both sorts of icon share one kind, and so one source; only their image names differ.
 */
const kindOf = ({ type }: GeoSafetyItem): FeatureKind => (type === 'roadbook-icon' ? 'icon' : type)

function lookOf(item: GeoSafetyItem, translate: Translate): Record<string, unknown> {
  switch (item.type) {
    case 'icon':
      // With || a stored scale of 0 also becomes 1, so the icon can't vanish.
      return { iconImage: `safety-${item.iconId}`, scale: item.scale || 1, rotation: item.rotation || 0 }
    case 'roadbook-icon':
      return { iconImage: `roadbook-${item.roadbookIconId}`, scale: 1, rotation: 0 }
    case 'polygon': {
      const kind = zoneKindSpec(polygonKind(item))
      return {
        kind: kind.id,
        label: item.name?.trim() || translate(kind.name),
        fillColor: stripAlpha(item.fillColor || kind.fill),
        strokeColor: item.strokeColor || kind.stroke,
        strokeWidth: item.strokeWidth || 3,
      }
    }
    case 'tapeline': {
      const { color, secondaryColor } = tapeVariantSpec(item.variant)
      return { variant: item.variant, color, secondaryColor }
    }
    case 'label':
      return { text: item.text ?? '' }
    // An item of a type not listed here keeps only its eId and itemType as properties.
    default:
      return {}
  }
}

function geometryOf(item: GeoSafetyItem): Feature['geometry'] | undefined {
  const points = itemCoordinates(item).map(positionOf)
  if (item.type === 'tapeline') return { type: 'LineString', coordinates: points }
  // A GeoJSON ring must end on the position it starts with, so the first point is repeated: three
  // corners give four positions. Fewer than three enclose nothing.
  if (item.type === 'polygon')
    return points.length < 3 ? undefined : { type: 'Polygon', coordinates: [[...points, points[0]!]] }
  // Without any coordinates this is undefined, which leaves the item out.
  return points[0] && { type: 'Point', coordinates: points[0] }
}

export type SafetyFeature = Feature & { properties: { eId: string; itemType: FeatureKind } }

/** Items as the map draws them; what cannot be drawn is left out. */
export const safetyFeatures = (placed: readonly PlacedItem[], translate: Translate): SafetyFeature[] =>
  placed.flatMap(({ item }) => {
    const geometry = geometryOf(item)
    const { eId } = item
    return geometry
      ? { type: 'Feature', properties: { eId, itemType: kindOf(item), ...lookOf(item, translate) }, geometry }
      : []
  })
