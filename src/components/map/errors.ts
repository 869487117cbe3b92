import type { MapContext } from './context'

export interface MapFault {
  error?: { message?: string; status?: number }
  sourceId?: string
}

/** What the log may hold of an error: its address without the query, in which there is often a key. */
export function faultText({ error, sourceId }: MapFault): string {
  const message = (error?.message || 'unknown map error').replace(/\?[^\s)]*/g, '')
  const source = sourceId ? ` source=${sourceId}` : ''
  return `[map] ${message}${source}${error?.status ? ` status=${error.status}` : ''}`
}

/** Logs what goes wrong; the map goes on. A server that is away fails hundreds of tiles in the same way. */
export function errors({ map }: MapContext): void {
  const told = new Set<string>()
  map.on('error', (event) => {
    const fault = event as MapFault
    const kind = `${fault.sourceId} ${fault.error?.message?.replace(/https?:\S+/g, '')}`
    if (told.has(kind)) return
    told.add(kind)
    console.warn(faultText(fault))
  })
}
