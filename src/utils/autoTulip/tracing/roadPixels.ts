import type { Point } from '@/model/elements'
import { DEFAULT_DETECTOR_PARAMS, type DetectorParams } from './detectorParams'

/** Rows from the top, four bytes a pixel: red, green, blue and alpha. */
export interface DecodedImage {
  width: number
  height: number
  data: Uint8Array
}

/** One byte a pixel, 1 for road; the waypoint lies at its centre. */
export interface RoadMask {
  width: number
  height: number
  road: Uint8Array
}

/** HSV hue in degrees. */
function hueOf(r: number, g: number, b: number): number {
  const max = Math.max(r, g, b)
  const range = max - Math.min(r, g, b)
  if (range === 0) return 0
  if (max === r) return ((60 * (g - b)) / range + 360) % 360
  return max === g ? 60 * ((b - r) / range + 2) : 60 * ((r - g) / range + 4)
}

/** True for the two colours in which the street map draws roads. */
export function isRoadPixel(
  r: number,
  g: number,
  b: number,
  params: DetectorParams = DEFAULT_DETECTOR_PARAMS,
): boolean {
  // In whole numbers, so that a grey has exactly its own luminance.
  const luminance = (299 * r + 587 * g + 114 * b) / 1000
  if (luminance < params.orangeMinLuminance && luminance < params.whiteMinLuminance) return false
  const max = Math.max(r, g, b)
  const saturation = max === 0 ? 0 : (max - Math.min(r, g, b)) / max
  if (luminance >= params.whiteMinLuminance && saturation <= params.whiteMaxSaturation) return true
  if (luminance < params.orangeMinLuminance || saturation < params.orangeMinSaturation) return false
  const hue = hueOf(r, g, b)
  return hue >= params.orangeHueMin && hue <= params.orangeHueMax
}

/** All road pixels of a picture; undefined for one without its pixels. */
export function readRoadMask(
  { width, height, data }: DecodedImage,
  params: DetectorParams,
): RoadMask | undefined {
  const pixels = width * height
  if (!(pixels > 0) || data.length < pixels * 4) return undefined
  const road = new Uint8Array(pixels)
  for (let i = 0, at = 0; i < pixels; i++, at += 4)
    if (isRoadPixel(data[at]!, data[at + 1]!, data[at + 2]!, params)) road[i] = 1
  return { width, height, road }
}

/** The road pixel nearest to the centre, by squares around it; of equally near ones the upper left. */
export function findSeed({ width, height, road }: RoadMask, maxRadius: number): Point | undefined {
  const centreX = Math.round(width / 2)
  const centreY = Math.round(height / 2)
  const isRoad = (x: number, y: number) =>
    x >= 0 && x < width && y >= 0 && y < height && road[y * width + x] === 1
  const farthest = Math.min(maxRadius, Math.max(width, height))
  for (let radius = 0; radius <= farthest; radius++)
    for (let y = centreY - radius; y <= centreY + radius; y++) {
      const isEdge = Math.abs(y - centreY) === radius
      for (let x = centreX - radius; x <= centreX + radius; x += isEdge || radius === 0 ? 1 : 2 * radius)
        if (isRoad(x, y)) return { x, y }
    }
  return undefined
}

/** The part of the roads that hangs together with the seed within a radius around the centre. */
export function floodFillRoad({ width, height, road }: RoadMask, seed: Point, maxRadius: number): RoadMask {
  // Road pixels still to be reached. The picture's outermost ones are left out: all others have eight neighbours.
  const open = new Uint8Array(width * height)
  for (let y = 1; y < height - 1; y++) {
    const across = maxRadius ** 2 - (y - height / 2) ** 2
    if (across < 0) continue
    const span = Math.sqrt(across)
    const from = Math.max(1, Math.ceil(width / 2 - span))
    const to = Math.min(width - 2, Math.floor(width / 2 + span))
    open.set(road.subarray(y * width + from, y * width + to + 1), y * width + from)
  }
  const filled = new Uint8Array(width * height)
  const start = seed.y * width + seed.x
  open[start] = 1
  const stack = [start]
  // Filled by runs of a row. Each run leaves one pixel of every run that touches it above and below.
  for (let at = stack.pop(); at !== undefined; at = stack.pop()) {
    if (open[at] !== 1) continue
    let first = at
    let last = at
    while (open[first - 1] === 1) first--
    while (open[last + 1] === 1) last++
    open.fill(0, first, last + 1)
    filled.fill(1, first, last + 1)
    for (const row of [-width, width])
      for (let next = first - 1 + row; next <= last + 1 + row; next++)
        if (open[next] === 1 && (open[next + 1] !== 1 || next === last + 1 + row)) stack.push(next)
  }
  return { width, height, road: filled }
}

/** The pixel nearest to a point; a point outside the picture is no road. */
export function isOnRoad({ width, height, road }: RoadMask, x: number, y: number): boolean {
  const column = Math.round(x)
  const row = Math.round(y)
  return column >= 0 && column < width && row >= 0 && row < height && road[row * width + column] === 1
}
