const DEFAULT_HEIGHT = 400

/** The picture drawn at another size; nothing where the page cannot draw. */
export function draw(image: CanvasImageSource, width: number, height: number): HTMLCanvasElement | undefined {
  const canvas = document.createElement('canvas')
  canvas.width = Math.trunc(width)
  canvas.height = Math.trunc(height)
  const context = canvas.getContext('2d')
  context?.drawImage(image, 0, 0, canvas.width, canvas.height)
  return context ? canvas : undefined
}

/** A picture file as a PNG data URL of the given height. Rejects what is no picture. */
export async function compressBlobImageToBase64(
  blob: Blob,
  { resolution }: { resolution?: number } = {},
): Promise<string> {
  const bitmap = await createImageBitmap(blob)
  try {
    const height = resolution || DEFAULT_HEIGHT
    const canvas = draw(bitmap, (height * bitmap.width) / bitmap.height, height)
    if (!canvas) throw new Error('The picture could not be drawn')
    return canvas.toDataURL('image/png')
  } finally {
    bitmap.close()
  }
}

/** The same picture in another size; nothing where the page cannot draw. */
export function downscaleCanvas(source: HTMLCanvasElement, factor: number): HTMLCanvasElement | undefined {
  return draw(source, source.width * factor, source.height * factor)
}
