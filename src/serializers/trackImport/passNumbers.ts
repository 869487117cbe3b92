import type { Position } from '@/utils/route/track/greatCircle'
import { positionKey } from '@/utils/route/track/ramerDouglasPeucker'

const rounded = (degrees: number) => Number(degrees.toFixed(5))

/** Programs round one place to different digits, our own maps too: about a metre. */
export const roundedKey = ({ lat, lon }: Position): string =>
  positionKey({ lat: rounded(lat), lon: rounded(lon) })

/** For each point of a track, which time the track comes to its place, from 1; nothing where it comes only once. */
export function passNumbers(track: readonly Position[]): (number | undefined)[] {
  const keys = track.map(roundedKey)
  const passes = new Map<string, number>()
  const numbers = keys.map((key, index) => {
    const number = (passes.get(key) ?? 0) + (key === keys[index - 1] ? 0 : 1)
    passes.set(key, number)
    return number
  })
  return numbers.map((number, index) => (passes.get(keys[index]!)! > 1 ? number : undefined))
}
