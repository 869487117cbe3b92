import type { Point } from '@/model/elements'
import { TARMAC_ROAD, TRACK_PISTE } from '../roadTypes'
import type { DecodedImage } from './roadPixels'

/** Asphalt is grey and rather dark; a brighter surface must be greyer still. */
const PAVED = [
  { maxSaturation: 0.085, maxBrightness: 152 },
  { maxSaturation: 0.065, maxBrightness: 175 },
]

/** The road type that an aerial picture shows along a road; a track where it shows nothing. */
export function classifyRoadSurface(satellite: DecodedImage | undefined, points: readonly Point[]): number {
  if (!satellite) return TRACK_PISTE
  const { width, height, data } = satellite
  const sums = [0, 0, 0]
  let count = 0
  for (const point of points) {
    const x = Math.round(point.x)
    const y = Math.round(point.y)
    if (x < 0 || x >= width || y < 0 || y >= height) continue
    const at = (y * width + x) * 4
    for (let channel = 0; channel < 3; channel++) sums[channel]! += data[at + channel]!
    count++
  }
  if (!count) return TRACK_PISTE
  const colour = sums.map((sum) => sum / count)
  const max = Math.max(...colour)
  const saturation = max === 0 ? 0 : (max - Math.min(...colour)) / max
  const brightness = colour.reduce((sum, channel) => sum + channel, 0) / 3
  const isPaved = PAVED.some((rule) => saturation <= rule.maxSaturation && brightness <= rule.maxBrightness)
  return isPaved ? TARMAC_ROAD : TRACK_PISTE
}
