import { platform } from '@/api/platformAPI'
import { addIcon } from '@/stores/view/iconLibrary'
import { tellFailure } from './tellFailure'

/** Makes the picture on the clipboard an icon of a folder. False where there is none, or it is of no use. */
export async function pasteIcon(folder: string): Promise<boolean> {
  const src = await platform.clipboard.readImage()
  if (!src) return false
  try {
    await addIcon({ src }, folder)
    return true
  } catch (error) {
    tellFailure(error)
    return false
  }
}
