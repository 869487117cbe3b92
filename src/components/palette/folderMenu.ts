import { menuOf } from '@/components/shell/HTMLMenu'
import { t } from '@/configs/i18nPage'
import type { IconTab } from '@/model/icons/iconRecord'
import { isFolder } from '@/model/icons/myIcons'
import { useStore } from '@/stores/useStore'

/** Adds what can be done with a folder to the menu of a right-click on it. */
export function useFolderMenu() {
  const store = useStore()
  return (event: MouseEvent, { id }: IconTab): void => {
    if (!isFolder(id)) return
    menuOf(event).append({
      label: t('Rename Icon Folder'),
      click: () => store.commit('showRenameFolderPane', id),
    })
  }
}
