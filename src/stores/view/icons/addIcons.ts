import { platform } from '@/api/platformAPI'
import { t } from '@/configs/i18nPage'
import type { IconRecord } from '@/model/icons/iconRecord'
import { MY_ICONS } from '@/model/icons/myIcons'
import { toast } from '@/toasts'
import { iconPicture } from '@/utils/pictures/canvas/iconPicture'
import { readPictureFile } from '@/utils/pictures/canvas/pictureFile'
import { changeIcons } from './changeIcons'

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
export async function addIcon(icon: Partial<IconRecord>, folder = MY_ICONS): Promise<IconRecord | undefined> {
  const added = await changeIcons(async () =>
    platform.icons.add([newIcon(icon, await iconPicture(icon.src), folder)]),
  )
  return added?.[0]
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
  if (!fresh.length) return []
  return (await changeIcons(() => platform.icons.add(fresh))) ?? []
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
