import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { applySettings } from '@/configs/settings'
import type { App } from '@/runtime/runtime'

function readSettingsFile(folder: string): unknown {
  try {
    return JSON.parse(readFileSync(join(folder, 'settings.json'), 'utf8'))
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT') console.warn('[settings] not readable:', error)
    return undefined
  }
}

/** The installation's settings, the environment over its file, and the profile folder of this run. */
export function readInstallation(app: App): void {
  applySettings(readSettingsFile(app.resourcesPath), process.env)
  if (process.env.VL_DIAG_USERDATA) app.setPath('userData', process.env.VL_DIAG_USERDATA)
  // The workbook writer finds its template there.
  process.env.EXTRA_RESOURCES_PATH = app.resourcesPath
}
