import MISSING_ICON_SRC from '../../../resources/pictures/missing-icon.png?inline'
import type { IconRecord } from './iconRecord'

export const MISSING_ICON: IconRecord = { id: '', name: '', src: MISSING_ICON_SRC, w: 50, h: 50 }

/** Icons by what is known of them. The records are shared: nobody may change one. */
export interface IconLibrary {
  findById(id: string): IconRecord | undefined
  /** The first icon in use whose field has the value, else a retired one. */
  findByProp<K extends keyof IconRecord>(field: K, value: IconRecord[K]): IconRecord | undefined
  /** The first icon in use that stands for this GPX element, such as "danger" with the text "2". */
  findByTag(element: string, text?: string): IconRecord | undefined
  /** The same by its name, in any letter case. */
  findByName(name: string): IconRecord | undefined
  /** The marker of a control, by its code ("dss", "wpm"). */
  findControl(code: string): IconRecord | undefined
  /** The newest version of an icon. */
  resolveSupercededBy(icon: IconRecord | undefined): IconRecord | undefined
  /** Icons by their number in version 1 roadbooks. */
  iconsByLegacyId: ReadonlyMap<number, IconRecord>
  /** Stands in for an icon that cannot be found. */
  MISSING_ICON: IconRecord
}

/** What an icon is, by the first of its GPX templates; the others are companions. */
const LEADING_TAG = /^\s*<\s*(?:\w+:)?(\w+)[^>]*>([^<]*)/

function tagKeys({ gpx_tags }: IconRecord): string[] {
  const [, element, text] = LEADING_TAG.exec(gpx_tags ?? '') ?? []
  return element ? [element, `${element}>${text}`] : []
}

/** The first icon for each key; a retired one only where no icon in use has the key. */
function firstByKey<K>(icons: readonly IconRecord[], keysOf: (icon: IconRecord) => K[]): Map<K, IconRecord> {
  const first = new Map<K, IconRecord>()
  for (const isRetired of [false, true])
    for (const icon of icons) {
      if ((icon.disabled === true) !== isRetired) continue
      for (const key of keysOf(icon)) if (!first.has(key)) first.set(key, icon)
    }
  return first
}

const nameKey = (name: string) => name.trim().toLowerCase()

/** Looks icons up by any field. Each field is gone through once, when it is first asked for. */
export function indexIcons(icons: readonly IconRecord[]): IconLibrary {
  const byField = new Map<keyof IconRecord, Map<unknown, IconRecord>>()
  let byTag: Map<string, IconRecord> | undefined
  let byName: Map<string, IconRecord> | undefined
  let controls: Map<string, IconRecord> | undefined

  const findByProp: IconLibrary['findByProp'] = (field, value) => {
    if (value === undefined) return undefined
    let index = byField.get(field)
    if (!index) byField.set(field, (index = firstByKey(icons, (icon) => [icon[field]])))
    return index.get(value)
  }
  const findById = (id: string) => findByProp('id', id)

  return {
    findById,
    findByProp,
    findByTag(element, text) {
      byTag ??= firstByKey(icons, tagKeys)
      return byTag.get(text === undefined ? element : `${element}>${text}`)
    },
    findByName(name) {
      byName ??= firstByKey(icons, (icon) => [nameKey(icon.name)])
      return byName.get(nameKey(name))
    },
    findControl(code) {
      controls ??= firstByKey(icons, ({ position, type }) => (position === 'wpm' && type ? [type] : []))
      return controls.get(code)
    },
    resolveSupercededBy(icon) {
      const seen = new Set<IconRecord>()
      let newest = icon
      while (newest?.superceded_by && !seen.has(newest)) {
        seen.add(newest)
        newest = findById(newest.superceded_by) ?? newest
      }
      return newest
    },
    iconsByLegacyId: new Map(
      icons.flatMap((icon) => (icon.legacy_id === undefined ? [] : [[icon.legacy_id, icon]])),
    ),
    MISSING_ICON,
  }
}
