/*
 * Runs an export that goes from the core to the page and back: prepare-tsd-sheet starts it,
 * generate-tsd-sheet carries the data out, and tsd-complete ends the wait with the written path.
 * The resolver in finish ties these together and also marks an export as waiting.
 */
import { platform } from '@/api/platformAPI'
import { t } from '@/configs/i18nPage'
import { emitter } from '@/emitter'
import { prepareTsdData } from '@/serializers/excelTSD/prepareTsdData'
import type { ProgramStore } from '@/stores'
import { underLoader } from '@/stores/underLoader'
import { toast } from '@/toasts'
import { suggestFileName } from '@/utils/files/fileNames'
import { reportExport, visibleWaypointCount } from '@/services/usage/analytics'
import { onCoreMessage } from './coreMessages'

/** Hands the roadbook's times and controls to the core, which writes them as a workbook. */
export function followTsdSheet(store: ProgramStore): void {
  const { roadbook: state, view } = store.state
  let finish: ((path: string) => void) | undefined

  async function write(path?: string): Promise<void> {
    // Comes before the roadbook is read, because a focused field holds back its text until it is
    // told to store it.
    emitter.emit('store-typing')
    const { filepath, roadbook } = state
    const { dirname } = platform.fileSystem
    const sheet = {
      ...prepareTsdData(roadbook),
      dir: view.lastOpenDir || (filepath && dirname(filepath)),
      filename: suggestFileName(filepath, roadbook.name, 'xlsx'),
    }
    // Set before the message is sent, so that the answer finds its resolver.
    const finished = new Promise<string>((resolve) => (finish = resolve))
    platform.ipc.send('generate-tsd-sheet', sheet, path)
    const written = await finished
    if (written) view.lastOpenDir = dirname(written)
  }

  onCoreMessage('prepare-tsd-sheet', async (path) => {
    if (finish) return
    try {
      await underLoader(store, t('Preparing TSD'), () => write(path))
    } catch (error) {
      console.error('[tsd] the sheet could not be prepared:', error)
      toast.error(t('Export Failed.'))
      throw error
    } finally {
      // Cleared after a failure too, or the check above would turn away every later export.
      finish = undefined
    }
  })
  onCoreMessage('tsd-complete', (path) => finish?.(path))
  onCoreMessage('tsd-exported', () =>
    reportExport({
      format: 'tsd_xlsx',
      roadbookFormat: state.roadbook.current_style,
      waypointCount: visibleWaypointCount(state.roadbook),
    }),
  )
}
