/** Pixels over which the alpha of a tintable picture fades from the inside to the outside. */
const FADE = 8
/** Alpha on the outline itself. */
const EDGE = 0.75

/** A map pin, its tip at the lower edge, that a layer can give any colour: its alpha tells how far the outline is. */
export function tintablePin(width: number, height: number): ImageData {
  const canvas = new OffscreenCanvas(width, height).getContext('2d')!
  canvas.scale(width / 22, height / 32)
  canvas.fill(
    new Path2D('M11 31C9 25 2 18 2 11a9 9 0 0 1 18 0c0 7-7 14-9 20Zm0-16a4 4 0 1 0 0-8 4 4 0 0 0 0 8Z'),
    'evenodd',
  )
  const image = canvas.getImageData(0, 0, width, height)
  const isInside = Array.from({ length: width * height }, (_, i) => image.data[i * 4 + 3]! > 127)

  /** To the nearest pixel on the other side of the outline. */
  const distance = (x: number, y: number): number => {
    const side = isInside[y * width + x]
    let shortest = FADE
    for (let row = Math.max(0, y - FADE); row < Math.min(height, y + FADE); row++)
      for (let column = Math.max(0, x - FADE); column < Math.min(width, x + FADE); column++)
        if (isInside[row * width + column] !== side)
          shortest = Math.min(shortest, Math.hypot(row - y, column - x))
    return side ? shortest - 0.5 : 0.5 - shortest
  }
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++)
      image.data[(y * width + x) * 4 + 3] = Math.max(0, Math.min(1, EDGE + distance(x, y) / FADE)) * 255
  return image
}
