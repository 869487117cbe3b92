import type { IconRecord } from './iconRecord'

/** The folder of every icon that names no other. */
export const MY_ICONS = '__MY_ICONS'

/** The folders of the user's icons, in the palette's order. */
export const MY_FOLDERS = [MY_ICONS, ...[1, 2, 3, 4, 5, 6].map((number) => `${MY_ICONS}_${number}`)]

export const isFolder = (id: string | undefined): id is string => id !== undefined && MY_FOLDERS.includes(id)

export const folderOf = ({ folder }: Pick<IconRecord, 'folder'>): string =>
  isFolder(folder) ? folder : MY_ICONS

/** The icons as the palette shows them: folder by folder. */
function byFolder(icons: readonly IconRecord[]): IconRecord[] {
  return MY_FOLDERS.flatMap((folder) => icons.filter((icon) => folderOf(icon) === folder))
}

/**
 * Adds icons at the end of their folders. A picture that its folder holds already is not added again:
 * the icon that has it is given in its place.
 */
export function withIcons(
  icons: readonly IconRecord[],
  added: readonly IconRecord[],
): { icons: readonly IconRecord[]; given: IconRecord[] } {
  const fresh: IconRecord[] = []
  const given = added.map((icon) => {
    const isSame = (other: IconRecord) => other.src === icon.src && folderOf(other) === folderOf(icon)
    const known = icons.find(isSame) ?? fresh.find(isSame)
    if (!known) fresh.push(icon)
    return known ?? icon
  })
  return { icons: fresh.length ? byFolder([...icons, ...fresh]) : icons, given }
}

export function removeIcon(icons: readonly IconRecord[], id: string, folder: string): readonly IconRecord[] {
  const kept = icons.filter((icon) => icon.id !== id || folderOf(icon) !== folder)
  return kept.length < icons.length ? kept : icons
}

/**
 * Moves an icon next to another one: behind it when it came from before it, else in front of it. Without
 * another one it goes to the end of the folder.
 */
export function rearrangeIcon(
  icons: readonly IconRecord[],
  id: string,
  droppedOnId: string | null,
  folder: string,
): readonly IconRecord[] {
  const all = byFolder(icons)
  const from = all.findIndex((icon) => icon.id === id)
  const onto = all.findIndex((icon) => icon.id === droppedOnId)
  if (from < 0 || from === onto) return icons
  const target = onto < 0 ? folder : folderOf(all[onto]!)
  const [moved] = all.splice(from, 1)
  // With the moved icon gone, the other one's old place lies behind it if the moved one came from before.
  all.splice(onto < 0 ? all.length : onto, 0, { ...moved!, folder: target })
  return all
}
