import { sleep } from '@/utils/data/sleep'
import type { Core } from '../core'
import { stageAutosavesForRecovery } from './autosaves'
import { order } from './pageOrders'

/** Time for the copy of a large roadbook. Some systems then end whatever still runs. */
const PATIENCE_MS = 5000

/** At a logout nobody answers questions: the pages keep copies of what is unsaved, for the next start. */
export function registerShutdown(core: Core): void {
  const { app, BrowserWindow, powerMonitor } = core.runtime
  powerMonitor.on('shutdown', async (event) => {
    if (core.unattended) return
    event.preventDefault()
    core.isQuitting = true
    const editors = BrowserWindow.getAllWindows().filter((window) => core.inbox.isReady(window))
    const kept = Promise.allSettled(editors.map((window) => order(core, window, ['keep-copy'])))
    await Promise.race([kept, sleep(PATIENCE_MS)])
    // A window that closes gives up its copy.
    stageAutosavesForRecovery(app.getPath('userData'))
    app.exit(130)
  })
}
