import { join } from 'node:path'
import { registerAppHandlers } from './main-handlers/appHandlers'
import { stageAutosavesForRecovery } from './main-handlers/autosaves'
import { registerClipboardHandlers } from './main-handlers/clipboardHandlers'
import { isUnattended, launchProblem, readLaunch } from './main-handlers/commandLine'
import { createCore, type Core } from './main-handlers/core'
import { registerCredentialHandlers } from './main-handlers/credentialHandlers'
import { registerDialogHandlers } from './main-handlers/dialogHandlers'
import { registerFileSystemHandlers } from './main-handlers/fileSystemHandlers'
import { readInstallation } from './main-handlers/installation'
import { registerIconLibrary } from './main-handlers/iconLibrary'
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
import { registerPdfSave } from './main-handlers/savePdf'
import { registerThemeHandlers } from './main-handlers/themeHandlers'
import { openLaunchFile, refuseLaunch, runUnattended, withoutQuestions } from './main-handlers/unattendedRun'
import { registerUpdates } from './main-handlers/updates'
import { registerUsageEvents } from './main-handlers/usageEvents'
import { registerWindowHandlers } from './main-handlers/windowHandlers'
import { registerZipHandlers } from './main-handlers/zipHandlers'
import type { Runtime } from './runtime/runtime'

/** Starts the application core. Everything a page may ask for is in place before its window opens. */
export function startCore(desktop: Runtime): void {
  const { app } = desktop
  readInstallation(app)
  const launch = readLaunch(process.argv, process.cwd())
  const unattended = isUnattended(launch)
  const problem = unattended && launchProblem(launch)
  if (problem) return refuseLaunch(app, problem)
  if (!app.requestSingleInstanceLock()) {
    if (unattended) return refuseLaunch(app, 'the program is running; close it first')
    // The running instance has this launch's arguments; its files are not ours to touch.
    return app.exit()
  }

  configurePageEngine(app)
  desktop.crashReporter.start({ uploadToServer: false, compress: true })

  const runtime = unattended ? withoutQuestions(desktop, () => core.unattended) : desktop
  const core: Core = createCore(runtime, registerPreferences(runtime), unattended)
  runtime.setTranslator?.(core.translator.t)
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
  const servePicture = registerIconLibrary(runtime)

  registerLanguage(core)
  registerNotices(runtime)
  registerPdfSave(core)
  registerMenu(core)
  registerQuitting(core)
  registerActivation(core)
  registerUpdates(core)
  registerUsageEvents(core)
  const takeEarlyFile = registerOpenedFiles(core)

  void app.whenReady().then(() => {
    registerAppProtocol(runtime, join(app.getAppPath(), 'dist', 'page'), servePicture)
    app.setAppUserModelId(app.getName())
    buildDockMenu(core)
    stageAutosavesForRecovery(app.getPath('userData'))
    core.events.once('window-loaded', () => core.events.emit('usage', 'app_launch'))
    if (unattended) return runUnattended(core, launch)
    return openLaunchFile(core, { ...launch, file: takeEarlyFile() ?? launch.file })
  })
}
