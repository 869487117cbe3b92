/*
 * Assembles the application core from what the launch has prepared, in two phases. The first runs
 * synchronously: it builds the shared core and lets each feature attach itself, either to the core
 * or to the bare runtime. The second waits until the app is ready, then sets up the page protocol,
 * stages leftover auto-saves and hands over to the command line. Two results of the first phase
 * are used in the second: the picture server and the function that yields a file to open.
 */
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
import type { Beginning } from './main-handlers/launch/beginLaunch'
import { isUnattended } from './main-handlers/launch/commandLine'
import { registerOpenedFiles } from './main-handlers/launch/openedFiles'
import { handleCommandLineArgs, withoutQuestions } from './main-handlers/launch/unattendedRun'
import { panoramaServer } from './main-handlers/map/panorama'
import { registerTiles } from './main-handlers/map/tiles'
import { registerMenu } from './main-handlers/menu/menu'
import { registerAppProtocol } from './main-handlers/pageScheme'
import { registerPdfSave } from './main-handlers/savePdf'
import { registerTsdSheet } from './main-handlers/tsdSheet'
import { registerUpdates } from './main-handlers/updates/updates'
import { registerUsageEvents } from './main-handlers/usageEvents'
import { stageAutosavesForRecovery } from './main-handlers/windows/autosaves'
import { buildDockMenu, registerActivation } from './main-handlers/windows/macDock'
import { registerNotices } from './main-handlers/windows/notices'
import { registerQuitting } from './main-handlers/windows/quitting'
import { registerShutdown } from './main-handlers/windows/shutdown'

/** Starts the application core. Everything a page may ask for is in place before its window opens. */
export function startCore({ desktop, launch, preferences }: Beginning): void {
  const { app } = desktop
  const unattended = isUnattended(launch)
  // The flag is passed as a function because core is built from this very runtime one line further
  // down. Calling it before that line has finished would throw, as core is not yet initialised.
  const runtime = unattended ? withoutQuestions(desktop, () => core.unattended) : desktop
  const core: Core = createCore(runtime, preferences, unattended)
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
    // Comes before the command line is handled, so that the files found here are those of earlier
    // runs and not of a window opened below.
    stageAutosavesForRecovery(app.getPath('userData'))
    // Subscribed before the call that follows, or the first load could be missed; once() keeps
    // later windows from counting as further launches.
    core.events.once('window-loaded', () => core.events.emit('usage', 'app_launch'))
    return handleCommandLineArgs(core, launch, takeFileToOpen)
  })
}
