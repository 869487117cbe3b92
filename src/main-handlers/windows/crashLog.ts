import { appendFileSync, mkdirSync } from 'node:fs'
import { join } from 'node:path'
import type { App } from '@/runtime/runtime'

/** The folder of the program's logs, made where it is missing. */
export function logsDir(app: App): string {
  const folder = join(app.getPath('userData'), 'logs')
  mkdirSync(folder, { recursive: true })
  return folder
}

/** Adds a line to `crashes.log`. */
export function logCrash(app: App, text: string): void {
  try {
    const line = `${new Date().toISOString()} v${app.getVersion()} ${process.platform} ${text}\n`
    appendFileSync(join(logsDir(app), 'crashes.log'), line)
  } catch (error) {
    console.error('[crash] could not write crashes.log:', error)
  }
}
