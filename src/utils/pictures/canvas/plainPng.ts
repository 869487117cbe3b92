import { draw } from './scaleImage'

/** Reads the picture's size; its pixels are only decoded when they are needed. */
export function loadImage(address: string): Promise<HTMLImageElement> {
  return new Promise((resolve, reject) => {
    const image = new Image()
    image.onload = () => resolve(image)
    image.onerror = () => reject(new Error('The picture cannot be read'))
    image.src = address
  })
}

/** The picture as a PNG that the PDF writer can read, or null where it cannot be drawn. */
export async function toPlainPngDataUrl(reference: string): Promise<string | null> {
  if (typeof Image === 'undefined') return null
  try {
    const image = await loadImage(reference)
    const url = draw(
      image,
      image.naturalWidth || image.width,
      image.naturalHeight || image.height,
    )?.toDataURL()
    // An empty canvas gives "data:,".
    return url?.startsWith('data:image/png') ? url : null
  } catch {
    return null
  }
}
