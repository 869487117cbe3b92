import { markRaw } from 'vue'
import { platform } from '@/api/platformAPI'
import { t } from '@/configs/i18nPage'
import { catalogue, tabGroups } from '@/model/icons/catalogue'
import type { IconRecord, IconTab } from '@/model/icons/iconRecord'
import { folderOf, MY_FOLDERS } from '@/model/icons/myIcons'
import { toast } from '@/toasts'
import type { ViewState } from '../types'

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

async function listMyIcons() {
  try {
    return await platform.icons.list()
  } catch (error) {
    console.error("The user's icons cannot be shown", error)
    return { icons: [], isDamaged: true }
  }
}

let isDamageTold = false

const foldersOf = (icons: readonly IconRecord[], names: Record<string, string>): IconTab[] =>
  MY_FOLDERS.map((id) => ({
    id,
    name: folderName(id, names),
    icons: icons.filter((icon) => folderOf(icon) === id),
  }))

/** The folders of the user's icons. The user is told once when some icons cannot be read. */
async function loadMyIconTab(state: ViewState): Promise<IconTab[]> {
  const { icons, isDamaged } = await listMyIcons()
  if (isDamaged && !isDamageTold)
    toast.warning(t('Some of your own icons cannot be read. Their file is kept.'))
  isDamageTold = isDamaged
  return foldersOf(icons, state.folderNames)
}

const loadSystemIconsTabs = (): IconTab[] => catalogueTabs.map((tab) => ({ ...tab, name: t(tab.name) }))

/** Shows the user's icons as they are now, and the tabs in the interface's language. */
export async function loadIconTabs(state: ViewState): Promise<void> {
  // Hundreds of records that never change need no watching.
  const show = (folders: IconTab[]) => (state.iconTabs = markRaw([...folders, ...loadSystemIconsTabs()]))
  // At the start the program's own icons need not wait for the core.
  if (!state.iconTabs.length) show(foldersOf([], state.folderNames))
  show(await loadMyIconTab(state))
}
