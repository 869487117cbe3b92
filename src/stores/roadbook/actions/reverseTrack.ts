import { t } from '@/configs/i18nPage'
import type { ProgramStore } from '@/stores'
import { underLoader } from '@/stores/underLoader'
import { toast } from '@/toasts'
import { requestReverseTrackConfirm, waitForMapIdle } from './questions'

/** Asks, then turns the route round. A reversal that fails leaves the route as it was. */
export async function reverseTrack(store: ProgramStore): Promise<void> {
  if (!(await requestReverseTrackConfirm())) return
  const { commandHistory } = store.state.roadbook
  await underLoader(store, t('Reversing track...'), async () => {
    const { lastStep } = commandHistory
    try {
      store.commit('reverseTrack')
      // Its rows stand elsewhere now: the reader goes on at the new start.
      store.commit('scrollRoadbookTo', store.state.roadbook.selectedWptId)
      await waitForMapIdle()
      toast.success(t('Track Reversed Successfully'))
    } catch (error) {
      console.error('[reverseTrack] failed:', error)
      toast.error(t('Could Not Reverse the Track.'))
      if (commandHistory.lastStep !== lastStep) store.commit('takeBackEdit', commandHistory.lastStep)
    }
  })
}
