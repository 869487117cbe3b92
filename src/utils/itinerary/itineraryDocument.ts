import type { Route } from '@/model/types'
import type { ItineraryDocument } from '@/types/itineraryDocuments'
import { hasFuel } from '../controls/waypointIcons'
import { USUAL_CAR_OFFSET } from './carOffset'
import { itineraryDaylight, routeTimeZone } from './daylight'
import { createDefaultEventInfo, DEFAULT_STAGE_START_TIME } from './eventInfo'
import { getEventType } from './eventType'

/** What the regulations permit where the organiser states nothing else, in minutes. */
export const REGULATION_LATENESS = 30

const longDate = new Intl.DateTimeFormat('en-GB', {
  weekday: 'long',
  day: 'numeric',
  month: 'long',
  year: 'numeric',
  timeZone: 'UTC',
})

/** "Saturday 7 March 2026", or so many days later; a stored text that is no date stays as it is. */
export function longStageDate(stored: string | undefined, daysLater = 0): string {
  if (!stored) return 'Date not set'
  const date = new Date(`${stored}T00:00:00Z`)
  date.setUTCDate(date.getUTCDate() + daysLater)
  return Number.isNaN(date.getTime()) ? stored : longDate.format(date).replace(',', '')
}

/** The roadbook's fuel range, or null where the route has nowhere to refuel. */
export const longestRefuelDistance = (
  { waypoints }: Pick<Route, 'waypoints'>,
  fuelRange: number,
): number | null =>
  waypoints.some((waypoint) => waypoint.show !== false && hasFuel(waypoint)) ? fuelRange : null

/** The zone whose clocks the event runs by. */
export function eventZone({ waypoints: [start] }: Pick<Route, 'waypoints'>): string | null {
  return start && Number.isFinite(start.lat) && Number.isFinite(start.lon)
    ? routeTimeZone(start.lat, start.lon)
    : null
}

function daylight(route: Route) {
  const [start] = route.waypoints
  const zone = eventZone(route)
  const figures = route.stageDate && start && zone
  return (figures && itineraryDaylight(route.stageDate!, start.lat, start.lon, zone)) || undefined
}

/** All that the itinerary's header says, with what stands for what its organiser has not stated yet. */
export function itineraryHeader(
  route: Route,
): Omit<ItineraryDocument, 'rows' | 'totals' | 'longestRefuelDistance'> {
  const { sunrise = '--:--', sunset = '--:--' } = daylight(route) ?? {}
  const eventType = getEventType(route.current_style)
  return {
    stageName: route.name || 'Stage 1',
    stageDate: longStageDate(route.stageDate),
    sunrise,
    sunset,
    sectionLabel: route.sectionLabel ?? '',
    safetyCutOffHour: route.safetyCutOffHour ?? '',
    ...(eventType === 'StageRally' && {
      maxLatenessMinutes: route.maxLatenessMinutes ?? REGULATION_LATENESS,
    }),
    carDueOffsetMinutes: route.carDueOffsetMinutes ?? USUAL_CAR_OFFSET,
    eventInfo: route.eventInfo ?? createDefaultEventInfo(eventType),
    stageStartTime: route.stageStartTime || DEFAULT_STAGE_START_TIME,
    units: route.settings.units,
  }
}
