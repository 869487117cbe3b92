import type { Core } from './core'
import { sendToEveryPage } from './windows/currentWindow'
import { onPageMessage } from './windows/pageMessages'

/** The language chosen in one window holds for all windows and for the core's own texts. */
export function registerLanguage(core: Core): void {
  onPageMessage(core.runtime.ipcMain, 'language-loaded', (_, locale) =>
    core.translator.changeLanguage(locale),
  )
  core.events.on('language-changed', (locale) => sendToEveryPage(core.runtime, 'language-changed', locale))
}
