import { exactBytes } from '@/api/plainValue'
import type { Bytes } from '@/api/platformAPI'
import type { Runtime } from '@/runtime/runtime'
import { answerRequest } from '../bridge/requests'

const PATIENCE_MS = 15_000
const LARGEST_TILE = 8_000_000

/** Asks a tile server in the place of a page, whom some servers do not answer. */
export async function fetchTile(address: unknown): Promise<{ status: number; data: Bytes }> {
  const url = new URL(String(address))
  if (!['https:', 'http:'].includes(url.protocol)) throw new Error('Tiles come by http and https only')
  const answer = await fetch(url, { signal: AbortSignal.timeout(PATIENCE_MS) }).catch(() => {
    // The reason would name the address, and with it the user's key.
    throw new Error(`No answer from ${url.host}`)
  })
  const parts: Uint8Array[] = []
  let size = 0
  // A few compressed bytes can hold gigabytes.
  for await (const part of answer.body ?? []) {
    parts.push(part as Uint8Array)
    size += (part as Uint8Array).length
    if (size > LARGEST_TILE) throw new Error(`${url.host} sends more than a tile`)
  }
  return { status: answer.status, data: exactBytes(Buffer.concat(parts)) }
}

export const registerTiles = ({ ipcMain }: Runtime): void => answerRequest(ipcMain, 'map:tile', fetchTile)
