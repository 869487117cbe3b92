import { nextTick } from 'vue'
import { emitter } from '@/emitter'
import type { ProgramStore } from '@/stores'

/** Has the map try whether a post's stored area comes back as it was; the console tells. */
export async function safetyViewFrame(store: ProgramStore, { index }: { index: number }): Promise<void> {
  if (!store.state.view.geoSafetyModeActive) store.commit('setGeoSafetyModeActive', true)
  await nextTick()
  emitter.emit('safety-view-frame', { index: Number(index) })
}
