import { platform, type FileFilter } from '@/api/platformAPI'
import { t } from '@/configs/i18nPage'
import { emitter } from '@/emitter'
import { isNative } from '@/model/fileKinds'
import type { Route } from '@/model/types'
import type { ProgramStore } from '@/stores'
import { underLoader } from '@/stores/underLoader'
import { toast } from '@/toasts'
import { reportExport, visibleWaypointCount, type ExportFormat } from '@/services/usage/analytics'
import { writeFailureText } from '@/utils/files/openFailure'
import { askWhereToWrite, type RememberedFolder } from './dialogs'
import { writeFilePromise } from './writeFilePromise'

export interface Export {
  success: string
  failure: string
  filter: FileFilter
  /** What is counted about the program's use; without it nothing is. */
  format?: ExportFormat
  device?: string
  /** Where it goes; without a path the user is asked. */
  filePath?: string
  /** The name to propose, in place of the roadbook's. */
  fileName?: string
  /** Where the path's folder is kept for the next dialog. */
  remembered?: RememberedFolder
  /** What the loader says. */
  loader?: string
  /** Milliseconds for which the notice of success stays, when it says more than usual. */
  noticeStays?: number
  write(route: Route): string | Uint8Array<ArrayBuffer> | Promise<string | Uint8Array<ArrayBuffer>>
}

/**
 * Writes the open roadbook in another format. It is as saved or unsaved afterwards as it was, and a
 * save or another export that is still writing goes first.
 */
export async function exportFile(store: ProgramStore, wanted: Export): Promise<void> {
  const { roadbook: state, view } = store.state
  const { remembered = 'lastExportDir', loader = t('Exporting...') } = wanted
  if (state.saving) return
  emitter.emit('store-typing')
  store.commit('saveBegan')
  const route = state.roadbook
  try {
    const path = wanted.filePath ?? (await askWhereToWrite(store, wanted.filter, remembered, wanted.fileName))
    if (!path) return
    await underLoader(store, loader, () => write(route, wanted, path))
    view[remembered] = platform.fileSystem.dirname(path)
  } finally {
    if (state.roadbook === route) store.commit('saveEnded')
  }
}

async function write(route: Route, wanted: Export, path: string): Promise<void> {
  const { success, failure, format, device, noticeStays } = wanted
  try {
    if (isNative(path)) throw new Error(t('This name is that of a roadbook. Choose another one.'))
    await writeFilePromise(path, await wanted.write(route))
  } catch (error) {
    console.error(`Error exporting to ${path}:`, error)
    toast.error(`${failure}: ${writeFailureText(error, t)}`)
    throw error
  }
  toast.success(success, { stays: noticeStays })
  if (!format) return
  reportExport({
    format,
    device,
    roadbookFormat: route.current_style,
    waypointCount: visibleWaypointCount(route),
  })
}
