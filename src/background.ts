import { join } from 'node:path'
import { builtPart } from './configs/organizerSuite'
import { registerAccount } from './main-handlers/account/account'
import { registerSafetyPlanPublication } from './main-handlers/safetyPlan/publication'
import { registerAutoTulip } from './main-handlers/autoTulip/autoTulip'
import { registerReviewWindow } from './main-handlers/autoTulip/reviewWindow'
import { registerBridge } from './main-handlers/bridge'
import { createCore, type Core } from './main-handlers/core'
import { registerGps } from './main-handlers/gps/gps'
import { registerIconLibrary } from './main-handlers/icons/iconLibrary'
import { registerItineraryDocuments } from './main-handlers/itinerary/saveItinerary'
import { registerLanguage } from './main-handlers/language'
import { isUnattended, launchProblem, readLaunch } from './main-handlers/launch/commandLine'
import { answerTo } from './main-handlers/launch/help'
import { readInstallation } from './main-handlers/launch/installation'
import { registerOpenedFiles } from './main-handlers/launch/openedFiles'
import { configurePageEngine } from './main-handlers/launch/pageEngine'
import { handleCommandLineArgs, refuseLaunch, withoutQuestions } from './main-handlers/launch/unattendedRun'
import { panoramaServer } from './main-handlers/map/panorama'
import { registerTiles } from './main-handlers/map/tiles'
import { registerMenu } from './main-handlers/menu/menu'
import { registerAppProtocol } from './main-handlers/pageScheme'
import { registerPreferences } from './main-handlers/preferences/preferences'
import { registerPdfSave } from './main-handlers/savePdf'
import { registerTsdSheet } from './main-handlers/tsdSheet'
import { registerUpdates } from './main-handlers/updates/updates'
import { registerUsageEvents } from './main-handlers/usageEvents'
import { stageAutosavesForRecovery } from './main-handlers/windows/autosaves'
import { buildDockMenu, registerActivation } from './main-handlers/windows/macDock'
import { registerNotices } from './main-handlers/windows/notices'
import { registerQuitting } from './main-handlers/windows/quitting'
import { registerShutdown } from './main-handlers/windows/shutdown'
import type { Runtime } from './runtime/runtime'

/** Starts the application core. Everything a page may ask for is in place before its window opens. */
export function startCore(desktop: Runtime): void {
  const { app } = desktop
  const answer = answerTo(process.argv, app.getVersion())
  if (answer) {
    console.log(answer)
    return app.exit()
  }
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

  registerBridge(core)
  const servePicture = registerIconLibrary(runtime)
  registerAutoTulip(runtime)
  registerReviewWindow(core)
  registerLanguage(core)
  registerNotices(core)
  registerPdfSave(core)
  registerTsdSheet(core)
  registerItineraryDocuments(core)
  registerMenu(core)
  registerTiles(runtime)
  registerGps(runtime)
  registerQuitting(core)
  registerShutdown(core)
  registerActivation(core)
  registerUpdates(core)
  registerUsageEvents(core)
  registerAccount(core)
  registerSafetyPlanPublication(core)
  const takeFileToOpen = registerOpenedFiles(core)

  void app.whenReady().then(() => {
    const part = (name: Parameters<typeof builtPart>[0]) => join(app.getAppPath(), builtPart(name))
    const servePanorama = panoramaServer(join(part('panorama'), 'panorama.js'))
    registerAppProtocol(runtime, part('page'), [servePicture, servePanorama])
    app.setAppUserModelId(app.getName())
    buildDockMenu(core)
    stageAutosavesForRecovery(app.getPath('userData'))
    core.events.once('window-loaded', () => core.events.emit('usage', 'app_launch'))
    return handleCommandLineArgs(core, launch, takeFileToOpen)
  })
}
