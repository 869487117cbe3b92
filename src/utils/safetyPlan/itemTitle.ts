/*
 * Gives an item its display title, falling back from its own name to its catalogue or vocabulary
 * name; zone and tape names go through the translator, icon names don't.
 */
import type { Translate } from '@/configs/i18n'
import { findSafetyIconById } from '@/model/safety/safetyIcons'
import type { GeoSafetyItem } from '@/model/safety/types'
import { polygonKind, tapeVariantSpec, zoneKindSpec } from '@/model/safety/vocabularies'

/** What an item is called: by its own name, else by what it is. */
export function itemTitle(item: GeoSafetyItem, translate: Translate): string {
  // Labels come first: their text is the title even when a name is set.
  if (item.type === 'label') return `“${item.text}”`
  if (item.name) return item.name
  switch (item.type) {
    case 'icon':
      return findSafetyIconById(item.iconId)?.name ?? item.iconId
    case 'polygon':
      return translate(zoneKindSpec(polygonKind(item)).name)
    case 'tapeline':
      return translate(tapeVariantSpec(item.variant).name)
    default:
      return 'Roadbook icon'
  }
}
