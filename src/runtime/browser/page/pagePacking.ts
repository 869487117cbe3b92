import type { Frame, Packing } from '../wire/packing'

/** The browser's streams are many times faster over pieces than over one long array. */
const PIECE = 1 << 20

async function pass(frame: Frame, { readable, writable }: CompressionStream | DecompressionStream) {
  const result = new Response(readable).arrayBuffer()
  const writer = writable.getWriter()
  for (let start = 0; start < frame.length; start += PIECE) {
    await writer.ready
    void writer.write(frame.subarray(start, start + PIECE))
  }
  void writer.close()
  return new Uint8Array(await result)
}

export const pagePacking: Packing = {
  gzip: (frame) => pass(frame, new CompressionStream('gzip')),
  gunzip: (frame) => pass(frame, new DecompressionStream('gzip')),
}
