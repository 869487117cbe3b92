/** A part of a picture, as shares of its width and height. */
export interface CropBox {
  left: number
  top: number
  right: number
  bottom: number
}

/** Which edges a drag takes along; all of them move the box. */
export interface Grip {
  left?: boolean
  top?: boolean
  right?: boolean
  bottom?: boolean
}

const SMALLEST = 0.05

const clamp = (value: number, low: number, high: number) => Math.min(Math.max(value, low), high)

function dragEdges(
  low: number,
  high: number,
  by: number,
  takesLow = false,
  takesHigh = false,
): [number, number] {
  if (takesLow && takesHigh) {
    const step = clamp(by, -low, 1 - high)
    return [low + step, high + step]
  }
  return [
    takesLow ? clamp(low + by, 0, high - SMALLEST) : low,
    takesHigh ? clamp(high + by, low + SMALLEST, 1) : high,
  ]
}

/** The box after a drag of its grip, inside the picture and never too small to grab. */
export function dragCropBox(box: CropBox, grip: Grip, by: { x: number; y: number }): CropBox {
  const [left, right] = dragEdges(box.left, box.right, by.x, grip.left, grip.right)
  const [top, bottom] = dragEdges(box.top, box.bottom, by.y, grip.top, grip.bottom)
  return { left, top, right, bottom }
}
