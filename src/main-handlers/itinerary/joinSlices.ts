import { PNG } from 'pngjs'
import type { ItineraryPngPayload } from '@/types/itineraryDocuments'
import { dataUrlBytes } from '../files/dataUrl'

/** Lays the pictures of the pane below each other on one white sheet. */
export function joinSlices({ slices, cssWidth, fullHeight }: ItineraryPngPayload): Uint8Array {
  const pictures = slices.map(({ dataUrl, offset }) => {
    const picture = PNG.sync.read(dataUrlBytes(dataUrl))
    return { picture, offset }
  })
  if (!pictures.length) throw new Error('Nothing was captured.')
  const { width } = pictures[0]!.picture
  const scale = cssWidth > 0 ? width / cssWidth : 1
  const sheet = new PNG({ width, height: Math.round(fullHeight * scale) })
  sheet.data.fill(0xff)
  for (const { picture, offset } of pictures) {
    const top = Math.round(offset * scale)
    const height = Math.min(picture.height, sheet.height - top)
    if (height > 0) PNG.bitblt(picture, sheet, 0, 0, Math.min(width, picture.width), height, 0, top)
  }
  return PNG.sync.write(sheet)
}
