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
export async function fetchTile(address: string, isWanted?: AbortSignal): Promise<TileAnswer> {
  const signals = [AbortSignal.timeout(PATIENCE_MS), ...(isWanted ? [isWanted] : [])]
  const { protocol, origin } = new URL(address)
  if (protocol !== 'https:' && protocol !== 'http:') throw new Error('Tiles come by http and https only')
  if (viaCore.has(origin)) return askFromCore(address)
  try {
    return await askFromPage(address, AbortSignal.any(signals))
  } catch (error) {
    if (!(error instanceof TypeError)) throw error
    // The browser does not say whether the server is silent or only keeps its answer from pages.
    const answer = await askFromCore(address)
    viaCore.add(origin)
    return answer
  }
}
