/*
 * Gives the readers of older roadbooks one object for finding icons by id, property or legacy id,
 * and for following a replaced icon to its successor.
 */
import { findIcon, findIconBy } from '@/components/cell/catalogue'
import manifest from '@/icon_manifest.json'
import type { IconCatalogue } from '@/model/iconCatalogue'
import type { IconRecord } from '@/model/icons/iconRecord'
import missingIcon from '../../../../resources/pictures/missing-icon.png?inline'

const icons = manifest.icons as IconRecord[]

function newest(icon: IconRecord | undefined, seen = new Set<IconRecord>()): IconRecord | undefined {
  const newer = icon?.superceded_by && findIcon(icon.superceded_by)
  // `seen` ends a ring: with A and B naming each other, A leads to B, back to A, and stops there.
  return newer && !seen.has(newer) ? newest(newer, seen.add(newer)) : icon
}

/** The program's icons, as the readers of older roadbooks look them up. */
export const iconCatalogue: IconCatalogue = {
  findById: findIcon,
  findByProp: findIconBy,
  resolveSupercededBy: (icon) => newest(icon),
  iconsByLegacyId: new Map(icons.map((icon) => [icon.legacy_id!, icon])),
  MISSING_ICON: { id: '', name: '', src: missingIcon, w: 50, h: 50 },
}
