import type { Position } from '@/utils/route/track/greatCircle'

/**
 * A position as a file writes it, or undefined where it is none. Some programs count longitudes on where
 * a track crosses the date line.
 */
export function readPosition(lat: string | undefined, lon: string | undefined): Position | undefined {
  const north = readNumber(lat)
  const east = readNumber(lon)
  if (!(Math.abs(north) <= 90 && Math.abs(east) <= 360)) return undefined
  return { lat: north, lon: Math.abs(east) <= 180 ? east : east - 360 * Math.sign(east) }
}

/** Some devices write their numbers as their user's language does. */
const readNumber = (text: string | undefined) => (text?.trim() ? Number(text.replace(',', '.')) : NaN)
