import { findIcon, findIconBy } from '@/components/cell/catalogue'
import manifest from '@/icon_manifest.json'
import type { IconCatalogue } from '@/model/iconCatalogue'
import type { IconRecord } from '@/model/icons/iconRecord'
import missingIcon from '../../../../resources/pictures/missing-icon.png?inline'

const icons = manifest.icons as IconRecord[]

/** The program's icons, as the readers of older roadbooks look them up. */
export const iconCatalogue: IconCatalogue = {
  findById: findIcon,
  findByProp: findIconBy,
  iconsByLegacyId: new Map(icons.map((icon) => [icon.legacy_id!, icon])),
  MISSING_ICON: { id: '', name: '', src: missingIcon, w: 50, h: 50 },
}
