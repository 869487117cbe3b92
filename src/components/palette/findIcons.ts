import { t } from '@/configs/i18nPage'
import type { IconRecord, IconTab } from '@/model/icons/iconRecord'

/** Icons whose names hold every word of a text, first those in which words begin with them. */
export function findIcons(tabs: readonly IconTab[], text: string): IconRecord[] {
  const words = text.toLocaleLowerCase().split(/\s+/)
  const begins: IconRecord[] = []
  const holds: IconRecord[] = []
  // Some icons stand in two tabs.
  const all = new Map(tabs.flatMap(({ icons }) => icons.map((icon) => [icon.id, icon])))
  for (const icon of all.values()) {
    const name = ` ${t(icon.name).toLocaleLowerCase()}`
    if (words.every((word) => name.includes(` ${word}`))) begins.push(icon)
    else if (words.every((word) => name.includes(word))) holds.push(icon)
  }
  return [...begins, ...holds]
}
