import type { Position } from '@/utils/route/track/greatCircle'
import type { GpsFix } from './fix'
import { destinationPoint } from './geometry'

const MAX_PROJECT_MS = 2000
const MIN_PROJECT_KMH = 2

/** By the satellites' clock where it is believable, since that knows what the receiver itself has taken. */
function fixAgeMs({ fixEpochMs, receivedAt }: GpsFix, now: number): number {
  const age = fixEpochMs === null ? -1 : now - fixEpochMs
  return age >= 0 && age <= MAX_PROJECT_MS ? age : now - receivedAt
}

/** Where the car is now: the fix, carried on for the moment that has passed since. */
export function projectFixForward(fix: GpsFix, now: number): Position {
  const { lat, lon, headingDeg, speedKmh } = fix
  const age = fixAgeMs(fix, now)
  const speed = speedKmh ?? 0
  if (headingDeg === null || speed < MIN_PROJECT_KMH || age <= 0 || age > MAX_PROJECT_MS) return { lat, lon }
  return destinationPoint(fix, headingDeg, ((speed / 3.6) * age) / 1000)
}
