import type { IconRecord } from './icons/iconRecord'

/** What the document asks of the icon library. Its records are shared: nobody may change one. */
export interface IconCatalogue {
  findById(id: string): IconRecord | undefined
  /** The first icon in use whose field has the value, else a retired one. */
  findByProp<K extends keyof IconRecord>(field: K, value: IconRecord[K]): IconRecord | undefined
  /** The newest version of an icon. */
  resolveSupercededBy(icon: IconRecord | undefined): IconRecord | undefined
  /** Icons by their number in version 1 roadbooks. */
  iconsByLegacyId: ReadonlyMap<number, IconRecord>
  /** Stands in for an icon that cannot be found. */
  MISSING_ICON: IconRecord
}
