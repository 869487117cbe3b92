import { beginLaunch } from '@/main-handlers/launch/beginLaunch'
import { createHost } from './host'

let hasStarted = false

process.on('uncaughtException', (error) => {
  // A fault in one feature must not take every editor with its unsaved changes away.
  if (hasStarted) return console.error('[core] unexpected error:', error)
  console.error(`Velmora cannot start: ${error.message}`)
  process.exit(1)
})

// Words for a terminal that has closed fail, and telling of that would fail again without end.
for (const terminal of [process.stdout, process.stderr]) terminal.on('error', () => {})

const host = await createHost()
const beginning = beginLaunch(host.runtime)
if (beginning) {
  const { startCore } = await import('@/background')
  startCore(beginning)
  host.becomeReady()
}
hasStarted = true
