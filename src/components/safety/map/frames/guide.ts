import type { Map as MapLibreMap } from 'maplibre-gl'
import type { PrintSquare } from '@/model/safety/types'

/** A square of the map in CSS pixels. */
export interface Square {
  left: number
  top: number
  side: number
}

const GAP = 10

/** The largest square between the bars above and below, in the middle; nothing where none fits. */
export function guideSquare(width: number, height: number, header: number, dock: number): Square | undefined {
  const top = header + GAP
  const bottom = height - dock - GAP
  const side = Math.min(width - 2 * GAP, bottom - top)
  if (side <= 0) return undefined
  return { left: (width - side) / 2, top: top + (bottom - top - side) / 2, side }
}

/** What prints: the guide where it fits the map, else the largest square in the map's middle. */
export function printSquare(map: MapLibreMap, guide: Square | undefined): PrintSquare {
  const { clientWidth: width, clientHeight: height } = map.getCanvas()
  const most = Math.min(width, height)
  if (guide && guide.side <= most) return { ...guide, width, height }
  return { left: (width - most) / 2, top: (height - most) / 2, side: most, width, height }
}

/** Whether a point of the map lies in the square, its edges included; `tolerance` counts in sides. */
export function isInSquare(
  { x, y }: { x: number; y: number },
  { left, top, side }: Square,
  tolerance = 0,
): boolean {
  const isWithin = (share: number) => share >= -tolerance && share <= 1 + tolerance
  return isWithin((x - left) / side) && isWithin((y - top) / side)
}
