import type { App } from '@/runtime/runtime'

/** A line on standard error, for whoever started the program from a script. */
export const tell = (text: string) => process.stderr.write(`velmora: ${text.replaceAll('\n', ' ')}\n`)

/** Ends a launch that cannot be carried out. */
export function refuseLaunch(app: App, reason: string): void {
  tell(reason)
  app.exit(1)
}
