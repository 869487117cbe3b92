import { t } from '@/configs/i18nPage'
import type { IconRecord, IconTab } from '@/model/icons/iconRecord'

/**
 * Icons whose names hold every word of a text. Those that begin with it come first, then those in which
 * other words begin so.
 */
export function findIcons(tabs: readonly IconTab[], text: string): IconRecord[] {
  const start = text.trimStart().toLocaleLowerCase()
  const words = start.split(/\s+/)
  const ranks: [IconRecord[], IconRecord[], IconRecord[]] = [[], [], []]
  // Some icons stand in two tabs.
  const all = new Map(tabs.flatMap(({ icons }) => icons.map((icon) => [icon.id, icon])))
  for (const icon of all.values()) {
    const name = ` ${t(icon.name).toLocaleLowerCase()}`
    if (name.startsWith(start, 1)) ranks[0].push(icon)
    else if (words.every((word) => name.includes(` ${word}`))) ranks[1].push(icon)
    else if (words.every((word) => name.includes(word))) ranks[2].push(icon)
  }
  return ranks.flat()
}
