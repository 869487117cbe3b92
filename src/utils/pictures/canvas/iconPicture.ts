import { pictureSource } from '@/utils/pictures/gate'
import { cleanDataUrl, needsPlainPng } from '@/utils/pictures/pdfSafeImage'
import { sanitizeSvg } from '@/utils/pictures/sanitizeSvg'
import { draw } from './scaleImage'

/** Every roadbook that uses an icon carries its picture. */
const MAX_CUSTOM_ICON_PX = 256
/** A larger picture would take gigabytes to draw, however small its file. */
const MAX_PIXELS = 100_000_000

/** Reads the picture's size; its pixels are only decoded when they are needed. */
function loadImage(address: string): Promise<HTMLImageElement> {
  return new Promise((resolve, reject) => {
    const image = new Image()
    image.onload = () => resolve(image)
    image.onerror = () => reject(new Error('The picture cannot be read'))
    image.src = address
  })
}

/**
 * A picture as the user's icons keep it: small, and of a kind that prints. Rejects what is no picture
 * or cannot be drawn in reasonable time.
 */
export async function iconPicture(reference: unknown): Promise<string> {
  const address = cleanDataUrl(reference)
  const source = pictureSource(address)
  if (!source) throw new Error('This is no picture that an icon can have')
  if (source.kind === 'icon') return source.path
  if (source.kind === 'svg') {
    sanitizeSvg(source.text)
    return address as string
  }

  const image = await loadImage(source.url)
  const { naturalWidth: width, naturalHeight: height } = image
  if (!width || !height || width * height > MAX_PIXELS)
    throw new Error(`The picture measures ${width} × ${height}`)
  const scale = Math.min(1, MAX_CUSTOM_ICON_PX / Math.max(width, height))
  const [resizeWidth, resizeHeight] = [width, height].map((length) => Math.max(1, Math.round(length * scale)))
  // Rejects a picture that breaks off half-way, which an image element would show as far as it goes.
  const bitmap = await createImageBitmap(image, { resizeWidth, resizeHeight, resizeQuality: 'high' })
  try {
    if (scale === 1 && !needsPlainPng(source.url)) return source.url
    return draw(bitmap, bitmap.width, bitmap.height).toDataURL('image/png')
  } finally {
    bitmap.close()
  }
}
