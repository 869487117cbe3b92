import { sleep } from '@/utils/data/sleep'
import type { Frame, Packing } from '../wire/packing'

/** The browser's streams are many times faster over pieces than over one long array. */
const PIECE = 1 << 20

/** So long the page may be kept from its user, in milliseconds. */
const TURN_MS = 8

function* piecesOf(frame: Frame): Generator<Frame> {
  for (let start = 0; start < frame.length; start += PIECE) yield frame.subarray(start, start + PIECE)
}

async function pass(
  pieces: Iterable<Frame>,
  { readable, writable }: CompressionStream | DecompressionStream,
) {
  const result = new Response(readable).arrayBuffer()
  const writer = writable.getWriter()
  let began = performance.now()
  for (const piece of pieces) {
    await writer.ready
    void writer.write(piece)
    if (performance.now() - began < TURN_MS) continue
    await sleep()
    began = performance.now()
  }
  void writer.close()
  return new Uint8Array(await result)
}

export const pagePacking: Packing = {
  gzip: (draft) => pass(draft.pieces(), new CompressionStream('gzip')),
  gunzip: (frame) => pass(piecesOf(frame), new DecompressionStream('gzip')),
}
