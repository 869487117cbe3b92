import type { ControlZone, IconOptions } from '@/model/icons/iconRecord'
import { controlOpensSectionByDefault } from './controlZones'
import { zoneTimeSuggestions } from './zoneHolds'

const minutesOffered = (zones: readonly ControlZone[] | undefined): number[] =>
  zoneTimeSuggestions(zones).map(({ minutes }) => minutes)

/**
 * A time control's options once its author has chosen other zones. A target time that the regulations
 * gave goes with its zone; `keepsTime` says that the author has just stated one.
 */
export function withZones(options: IconOptions, zones: ControlZone[], keepsTime = false): IconOptions {
  const { opensSection, opensSectionTouched, ...rest } = options
  const chosen: IconOptions = { ...rest, zones }
  const time = options.timeAllowed
  if (!keepsTime && (time == null || minutesOffered(options.zones).includes(time))) {
    const [only, ...others] = minutesOffered(zones)
    // Null, not absent: an absent time would get a figure that nobody has chosen.
    chosen.timeAllowed = only === undefined || others.length ? null : only
  }
  if (!controlOpensSectionByDefault(zones)) return chosen
  return opensSectionTouched
    ? { ...chosen, opensSection, opensSectionTouched }
    : { ...chosen, opensSection: true }
}
