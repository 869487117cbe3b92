/*
 * Hands each family of handlers the parts of the core it works with. The app family gets the whole
 * core, since it also reads preferences, translator and the state of an update. Files, PDF and ZIP
 * get the path confinement besides the runtime, because they take paths from pages; the others
 * need the runtime alone.
 */
import type { Core } from '../core'
import { registerAppHandlers } from './appHandlers'
import { registerClipboardHandlers } from './clipboardHandlers'
import { registerCredentialHandlers } from './credentialHandlers'
import { registerDialogHandlers } from './dialogHandlers'
import { registerFileSystemHandlers } from './fileSystemHandlers'
import { registerPDFHandlers } from './pdfHandlers'
import { registerThemeHandlers } from './themeHandlers'
import { registerWindowHandlers } from './windowHandlers'
import { registerZipHandlers } from './zipHandlers'

/** Answers what pages ask of the system through `platformAPI`, family by family. */
export function registerBridge(core: Core): void {
  const { runtime, confinement } = core
  registerThemeHandlers(runtime)
  registerAppHandlers(core)
  registerDialogHandlers(runtime)
  registerWindowHandlers(runtime)
  registerFileSystemHandlers(runtime, confinement)
  registerClipboardHandlers(runtime)
  registerPDFHandlers(runtime, confinement)
  registerZipHandlers(runtime, confinement)
  registerCredentialHandlers(runtime)
}
