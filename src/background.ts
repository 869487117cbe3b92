import { join } from 'node:path'
import { registerAppHandlers } from './main-handlers/appHandlers'
import { stageAutosavesForRecovery } from './main-handlers/autosaves'
import { registerClipboardHandlers } from './main-handlers/clipboardHandlers'
import { createCore } from './main-handlers/core'
import { registerCredentialHandlers } from './main-handlers/credentialHandlers'
import { registerDialogHandlers } from './main-handlers/dialogHandlers'
import { createWindow } from './main-handlers/editorWindow'
import { registerFileSystemHandlers } from './main-handlers/fileSystemHandlers'
import { readInstallation } from './main-handlers/installation'
import { registerLanguage } from './main-handlers/language'
import { buildDockMenu, registerActivation } from './main-handlers/macDock'
import { registerMenu } from './main-handlers/menu'
import { registerNotices } from './main-handlers/notices'
import { registerOpenedFiles } from './main-handlers/openedFiles'
import { configurePageEngine } from './main-handlers/pageEngine'
import { registerAppProtocol } from './main-handlers/pageScheme'
import { createPathConfinement } from './main-handlers/pathConfinement'
import { registerPDFHandlers } from './main-handlers/pdfHandlers'
import { registerPreferences } from './main-handlers/preferences'
import { registerQuitting } from './main-handlers/quitting'
import { registerThemeHandlers } from './main-handlers/themeHandlers'
import { registerWindowHandlers } from './main-handlers/windowHandlers'
import { registerZipHandlers } from './main-handlers/zipHandlers'
import type { Runtime } from './runtime/runtime'

/** Starts the application core. Everything a page may ask for is in place before its window opens. */
export function startCore(runtime: Runtime): void {
  const { app } = runtime
  readInstallation(app)
  // The running instance has this launch's arguments; its files are not ours to touch.
  if (!app.requestSingleInstanceLock()) return app.exit()

  configurePageEngine(app)
  runtime.crashReporter.start({ uploadToServer: false, compress: true })

  const core = createCore(runtime, registerPreferences(runtime))
  const confinement = createPathConfinement((name) => app.getPath(name))
  registerThemeHandlers(runtime)
  registerAppHandlers(core)
  registerDialogHandlers(runtime)
  registerWindowHandlers(runtime)
  registerFileSystemHandlers(runtime, confinement)
  registerClipboardHandlers(runtime)
  registerPDFHandlers(runtime, confinement)
  registerZipHandlers(runtime, confinement)
  registerCredentialHandlers(runtime)

  registerLanguage(core)
  registerNotices(runtime)
  registerMenu(core)
  registerQuitting(core)
  registerActivation(core)
  const takeLaunchFile = registerOpenedFiles(core, process.argv)

  void app.whenReady().then(() => {
    registerAppProtocol(runtime, join(app.getAppPath(), 'dist', 'page'))
    app.setAppUserModelId(app.getName())
    buildDockMenu(core)
    stageAutosavesForRecovery(app.getPath('userData'))
    const file = takeLaunchFile()
    void createWindow(core, file ? ['openFile', { file }] : undefined).then(() =>
      core.events.emit('usage', 'app_launch'),
    )
  })
}
