import { platform } from '@/api/platformAPI'
import { addIcon } from '@/stores/view/icons/addIcons'

/** Makes the picture on the clipboard an icon of a folder. False where there is none, or it is of no use. */
export async function pasteIcon(folder: string): Promise<boolean> {
  const src = await platform.clipboard.readImage()
  return src !== '' && (await addIcon({ src }, folder)) !== undefined
}
