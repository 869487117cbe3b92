import manifest from '@/icon_manifest.json'
import { indexIcons } from './iconLibrary'
import type { IconManifest, IconTabGroup } from './iconRecord'

const { icons, tab_groups } = manifest as unknown as IconManifest

/** The icons that come with the program. */
export const catalogue = indexIcons(icons)

/** The tabs of the palette that the program brings, in their order. */
export const tabGroups: readonly IconTabGroup[] = tab_groups

/** The address of an icon's picture. Nothing is found there for an icon that is not in the catalogue. */
export function getIconSrcById(id: string): string {
  return catalogue.findById(id)?.src ?? `/icons/${id}.png`
}

const TERRAIN_TAB = '517873db-6539-4e82-b72d-2b3bf392cbb4'
const terrainIconIds = new Set(tab_groups.find(({ id }) => id === TERRAIN_TAB)?.icons.map(({ id }) => id))

/** Terrain icons can be drawn larger on tulips. */
export function isTerrainIcon(id: string): boolean {
  return terrainIconIds.has(id)
}
