/** The picture drawn in this size. */
export function draw(image: CanvasImageSource, width: number, height: number): HTMLCanvasElement {
  const canvas = document.createElement('canvas')
  canvas.width = Math.max(1, Math.round(width))
  canvas.height = Math.max(1, Math.round(height))
  const context = canvas.getContext('2d')
  if (!context) throw new Error('The picture could not be drawn')
  context.drawImage(image, 0, 0, canvas.width, canvas.height)
  return canvas
}

/** A picture file as a PNG data URL, `resolution` pixels high. Rejects what is no picture. */
export async function compressBlobImageToBase64(
  file: Blob,
  { resolution: height = 400 }: { resolution?: number } = {},
): Promise<string> {
  const image = new Image()
  image.src = URL.createObjectURL(file)
  try {
    await image.decode()
    return draw(image, (image.naturalWidth * height) / image.naturalHeight, height).toDataURL('image/png')
  } finally {
    URL.revokeObjectURL(image.src)
  }
}
