import type { Waypoint } from '@/model/types'
import type { ItineraryRow } from '@/types/itinerary'
import { hasOutZone } from '@/utils/controls/controlZones'
import { formatTimeString, parseAllotedTimeToSeconds, parseDuration } from '../clockTexts'

/** The time that a control allows for the way to it, and who says so. */
export interface Allowance {
  seconds: number
  text: string
  source: NonNullable<ItineraryRow['targetTimeSource']>
  /** At the pace in force, whoever says otherwise. */
  paceSeconds: number
  paceText: string
  isTyped: boolean
}

/** Minutes that crews are held at a zone's exit. */
function zoneHoldMinutes({ tulip, notes }: Waypoint): number {
  for (const element of [...(tulip?.elements ?? []), ...(notes?.elements ?? [])]) {
    if (element.type !== 'Icon' || !Array.isArray(element.options?.zones)) continue
    // Older files hold a text.
    const minutes = parseDuration(element.options.timeAllowed)
    if (minutes && hasOutZone(element.options.zones)) return minutes
  }
  return 0
}

/** For this way on a liaison; `sectionSeconds` have been charged since the section's header. */
export function allowanceOf(
  waypoint: Waypoint,
  way: number,
  speed: number,
  sectionSeconds: number,
): Allowance {
  const typed = waypoint.safetyData?.customAllotedTime || ''
  const paceSeconds = speed > 0 ? Math.round((way / speed) * 3600) : 0
  const paceText = formatTimeString(paceSeconds)
  const common = { paceSeconds, paceText, isTyped: typed !== '' }

  const section = (waypoint.t_sectionTimeAllowed ?? 0) * 60
  if (section > 0) {
    // The section's last control gets what the others have left of its time.
    const seconds = Math.max(0, section - sectionSeconds)
    return { seconds, text: formatTimeString(section), source: 'header', ...common }
  }
  const hold = zoneHoldMinutes(waypoint) * 60
  if (hold > 0) return { seconds: hold, text: formatTimeString(hold), source: 'hold', ...common }
  if (typed)
    return {
      seconds: parseAllotedTimeToSeconds(typed) || paceSeconds,
      text: typed,
      source: 'typed',
      ...common,
    }
  return { seconds: paceSeconds, text: paceText, source: paceText ? 'pace' : 'none', ...common }
}
