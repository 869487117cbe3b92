/*
 * Counts the equipment and the people of a plan. `assetSummaryFor` runs `assetsOf` over everything
 * together, over each post and over the stage; that splits the items by category, and `groupOf`
 * merges equal ones into counted lines. `marshalRoster` lists the people of a post separately.
 * Marshal totals are handed in by the caller and not counted from the icons here.
 */
import { isGeoSafetyIcon, itemCategory, itemCoordinates } from '@/model/safety/items'
import { findSafetyIconById } from '@/model/safety/safetyIcons'
import type { GeoSafetyItem, SafetyCategory } from '@/model/safety/types'
import {
  MARSHAL_ICON_IDS,
  marshalRank,
  polygonKind,
  tapeVariantSpec,
  zoneKindSpec,
} from '@/model/safety/vocabularies'
import { lengthMetres } from '../geometry'
import { titleCase } from '../titleCase'
import type { AssetGroup, AssetLine, AssetSummary, MarshalRosterLine, PlanAssets, PostAssets } from './types'

/**
 * Both groups appear even when empty. An item of another category is in the overall count but in
 * no group.
 */
const ASSET_CATEGORIES: readonly SafetyCategory[] = ['safety', 'media']

/** The people of a post with all that reaches them, the post's chief first. */
export function marshalRoster(items: readonly GeoSafetyItem[]): MarshalRosterLine[] {
  // The sort is stable, so marshals of equal rank keep the order of the items. A contact's name
  // goes before the name of the item, and blanks become an empty text.
  return items
    .filter(isGeoSafetyIcon)
    .filter(({ iconId }) => MARSHAL_ICON_IDS.has(iconId))
    .map(({ iconId, name, contact = {} }) => ({
      role: findSafetyIconById(iconId)?.name ?? iconId,
      rank: marshalRank(iconId),
      name: contact.name?.trim() || name?.trim() || '',
      callSign: contact.callSign?.trim() ?? '',
      phone: contact.phone?.trim() ?? '',
      whatsapp: contact.whatsapp?.trim() ?? '',
      email: contact.email?.trim() ?? '',
    }))
    .sort((a, b) => a.rank - b.rank)
}

/**
 * The key decides which items share a line, so its prefix keeps ids of different types apart.
 */
function assetName(item: GeoSafetyItem): Pick<AssetLine, 'key' | 'name' | 'kind'> {
  switch (item.type) {
    case 'icon': {
      const name = findSafetyIconById(item.iconId)?.name ?? (item.name || item.iconId)
      return { key: `icon:${item.iconId}`, name: titleCase(name), kind: 'icon' }
    }
    case 'roadbook-icon': {
      const name = item.iconName || item.name || 'Roadbook icon'
      return { key: `rb:${item.roadbookIconId}`, name, kind: 'roadbook-icon' }
    }
    case 'polygon': {
      // Named after the kind and not after the zone itself, so two zones of one kind make one
      // line.
      const { id, name } = zoneKindSpec(polygonKind(item))
      return { key: `zone:${id}`, name, kind: 'zone' }
    }
    case 'tapeline': {
      const { id, name } = tapeVariantSpec(item.variant)
      return { key: `tape:${id}`, name, kind: 'tape' }
    }
    case 'label':
      return { key: 'label', name: 'Label', kind: 'label' }
    // The cast gives the item back the type that the cases above have narrowed away.
    default: {
      const { type, name } = item as GeoSafetyItem
      return { key: `other:${type}`, name: name || 'Item', kind: 'icon' }
    }
  }
}

/** Marshals first, then zones, tapes and the rest. */
function assetRank(item: GeoSafetyItem): number {
  if (item.type === 'icon' && MARSHAL_ICON_IDS.has(item.iconId)) return 0
  return item.type === 'polygon' ? 1 : item.type === 'tapeline' ? 2 : 3
}

function groupOf(category: SafetyCategory, items: readonly GeoSafetyItem[]): AssetGroup {
  const lines = new Map<string, AssetLine>()
  for (const item of items) {
    const named = assetName(item)
    // The first item of a key fixes name and rank; later ones add to the count and, for tapes, to
    // the length. Two tapes of one variant, 40 and 25 metres long, give count 2 and 65 metres.
    const line = lines.get(named.key) ?? { ...named, count: 0, metres: 0, rank: assetRank(item) }
    lines.set(named.key, line)
    line.count++
    if (item.type === 'tapeline') line.metres += lengthMetres(itemCoordinates(item))
  }
  // By rank, then the larger count, then the name.
  const sorted = [...lines.values()].sort(
    (a, b) => a.rank - b.rank || b.count - a.count || a.name.localeCompare(b.name),
  )
  return { category, count: items.length, lines: sorted }
}

/**
 * A marshal number that isn't finite is shown as 0.
 */
export const assetsOf = (items: readonly GeoSafetyItem[], marshals: number): AssetSummary => ({
  marshals: Number.isFinite(marshals) ? marshals : 0,
  count: items.length,
  groups: ASSET_CATEGORIES.map((category) =>
    groupOf(
      category,
      items.filter((item) => itemCategory(item) === category),
    ),
  ),
})

interface StaffedPost extends Pick<PostAssets, 'postNumber' | 'postName'> {
  items: readonly GeoSafetyItem[]
  marshals: number
}

/** What the whole stage needs, and each post. */
export function assetSummaryFor(
  posts: readonly StaffedPost[],
  stageItems: readonly GeoSafetyItem[],
): PlanAssets {
  // Items of the stage count towards the total, though they belong to no post.
  const all = [...posts.flatMap(({ items }) => items), ...stageItems]
  // Marshals are summed over the posts: 3 and 2 give 5. The stage adds none, and is null when it
  // has no items.
  return {
    ...assetsOf(
      all,
      posts.reduce((sum, { marshals }) => sum + marshals, 0),
    ),
    posts: posts.map(({ postNumber, postName, items, marshals }) => ({
      postNumber,
      postName,
      assets: assetsOf(items, marshals),
      roster: marshalRoster(items),
    })),
    stage: stageItems.length ? assetsOf(stageItems, 0) : null,
  }
}
