import { MILES_PER_KM } from '@/constants'
import type { GpsModuleState } from '@/stores/gps/types'
import { gpsConnected, gpsHasValidFix } from '@/stores/gps/types'

/** A valid fix on fewer satellites is a weak one. */
const WEAK_FIX_SATS = 5

export type FixClass = 'ok' | 'weak' | 'search' | 'none'

export function fixClass(gps: GpsModuleState): FixClass {
  if (gpsHasValidFix(gps)) return (gps.fix?.sats ?? 0) < WEAK_FIX_SATS ? 'weak' : 'ok'
  return gpsConnected(gps) ? 'search' : 'none'
}

/** Such as "01:05", and "1:02:05" after an hour. */
export function elapsedText(elapsedMs: number): string {
  const seconds = Math.floor(elapsedMs / 1000)
  const twoDigits = (value: number) => String(value).padStart(2, '0')
  const rest = `${twoDigits(Math.floor(seconds / 60) % 60)}:${twoDigits(seconds % 60)}`
  return seconds < 3600 ? rest : `${Math.floor(seconds / 3600)}:${rest}`
}

/** Kilometres, or km/h, in the unit of the roadbook. */
export const measured = (value: number, isImperial: boolean, decimals: number): string =>
  (isImperial ? value * MILES_PER_KM : value).toFixed(decimals)
