import { t } from '@/configs/i18nPage'
import type { IconRecord, IconTab } from '@/model/icons/iconRecord'

/** Icons whose name holds a text, first those with a word that begins with it. */
export function findIcons(tabs: readonly IconTab[], text: string): IconRecord[] {
  const sought = text.toLocaleLowerCase()
  const begins: IconRecord[] = []
  const holds: IconRecord[] = []
  for (const icon of new Map(tabs.flatMap(({ icons }) => icons.map((icon) => [icon.id, icon]))).values()) {
    const name = t(icon.name).toLocaleLowerCase()
    if (` ${name}`.includes(` ${sought}`)) begins.push(icon)
    else if (name.includes(sought)) holds.push(icon)
  }
  return [...begins, ...holds]
}
