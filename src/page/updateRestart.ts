import { platform } from '@/api/platformAPI'
import { emitter } from '@/emitter'
import type { ProgramStore } from '@/stores'
import { gpsRecordingStatus } from '@/stores/gps/types'
import type { RecordingStats } from '@/utils/gps/recordingEngine'
import { onCoreMessage } from './coreMessages'
import { askAboutChanges } from './unsavedChanges'

/** Answers whether the program may quit, or restart to install an update. All windows must agree. */
export function followUpdateRestart(store: ProgramStore): void {
  const { roadbook, gps } = store.state
  let pendingRestartRequest: string | undefined
  let discardedForRestart = false
  /** The recording that has ended for a restart, to go on when another window refuses. */
  let ended: { recording: RecordingStats; savedAt: number } | undefined

  async function agrees(): Promise<boolean> {
    emitter.emit('store-typing')
    if (!roadbook.needsSave) return true
    const wasRecording = gpsRecordingStatus(gps) === 'recording'
    const answer = await askAboutChanges(store)
    // Its next position would be a change that nobody has given up.
    if (wasRecording && answer === 'given up') await store.dispatch('gpsStopRecording')
    if (wasRecording && gpsRecordingStatus(gps) === 'stopped')
      ended = { recording: { ...gps.recording }, savedAt: Date.now() }
    discardedForRestart = answer === 'given up'
    return answer !== 'kept'
  }

  function driveOn(): void {
    if (ended) void store.dispatch('gpsContinueRecording', ended)
    ended = undefined
  }

  onCoreMessage('confirm-restart-for-update', async (id) => {
    pendingRestartRequest = id
    platform.ipc.send('confirm-restart-for-update-ack', id)
    const answer = await agrees().catch((error: unknown) => {
      console.error('[update] the unsaved changes stay:', error)
      return false
    })
    // A later question, or a window that refused, has made this answer void.
    if (pendingRestartRequest !== id) {
      discardedForRestart = false
      return driveOn()
    }
    pendingRestartRequest = undefined
    // The closing window must not ask once more.
    if (discardedForRestart) roadbook.needsSave = false
    platform.ipc.send('confirm-restart-for-update-reply', id, answer)
  })
  onCoreMessage('restart-for-update-abandoned', () => {
    pendingRestartRequest = undefined
    if (discardedForRestart) store.commit('setState', { needsSave: true })
    discardedForRestart = false
    driveOn()
  })
}
