import { emitter } from '@/emitter'

const LONGEST_WAIT_MS = 60_000

/** Has the elevations looked up that the route still lacks, for an export to take them along; false when that failed. */
export function ensureElevationDataReady(): Promise<boolean> {
  if (!emitter.isHeard('elevation:ensure-data')) return Promise.resolve(false)
  return new Promise((resolve) => {
    const timer = setTimeout(() => resolve(false), LONGEST_WAIT_MS)
    emitter.emit('elevation:ensure-data', (ready) => {
      clearTimeout(timer)
      resolve(ready)
    })
  })
}
