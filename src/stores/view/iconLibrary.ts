import { markRaw } from 'vue'
import { platform } from '@/api/platformAPI'
import { toast } from '@/components/shell/toasts'
import { t } from '@/configs/i18nPage'
import { catalogue, tabGroups } from '@/model/icons/catalogue'
import type { IconRecord, IconTab } from '@/model/icons/iconRecord'
import { folderOf, MY_FOLDERS, MY_ICONS } from '@/model/icons/myIcons'
import { readIconSet } from '@/serializers/iconSet'
import { decodeText } from '@/utils/files/decodeText'
import { iconPicture } from '@/utils/pictures/canvas/iconPicture'
import { readPictureFile } from '@/utils/pictures/canvas/pictureFile'
import type { ViewState } from './types'

const catalogueTabs: readonly IconTab[] = tabGroups.map(({ id, name, class: discipline, icons }) => ({
  id,
  name,
  class: discipline,
  icons: icons
    .toSorted((a, b) => a.order - b.order)
    .flatMap((place) => catalogue.findById(place.id) ?? [])
    .map((icon) => ({ ...icon, system: true })),
}))

function folderName(id: string, names: Record<string, string>): string {
  return names[id] || [t('My Icons'), ...id.split('_').slice(4)].join(' ')
}

let isDamageTold = false

/** Shows the user's icons as they are now, and the tabs in the interface's language. */
export async function reloadIconTabs(state: ViewState): Promise<void> {
  let mine: IconRecord[] = []
  try {
    const { icons, isDamaged } = await platform.icons.list()
    mine = icons
    if (isDamaged && !isDamageTold)
      toast.warning(t('Some of your own icons cannot be read. Their file is kept.'))
    isDamageTold = isDamaged
  } catch (error) {
    console.error("The user's icons cannot be shown", error)
  }
  const folders = MY_FOLDERS.map((id) => ({
    id,
    name: folderName(id, state.folderNames),
    icons: mine.filter((icon) => folderOf(icon) === id),
  }))
  const tabs = catalogueTabs.map((tab) => ({ ...tab, name: t(tab.name) }))
  // Hundreds of records that never change need no watching.
  state.iconTabs = markRaw([...folders, ...tabs])
}

const newIcon = (icon: Partial<IconRecord>, src: string, folder: string): IconRecord => ({
  ...icon,
  name: '',
  id: crypto.randomUUID(),
  src,
  w: icon.w ?? 50,
  h: icon.h ?? 50,
  folder,
})

/** Keeps a picture among the user's icons, once however often it comes. */
export async function addIcon(icon: Partial<IconRecord>, folder = MY_ICONS): Promise<IconRecord> {
  const [kept] = await platform.icons.add([newIcon(icon, await iconPicture(icon.src), folder)])
  return kept!
}

interface PictureFile {
  name: string
  read(): Promise<Blob>
}

/** Keeps picture files among the user's icons, and says which of them cannot be used. */
async function addPictures(files: readonly PictureFile[], folder: string): Promise<IconRecord[]> {
  const fresh: IconRecord[] = []
  // One after the other: photographs fill the memory.
  for (const { name, read } of files) {
    try {
      fresh.push(newIcon({}, await iconPicture(await readPictureFile(await read())), folder))
    } catch (error) {
      console.error(`${name} did not become an icon`, error)
      toast.error(t('Not a picture that can be used: {name}', { name }))
    }
  }
  return fresh.length ? platform.icons.add(fresh) : []
}

/** Takes files that were dropped on the page. */
export const addDroppedFiles = (files: readonly File[], folder: string): Promise<IconRecord[]> =>
  addPictures(
    files.map((file) => ({ name: file.name, read: async () => file })),
    folder,
  )

export function addIconFile(paths: readonly string[], folder: string): Promise<IconRecord[]> {
  const { basename, readFileBuffer } = platform.fileSystem
  const files = paths.map((path) => ({
    name: basename(path),
    // An SVG can begin in many ways, all others are known by their first bytes.
    read: async () =>
      new Blob([await readFileBuffer(path)], { type: /\.svg$/i.test(path) ? 'image/svg+xml' : '' }),
  }))
  return addPictures(files, folder)
}

/** Adds the icons of a set. Gives the number of those left out, whose pictures cannot be used. */
export async function importIconLibrary(path: string): Promise<number> {
  const { icons, skipped } = readIconSet(decodeText(await platform.fileSystem.readFileBuffer(path)))
  const usable: IconRecord[] = []
  for (const icon of icons) {
    const src = await iconPicture(icon.src).catch(() => undefined)
    if (src) usable.push({ ...icon, src })
  }
  if (usable.length) await platform.icons.append(usable)
  return skipped + icons.length - usable.length
}

/** Writes the user's icons as a set that `importIconLibrary` reads. */
export async function exportMyIconTab(path: string): Promise<void> {
  const { exists, joinPath, readFile, writeFile } = platform.fileSystem
  const library = joinPath(platform.app.getPathSync('userData'), 'icons.json')
  const text = (await exists(library)) ? await readFile(library) : ''
  await writeFile(path, text || JSON.stringify({ icons: [] }))
}
