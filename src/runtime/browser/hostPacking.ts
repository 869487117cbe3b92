import { promisify } from 'node:util'
import { gunzip, gzip, type InputType, type ZlibOptions } from 'node:zlib'
import { wholeFrame } from './wire/frame'
import type { Packing } from './wire/packing'

/** As one array at once; the default pieces of 16 kB cost more time than the compression. */
const chunkSize = 1 << 20

const zip = promisify<InputType, ZlibOptions, Buffer<ArrayBuffer>>(gzip)
const unzip = promisify<InputType, ZlibOptions, Buffer<ArrayBuffer>>(gunzip)

export const hostPacking: Packing = {
  gzip: (draft) => zip(wholeFrame(draft), { level: 1, chunkSize }),
  gunzip: (frame) => unzip(frame, { chunkSize }),
}
