/*
 * Brings pictures and icon sets into the user's library and takes the library out as a set. The
 * window is focused before a dialog opens, and the chosen path then goes to the functions that do
 * the work. Import and export run under a loader and turn a failure of that work into a message.
 * These actions do not reload the tabs themselves; refreshIconLibrary does that.
 */
import { platform } from '@/api/platformAPI'
import { t } from '@/configs/i18nPage'
import { MY_ICONS } from '@/model/icons/myIcons'
import type { ProgramStore } from '@/stores'
import type { ActionTree } from '@/stores/store'
import { underLoader } from '@/stores/underLoader'
import { toast } from '@/toasts'
import type { IconActions } from '../types'
import { addIconFile } from './addIcons'
import { exportMyIconTab, importIconLibrary } from './iconSets'
import { loadIconTabs } from './iconTabs'

/**
 * Import and export share this filter, so the import dialog offers the files that an export wrote.
 */
const ICON_SET = { name: 'Velmora JSON', extensions: ['json'] }

async function chooseIconSet(): Promise<string | undefined> {
  await platform.window.focus()
  const paths = await platform.dialog.showOpenDialog({
    defaultPath: platform.app.getPathSync('downloads'),
    properties: ['openFile'],
    filters: [ICON_SET],
  })
  // An empty choice gives undefined, at which importIcons stops without a message.
  return paths[0]
}

export const iconActions: ActionTree<ProgramStore, IconActions> = {
  refreshIconLibrary: ({ state: { view } }) => loadIconTabs(view),
  async addCustomIcon({ state: { roadbook } }, folderId = MY_ICONS) {
    const { filepath } = roadbook
    await platform.window.focus()
    const paths = await platform.dialog.showOpenDialog({
      defaultPath: filepath ? platform.fileSystem.dirname(filepath) : platform.app.getPathSync('home'),
      properties: ['openFile', 'multiSelections'],
      filters: [{ name: t('Supported Icon Formats'), extensions: ['png', 'jpg', 'jpeg', 'gif', 'svg'] }],
    })
    // With no paths, addIconFile gives an empty list and does not touch the library.
    return addIconFile(paths, folderId)
  },
  async importIcons(store, path) {
    // A caller that already knows the file skips the dialog.
    const file = path ?? (await chooseIconSet())
    if (!file) return
    try {
      const refused = await underLoader(store, t('Importing...'), () => importIconLibrary(file))
      toast.success(t('Icon Library Imported Successfully'))
      // Icons left out do not make the import a failure. If 2 of 10 have unusable pictures, 8 are
      // added, and the success message is followed by a warning with the count 2.
      if (refused)
        toast.warning(t('Icons left out because their pictures cannot be used: {count}', { count: refused }))
    } catch (error) {
      console.error('Icons not imported', error)
      toast.error(t('Could Not Import the Icon Library'))
    }
  },
  async exportIcons(store) {
    await platform.window.focus()
    const path = await platform.dialog.showSaveDialog({
      defaultPath: platform.fileSystem.joinPath(platform.app.getPathSync('downloads'), 'myIcons.json'),
      properties: ['showOverwriteConfirmation'],
      filters: [ICON_SET],
    })
    if (!path) return
    try {
      // The library is parsed before it is written, so a damaged one ends in the catch below and
      // the chosen file is not touched.
      await underLoader(store, t('Exporting...'), () => exportMyIconTab(path))
      toast.success(t('Icon Library Exported Successfully'))
    } catch (error) {
      console.error('Icons not exported', error)
      toast.error(t('Could Not Export the Icon Library'))
    }
  },
}
