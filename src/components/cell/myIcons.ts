import { t } from '@/configs/i18nPage'
import type { IconRecord } from '../../model/icons/iconRecord'
import type { ProgramStore } from '../../stores'
import { iconLibrary } from '../../stores/view/iconLibrary'

const MY_ICONS = '__MY_ICONS'

/** Keeps a picture among the user's icons, where the palette then shows it. */
export async function keepAmongMyIcons(store: ProgramStore, icon: Partial<IconRecord>): Promise<void> {
  try {
    await iconLibrary().addIcon(icon, t, MY_ICONS)
    void store.dispatch('refreshIconLibrary')
  } catch (error) {
    console.error('[cell] picture not kept among the icons', error)
  }
}
