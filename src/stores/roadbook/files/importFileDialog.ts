/*
 * Asks for a file and opens it, unless it is a track, which goes to the import options instead.
 * Undefined therefore means either cancelled or handed on, and callers just stop.
 */
import { platform } from '@/api/platformAPI'
import { isTrack } from '@/model/fileKinds'
import type { ProgramStore } from '@/stores'
import type { OpenRequest } from '@/stores/roadbook/types'
import { askForFile, readableFiles } from './dialogs'

/** Asks which file to open. A track is not opened yet: its import options are asked first. */
export async function chooseRoadbook(
  store: ProgramStore,
  { specificType, specificFilterName }: OpenRequest,
  remembered: 'lastOpenDir' | 'lastImportDir',
): Promise<string | undefined> {
  const path = await askForFile(store, readableFiles(specificType, specificFilterName), remembered)
  if (!path) return undefined
  // Set before the check for tracks, so their folder is remembered too.
  store.state.view[remembered] = platform.fileSystem.dirname(path)
  if (!isTrack(path)) return path
  store.commit('showImportFile', path)
  return undefined
}

export async function importFileDialog(store: ProgramStore, request: OpenRequest = {}): Promise<void> {
  const file = await chooseRoadbook(store, request, 'lastImportDir')
  // `file` comes last, so the chosen path wins over one in the request.
  if (file) await store.dispatch('openFile', { ...request, file })
}
