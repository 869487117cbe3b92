import type { IconRecord } from '@/model/icons/iconRecord'
import { isFields } from '@/utils/data/unknownFields'
import { icon as iconForm } from './json/elementForms'
import { number } from './json/forms'

/** An icon as sets of icons hold it. */
interface SetIcon extends Partial<IconRecord> {
  /** The icon's number, in sets of the account; some have it as a text. */
  index_number?: unknown
  /** A PNG as base64 text, where there is no `src`. */
  base_image?: unknown
}

export interface IconSet {
  /** Each a new icon, with a picture that nobody has looked at yet. */
  icons: IconRecord[]
  /** Entries that are no icons. */
  skipped: number
}

/** Reads a set of icons; throws for a text that is none. */
export function readIconSet(text: string): IconSet {
  const set: unknown = JSON.parse(text)
  if (!isFields(set) || !Array.isArray(set.icons)) throw new Error('This file holds no icons')
  const icons = set.icons.flatMap((found: unknown) => {
    const icon = iconForm(found, { skipped: 0 }) as SetIcon | undefined
    return icon ? [newIcon(icon)] : []
  })
  return { icons, skipped: set.icons.length - icons.length }
}

function newIcon({ index_number, base_image, legacy_id: _, ...icon }: SetIcon): IconRecord {
  const legacyId = number(index_number, { skipped: 0 }) as number | undefined
  return {
    ...icon,
    id: crypto.randomUUID(),
    name: icon.name ?? '',
    src: icon.src || `data:image/png;base64,${typeof base_image === 'string' ? base_image : ''}`,
    ...(legacyId !== undefined && { legacy_id: legacyId }),
    system: false,
    w: icon.w ?? 50,
    h: icon.h ?? 50,
  }
}
