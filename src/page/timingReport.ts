/*
 * Answers two messages from the core: one writes the render timings, with the roadbook's size and
 * the icon cache's figures, to a text file that the user picks, and the other resets the timings.
 */
import { platform } from '@/api/platformAPI'
import { iconShapeCacheStats } from '@/components/cell/pictures'
import { t } from '@/configs/i18nPage'
import type { ProgramStore } from '@/stores'
import { toast } from '@/toasts'
import { visibleWaypointCount } from '@/services/usage/analytics'
import { renderTimingReport, resetRenderTiming } from '@/utils/usage/renderTiming'
import { onCoreMessage } from './coreMessages'

async function saveReport({ state: { view, roadbook } }: ProgramStore): Promise<void> {
  const { name, waypoints } = roadbook.roadbook
  // An empty folder name counts as none, so the choice falls from the last export to the last
  // opening and then to the home folder.
  const folder = view.lastExportDir || view.lastOpenDir || platform.app.getPathSync('home')
  const path = await platform.dialog.showSaveDialog({
    defaultPath: platform.fileSystem.joinPath(folder, 'vl-render-timing.txt'),
    filters: [{ name: 'Text', extensions: ['txt'] }],
  })
  if (!path) return
  // Made only after the dialog has closed, so a cancelled one costs no report.
  const report = renderTimingReport({
    roadbook: name,
    waypoints: waypoints.length,
    shown: visibleWaypointCount(roadbook.roadbook),
    version: platform.app.version,
    iconCache: iconShapeCacheStats(),
  })
  await platform.fileSystem.writeFile(path, report)
  toast.success(t('Render Timing Report Saved'))
}

/** The help menu's report of how long the page's drawing takes. */
export function followTimingCommands(store: ProgramStore): void {
  // A failure of the dialog, the report or the writing ends here, told to the user and not passed
  // on.
  onCoreMessage('save-render-timing-report', () =>
    saveReport(store).catch((error: unknown) => {
      console.error('[renderTiming] report failed', error)
      toast.error(t('Could Not Save the Render Timing Report'))
    }),
  )
  onCoreMessage('reset-render-timing', () => {
    resetRenderTiming()
    toast.info(t('Render Timing Reset'))
  })
}
