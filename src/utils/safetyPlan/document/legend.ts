/*
 * Turns the safety items on a post's map into legend rows and into plain counts. Each item is
 * reduced to a key; the first with a new key seeds a row, and later ones raise its count and may
 * bring its nearest distance down. Sorting starts once all items are counted, because the distance
 * is final only then. The distance serves the order alone and is dropped from the result.
 */
import { itemAnchor } from '@/model/safety/items'
import { findSafetyIconById } from '@/model/safety/safetyIcons'
import type { GeoSafetyItem } from '@/model/safety/types'
import { polygonKind, tapeVariantSpec, zoneKindSpec } from '@/model/safety/vocabularies'
import { haversineDistance } from '@/utils/route/trackDistance/haversineDistance'
import type { LegendKind, LegendRow, SafetyItemSummary } from './types'

/**
 * Lower numbers print first. The Record type makes a new legend kind fail to compile until it has
 * a place here.
 */
const KIND_ORDER: Record<LegendKind, number> = { icon: 0, 'roadbook-icon': 1, zone: 2, tape: 3, label: 4 }

/** Items of one key share a row. Each label has its own. */
function legendKey(item: GeoSafetyItem): string {
  switch (item.type) {
    case 'icon':
      return `icon:${item.iconId}`
    case 'roadbook-icon':
      return `rb:${item.roadbookIconId}`
    case 'polygon':
      // The name is no part of the key, so two spectator areas called North and South share one
      // row.
      return `zone:${polygonKind(item)}`
    case 'tapeline':
      return `tape:${item.variant}`
    case 'label':
      return `label:${item.eId}`
    default:
      return `other:${(item as GeoSafetyItem).eId}`
  }
}

/**
 * The count starts at 0 because the caller raises it for the seeding item too.
 */
function legendSeed(item: GeoSafetyItem): LegendRow {
  const counted = { key: legendKey(item), count: 0 }
  switch (item.type) {
    case 'icon': {
      const icon = findSafetyIconById(item.iconId)
      // The catalogue's name wins over the item's own, so that a shared row isn't named after one
      // renamed icon. An empty own name falls through to the id.
      const name = icon?.name ?? (item.name || item.iconId)
      return { ...counted, kind: 'icon', name, iconId: item.iconId, iconSrc: icon?.src }
    }
    case 'roadbook-icon': {
      const name = item.iconName || item.name || 'Roadbook icon'
      return { ...counted, kind: 'roadbook-icon', name, iconSrc: item.iconSrc }
    }
    case 'polygon': {
      const { name, fill, stroke } = zoneKindSpec(polygonKind(item))
      const tag = item.name?.trim()
      // The tag comes from the item that seeds the row: North before South gives "Spectator Area –
      // North" with a count of 2.
      return { ...counted, kind: 'zone', name: tag ? `${name} – ${tag}` : name, fill, stroke }
    }
    case 'tapeline': {
      const { name, color, secondaryColor, dash } = tapeVariantSpec(item.variant)
      return { ...counted, kind: 'tape', name, color, secondaryColor, dash }
    }
    case 'label':
      return { ...counted, kind: 'label', name: `“${item.text}”` }
    default:
      return { ...counted, kind: 'icon', name: (item as GeoSafetyItem).name || 'Item' }
  }
}

/** What the page's map shows: by kind, then the nearest to the post first. */
export function legendFor(items: readonly GeoSafetyItem[], post: { lat: number; lon: number }): LegendRow[] {
  const rows = new Map<string, { row: LegendRow; nearest: number }>()
  const position = { lat: post.lat, lng: post.lon }
  for (const item of items) {
    const key = legendKey(item)
    const entry = rows.get(key) ?? { row: legendSeed(item), nearest: Infinity }
    rows.set(key, entry)
    entry.row.count++
    const anchor = itemAnchor(item)
    // Without an anchor the distance stays Infinity, which puts the row last within its kind.
    if (anchor) entry.nearest = Math.min(entry.nearest, haversineDistance(position, anchor))
  }
  return [...rows.values()]
    .sort(
      (a, b) =>
        KIND_ORDER[a.row.kind] - KIND_ORDER[b.row.kind] ||
        // Two that are nowhere would differ by no number.
        (a.nearest === b.nearest ? 0 : a.nearest - b.nearest) ||
        a.row.name.localeCompare(b.row.name),
    )
    .map(({ row }) => row)
}

/**
 * Markers are what remains, so both sorts of icon fall under them: 8 items with 2 zones, no tapes
 * and 2 labels leave 4.
 */
export function safetyItemSummary(items: readonly GeoSafetyItem[]): SafetyItemSummary {
  const count = (type: GeoSafetyItem['type']) => items.filter((item) => item.type === type).length
  const [zones, tapes, labels] = [count('polygon'), count('tapeline'), count('label')]
  return { total: items.length, markers: items.length - zones - tapes - labels, zones, tapes, labels }
}
