import type { IconRecord } from '../../model/icons/iconRecord'
import { addIcon } from '../../stores/view/iconLibrary'

/** Keeps a picture among the user's icons, where the palette then shows it. */
export async function keepAmongMyIcons(icon: Partial<IconRecord>): Promise<void> {
  try {
    await addIcon(icon)
  } catch (error) {
    console.error('[cell] picture not kept among the icons', error)
  }
}
