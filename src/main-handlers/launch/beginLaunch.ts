import type { Runtime } from '@/runtime/runtime'
import { registerPreferences } from '../preferences/preferences'
import type { PreferencesFile } from '../preferences/preferencesFile'
import { isUnattended, launchProblem, needsNoEditor, readLaunch, type Launch } from './commandLine'
import { answerTo } from './help'
import { readInstallation } from './installation'
import { configurePageEngine } from './pageEngine'
import { refuseLaunch } from './tell'

/** A launch that has the profile to itself. */
export interface Beginning {
  desktop: Runtime
  launch: Launch
  preferences: Promise<PreferencesFile>
}

/**
 * The program's first steps. They need little of the core, so that the first window opens while the rest
 * is loading. A launch that is over by then gives nothing.
 */
export function beginLaunch(desktop: Runtime): Beginning | void {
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
  const preferences = registerPreferences(desktop)
  if (!needsNoEditor(launch)) void preferences.then((file) => desktop.openAhead?.(file.windowBounds))
  return { desktop, launch, preferences }
}
