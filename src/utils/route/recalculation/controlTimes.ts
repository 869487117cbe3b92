/*
 * Rewrites one waypoint so that a stage rally finds the time allowed at a zone's exit on its icon,
 * and other events find it in safetyData.customAllotedTime. Two opposite passes read and clear
 * these same two places. The waypoint itself is changed, but its notes, elements, icons and safety
 * data are replaced by copies, since the stored route can share them.
 */
import type { IconElement, LayeredElement } from '@/model/elements'
import type { IconOptions } from '@/model/icons/iconRecord'
import type { Waypoint } from '@/model/types'
import { formatTimeString, parseDuration } from '@/utils/itinerary/clockTexts'
import { hasOutZone } from '@/utils/controls/controlZones'
import { regulationHoldMinutes } from '@/utils/controls/zoneHolds'

type TimedIcon = IconElement & { options: IconOptions }

const hasOptions = (element: LayeredElement): element is TimedIcon =>
  element.type === 'Icon' && element.options !== undefined
const isTimeControl = (element: LayeredElement): element is TimedIcon =>
  hasOptions(element) && element.smartTag === 'tc'

/**
 * Finds the icon by identity, so an icon that an earlier call replaced matches nothing. Undefined
 * drops the key instead of storing it empty.
 */
function setTime(waypoint: Waypoint, icon: TimedIcon, timeAllowed: number | undefined): void {
  const { timeAllowed: _, ...options } = icon.options
  const timed = { ...icon, options: timeAllowed === undefined ? options : { ...options, timeAllowed } }
  const elements = waypoint.notes.elements.map((element) => (element === icon ? timed : element))
  waypoint.notes = { ...waypoint.notes, elements }
}

/** The hold at an exit stands on its icon; other controls get their time from the section header. */
function keepOnIcon(waypoint: Waypoint): void {
  const exit = waypoint.notes.elements.filter(hasOptions).find(({ options }) => hasOutZone(zonesOf(options)))
  if (exit) {
    const typed = parseDuration(waypoint.safetyData?.customAllotedTime)
    // Typed minutes also fill a null; the regulation hold goes only where the value is undefined,
    // so a null without typed minutes stays.
    if (exit.options.timeAllowed == null && typed) setTime(waypoint, exit, typed)
    else if (exit.options.timeAllowed === undefined) {
      const hold = regulationHoldMinutes(zonesOf(exit.options))
      if (hold !== null) setTime(waypoint, exit, hold)
    }
  }
  // Filtered afresh, because the exit may just have been replaced.
  for (const icon of waypoint.notes.elements.filter(isTimeControl))
    if (icon.options.timeAllowed != null && !hasOutZone(zonesOf(icon.options)))
      setTime(waypoint, icon, undefined)

  const smartTags = waypoint.notes.elements.map((element) => 'smartTag' in element && element.smartTag)
  const timesOther = smartTags.some((tag) => tag === 'rz' || tag === 'refuel' || tag === 'remote_service')
  // Must follow the exit's reading of the typed time. An rz, refuel or remote_service element on
  // the waypoint keeps that time in place.
  if (smartTags.includes('tc') && !timesOther && waypoint.safetyData?.customAllotedTime != null) {
    const { customAllotedTime: _, ...safetyData } = waypoint.safetyData
    waypoint.safetyData = safetyData
  }
}

/** The itinerary's target time stands on the waypoint. */
function keepOnWaypoint(waypoint: Waypoint): void {
  for (const icon of waypoint.notes.elements.filter(isTimeControl)) {
    const minutes = icon.options.timeAllowed
    if (minutes == null) continue
    setTime(waypoint, icon, undefined)
    // The first positive time blocks later ones: of 15 and 20 minutes on two icons, 15 is kept.
    // Zero, negative or non-finite minutes just leave the icon.
    if (Number.isFinite(minutes) && minutes > 0 && !waypoint.safetyData?.customAllotedTime)
      waypoint.safetyData = { ...waypoint.safetyData, customAllotedTime: formatTimeString(minutes * 60) }
  }
}

const zonesOf = ({ zones }: IconOptions) => (Array.isArray(zones) ? zones : [])

/** Moves a control's time allowed to where its discipline reads it. */
export function settleControlTimes(waypoint: Waypoint, stageRally: boolean): void {
  if (!waypoint.notes?.elements?.length) return
  if (stageRally) keepOnIcon(waypoint)
  else keepOnWaypoint(waypoint)
}
