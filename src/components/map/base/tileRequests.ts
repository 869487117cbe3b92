import { addProtocol } from 'maplibre-gl'
import { platform } from '@/api/platformAPI'

const PATIENCE_MS = 15_000

/** Servers that answer programs but no pages: the core asks them. */
const viaCore = new Set<string>()

export interface TileAnswer {
  status: number
  data: ArrayBuffer
}

async function askFromPage(address: string, signal: AbortSignal): Promise<TileAnswer> {
  const answer = await fetch(address, { signal })
  return { status: answer.status, data: await answer.arrayBuffer() }
}

async function askFromCore(address: string): Promise<TileAnswer> {
  const { status, data } = await platform.ipc.invoke('map:tile', address)
  return { status, data: data.buffer }
}

/** A tile from any server on the web; rejects where there is no answer at all. */
export async function fetchTile(address: string, patience = PATIENCE_MS): Promise<TileAnswer> {
  const { protocol, origin } = new URL(address)
  if (protocol !== 'https:' && protocol !== 'http:') throw new Error('Tiles come by http and https only')
  if (viaCore.has(origin)) return askFromCore(address)
  try {
    return await askFromPage(address, AbortSignal.timeout(patience))
  } catch (error) {
    if (!(error instanceof TypeError)) throw error
    // The browser does not say whether the server is silent or only keeps its answer from pages.
    const answer = await askFromCore(address)
    viaCore.add(origin)
    return answer
  }
}

const SCHEME = 'any-server'

/** The form of a tile address that has the renderer ask in the same way. */
export const anyServer = (template: string): string => `${SCHEME}://${template}`

addProtocol(SCHEME, async ({ url }) => {
  const { status, data } = await fetchTile(url.slice(SCHEME.length + 3))
  if (status !== 200) throw Object.assign(new Error('no tile'), { status })
  return { data }
})

/** The tile that holds a place. */
export function tileAt(
  template: string,
  { lng, lat }: { lng: number; lat: number },
  zoom: number,
  tms = false,
): string {
  const tiles = 2 ** zoom
  const within = (part: number) => Math.min(tiles - 1, Math.max(0, Math.floor(part * tiles)))
  const x = within(lng / 360 + 0.5)
  const y = within(0.5 - Math.asinh(Math.tan((lat * Math.PI) / 180)) / (2 * Math.PI))
  return fillTile(template, zoom, x, tms ? tiles - 1 - y : y)
}

export const fillTile = (template: string, z: number, x: number, y: number): string =>
  template.replace('{z}', String(z)).replace('{x}', String(x)).replace('{y}', String(y))
