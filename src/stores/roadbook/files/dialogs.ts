import { platform, type FileFilter } from '@/api/platformAPI'
import { t } from '@/configs/i18nPage'
import { VL_READABLE_TYPES } from '@/model/fileKinds'
import type { ProgramStore } from '@/stores'
import { suggestFileName } from '@/utils/files/fileNames'

/** The folder that a kind of file work remembers. */
export type RememberedFolder = 'lastOpenDir' | 'lastImportDir' | 'lastExportDir'

/** Dialogs start beside the roadbook's own file, or where the last file of their kind lay. */
function startFolder({ state: { roadbook, view } }: ProgramStore, remembered: RememberedFolder): string {
  if (roadbook.filepath) return platform.fileSystem.dirname(roadbook.filepath)
  return view[remembered] || view.lastOpenDir
}

/** What a dialog offers to open: files of these kinds first. */
export const readableFiles = (extensions = VL_READABLE_TYPES, name = 'Velmora'): FileFilter[] => [
  { name: t(name), extensions },
  { name: t('All Files'), extensions: ['*'] },
]

/** Asks for one file; undefined when the user thinks better of it. */
export async function askForFile(
  store: ProgramStore,
  filters: FileFilter[],
  remembered: RememberedFolder = 'lastOpenDir',
): Promise<string | undefined> {
  await platform.window.focus()
  const paths = await platform.dialog.showOpenDialog({
    defaultPath: startFolder(store, remembered),
    properties: ['openFile'],
    filters,
  })
  return paths.length === 1 ? paths[0] : undefined
}

/** Asks for any number of files; none when the user thinks better of it. */
export async function askForFiles(store: ProgramStore, filters: FileFilter[]): Promise<string[]> {
  await platform.window.focus()
  return platform.dialog.showOpenDialog({
    defaultPath: startFolder(store, 'lastOpenDir'),
    properties: ['openFile', 'multiSelections'],
    filters,
  })
}

/** Asks where to write; without a name it proposes that of the roadbook's file, or the roadbook's own. */
export async function askWhereToWrite(
  store: ProgramStore,
  filter: FileFilter,
  remembered: RememberedFolder = 'lastOpenDir',
  fileName?: string,
): Promise<string | undefined> {
  const { filepath, roadbook } = store.state.roadbook
  const name = fileName ?? suggestFileName(filepath, roadbook.name, filter.extensions[0]!)
  await platform.window.focus()
  const path = await platform.dialog.showSaveDialog({
    defaultPath: platform.fileSystem.joinPath(startFolder(store, remembered), name),
    properties: ['showOverwriteConfirmation'],
    filters: [{ ...filter, name: t(filter.name) }],
  })
  return path ?? undefined
}
