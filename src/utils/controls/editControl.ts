import type { IconOptions } from '@/model/icons/iconRecord'
import type { WaypointSafetyData } from '@/model/safety/types'
import type { Format, Waypoint } from '@/model/types'
import { copySharing } from '../data/copySharing'
import { withIconOptions } from '../drawing/edits/iconOptions'
import { sameData } from '../data/sameData'
import { formatDuration, parseAllotedTimeToSeconds } from '../itinerary/clockTexts'
import { getEventType } from '../itinerary/eventType'
import type { RowIcon } from './waypointIcons'

/** Cross country keeps a control's target time with its waypoint, other disciplines on the icon. */
const keepsTimeWithWaypoint = (options: IconOptions, format: Format | undefined): boolean =>
  options.zones !== undefined && getEventType(format) === 'CrossCountry'

/** A copy of an icon's options to edit, with the target time in force. */
export function controlOptionsToEdit(
  { options = {} }: Pick<RowIcon, 'options'>,
  waypoint: Waypoint | undefined,
  format: Format | undefined,
): IconOptions {
  const copy = copySharing(options)
  const typed = waypoint?.safetyData?.customAllotedTime
  if (typed && keepsTimeWithWaypoint(options, format))
    copy.timeAllowed = parseAllotedTimeToSeconds(typed) / 60 || null
  return copy
}

export interface ControlEdit {
  waypoint: Waypoint
  /** What changes in the waypoint's safety record. */
  itinerary: WaypointSafetyData
}

/** The waypoint with an icon's edited options; null when the edit has changed nothing. */
export function editControl(
  waypoint: Waypoint,
  icon: RowIcon,
  edited: IconOptions,
  names: WaypointSafetyData,
  format: Format | undefined,
): ControlEdit | null {
  const { options: stored = {} } = icon
  const before = controlOptionsToEdit(icon, waypoint, format)
  const options = { ...edited }
  const itinerary = { ...names }
  if (keepsTimeWithWaypoint(options, format)) {
    const time = edited.timeAllowed ?? null
    delete options.timeAllowed
    if (time === (before.timeAllowed ?? null)) {
      if ('timeAllowed' in stored) options.timeAllowed = stored.timeAllowed
    } else itinerary.customAllotedTime = formatDuration(time) || undefined
  }

  const changes = Object.entries(itinerary).filter(
    ([name, value]) => value !== waypoint.safetyData?.[name as keyof WaypointSafetyData],
  )
  if (!changes.length && sameData(options, stored)) return null
  return { waypoint: withIconOptions(waypoint, icon, options), itinerary: Object.fromEntries(changes) }
}
