import manifest from '@/icon_manifest.json'
import type { IconManifest, IconRecord } from '../../model/icons/iconRecord'

const { icons, tab_groups } = manifest as unknown as IconManifest
const byId = new Map<string, IconRecord>(icons.map((icon) => [icon.id, icon]))
const terrain = new Set(tab_groups.find(({ name }) => name === 'Terrain')?.icons.map(({ id }) => id))

/** The catalogue's icon with this id. */
export function findIcon(id: string): IconRecord | undefined {
  return byId.get(id)
}

export function isTerrainIcon(id: string): boolean {
  return terrain.has(id)
}

/** The catalogue's icon with this value in a field; a retired one only where no other has it. */
export function findIconBy<F extends keyof IconRecord>(
  field: F,
  value: IconRecord[F],
): IconRecord | undefined {
  const found = icons.filter((icon) => icon[field as keyof typeof icon] === value)
  return found.find(({ disabled }) => !disabled) ?? found[0]
}
