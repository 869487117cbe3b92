import type { DemTileImage } from '@/utils/elevation/terrainTile'

/** The pixels as they are stored: heights are colours, and a colour profile would move mountains. */
export async function decodePng(bytes: Uint8Array): Promise<DemTileImage> {
  const picture = await createImageBitmap(new Blob([new Uint8Array(bytes)]), {
    premultiplyAlpha: 'none',
    colorSpaceConversion: 'none',
  })
  try {
    const { width, height } = picture
    const surface = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true })
    surface!.drawImage(picture, 0, 0)
    return { width, height, data: surface!.getImageData(0, 0, width, height).data }
  } finally {
    picture.close()
  }
}
