import { decode } from 'jpeg-js'
import { PNG } from 'pngjs'
import type { DecodedImage } from '@/utils/autoTulip/tracing/roadPixels'

const MAX_MEGAPIXELS = 16
const PNG_SIGNATURE = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a])

function readPng(file: Buffer): DecodedImage {
  // The size stands in the first chunk. Memory for it is taken before any pixel is read.
  if (file.length < 24 || file.readUInt32BE(16) * file.readUInt32BE(20) > MAX_MEGAPIXELS * 1e6)
    throw new Error('This picture is too large')
  return PNG.sync.read(file)
}

/** The pixels of a picture, told by its content: map services send JPEG under a PNG's name. Throws for anything else. */
export function readPicture(bytes: Uint8Array): DecodedImage {
  const file = Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  if (file.subarray(0, 8).equals(PNG_SIGNATURE)) return readPng(file)
  if (file[0] !== 0xff || file[1] !== 0xd8) throw new Error('This is no picture')
  // The end marker; without it the lower part would be grey.
  if (file.lastIndexOf(Buffer.from([0xff, 0xd9])) < 0) throw new Error('This picture is cut off')
  return decode(file, { useTArray: true, tolerantDecoding: false, maxResolutionInMP: MAX_MEGAPIXELS })
}
