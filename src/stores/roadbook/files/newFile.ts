import type { Format } from '@/model/types'
import type { ProgramStore } from '@/stores'

/** Puts a new roadbook in place of the open one, without a question. */
export function setStyle(store: ProgramStore, format: Format): void {
  const { view } = store.state
  view.preferredFormat = format
  store.commit('resetRoadbook', view)
  store.commit('setMapLock', false)
}

/** Rejects when the user keeps the open roadbook. */
export async function newFile(
  store: ProgramStore,
  format: Format = store.state.view.preferredFormat,
): Promise<void> {
  await store.dispatch('showSaveMessage')
  setStyle(store, format)
  void store.dispatch('panToRoute')
}
