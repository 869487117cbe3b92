import { platform } from '@/api/platformAPI'
import type { ProgramStore } from '@/stores'

const STORAGE_KEY = 'firstInstall'

/** Shows the shortcut sheet once, at the very first start. */
export function checkFirstInstalled(store: ProgramStore): void {
  // A profile that comes with preferences has been used before.
  if (platform.app.preferences || localStorage.getItem(STORAGE_KEY)) return
  store.commit('showShortcuts')
  localStorage.setItem(STORAGE_KEY, new Date().toString())
}
