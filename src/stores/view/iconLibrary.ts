import type { Translate } from '@/configs/i18n'
import { t } from '@/configs/i18nPage'
import type { IconRecord, IconTab } from '@/model/icons/iconRecord'
import type { ViewState } from './types'

/** What the view asks of the icon library. */
export interface IconFiles {
  loadIconTabs(t: Translate, folderNames: Record<string, string>): IconTab[]
  /** Keeps a picture among the user's icons, once however often it comes. */
  addIcon(icon: Partial<IconRecord>, t: Translate, folderId: string): Promise<IconRecord>
  addIconFile(paths: string[], t: Translate, folderId: string): Promise<IconRecord[]>
  importIconLibrary(path: string, t: Translate, folderNames: Record<string, string>): Promise<unknown>
  exportMyIconTab(path: string): Promise<unknown>
}

let library: IconFiles | undefined

/** Names the library of this page. */
export function useIconLibrary(files: IconFiles): void {
  library = files
}

export function iconLibrary(): IconFiles {
  if (!library) throw new Error('The page has no icon library')
  return library
}

/** Names tabs and icons in the interface's language. */
export function reloadIconTabs(state: ViewState): void {
  if (!library) return
  try {
    state.iconTabs = library.loadIconTabs(t, state.folderNames)
  } catch (error) {
    console.error('Error loading icons', error)
  }
}
