import { platform } from '@/api/platformAPI'
import { emitter } from '@/emitter'
import type { ProgramStore } from '@/stores'
import type { AutoSave } from './recovery/autoSave'
import { askAboutChanges } from './unsavedChanges'

async function answerForChanges(store: ProgramStore, autoSave: AutoSave): Promise<void> {
  const answer = await askAboutChanges(store)
  platform.ipc.send('unload-answered', answer !== 'kept')
  if (answer === 'saved') return platform.window.close()
  if (answer === 'kept') return
  // A copy written from now on would come back as a recovered roadbook.
  await autoSave.stop()
  await platform.window.destroy()
}

/** Keeps the preferences and asks about unsaved changes before the page goes. */
export function guardUnload(store: ProgramStore, autoSave: AutoSave): void {
  let asking = false
  window.addEventListener('beforeunload', (event) => {
    store.commit('saveState')
    emitter.emit('store-typing')
    if (!store.state.roadbook.needsSave) return
    event.preventDefault()
    platform.ipc.send('unload-held')
    if (asking) return
    asking = true
    answerForChanges(store, autoSave)
      .catch((error: unknown) => {
        console.warn('The window stays open:', error)
        platform.ipc.send('unload-answered', false)
      })
      .finally(() => (asking = false))
  })
}
