import { platform } from '@/api/platformAPI'
import type { IconRecord } from '@/model/icons/iconRecord'
import { readIconSet } from '@/serializers/iconSet'
import { decodeText } from '@/utils/files/decodeText'
import { iconPicture } from '@/utils/pictures/canvas/iconPicture'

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
  const { exists, joinPath, readFileBuffer, writeFile } = platform.fileSystem
  const library = joinPath(platform.app.getPathSync('userData'), 'icons.json')
  const text = (await exists(library)) ? decodeText(await readFileBuffer(library)) : ''
  // A damaged library would be of no use on the machine that it is taken to.
  if (text) readIconSet(text)
  await writeFile(path, text || JSON.stringify({ icons: [] }))
}
