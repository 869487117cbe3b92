import { appendFileSync, mkdirSync } from 'node:fs'
import { join } from 'node:path'
import type { App } from '@/runtime/runtime'

/** Adds a line to `logs/crashes.log` in the profile folder. */
export function logCrash(app: App, text: string): void {
  const folder = join(app.getPath('userData'), 'logs')
  try {
    mkdirSync(folder, { recursive: true })
    const line = `${new Date().toISOString()} v${app.getVersion()} ${process.platform} ${text}\n`
    appendFileSync(join(folder, 'crashes.log'), line)
  } catch (error) {
    console.error('[crash] could not write crashes.log:', error)
  }
}
