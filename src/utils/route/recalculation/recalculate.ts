import { KM_PER_MILE } from '@/constants'
import { organizerSuite } from '@/configs/organizerSuite'
import type { Route, TrackColorWarning } from '@/model/types'
import { applyEtDistanceCaps } from '@/utils/drawing/etMarkers/etDistances'
import { hasEtMarkers } from '@/utils/drawing/etMarkers/etMarkers'
import { computeControlIdentifiers } from '@/utils/controls/controlIdentifiers'
import { invalidateRouteProfiles } from '@/utils/itinerary/estimates'
import { getEventType } from '@/utils/itinerary/eventType'
import type { RecalculationContext } from './context'
import { DAY_FIELD_WARNING_TYPES, dayFieldWarnings } from './dayFieldWarnings'
import { draftEntries, publishEntries, type Replace } from './entries'
import { applyHeaderControlIds } from './headerControlIds'
import { itineraryWarnings } from './itineraryWarnings'
import { withMemory, type RouteMemory } from './routeMemory'
import type { Seed } from './seeds'
import { measureSections } from './stageDistances'
import { walkEntries } from './walk'
import { zoneWarnings } from './zoneWarnings'

export type { RecalculationContext } from './context'

interface Recalculated {
  /** The longest stretch between refuelling points, in the roadbook's unit. */
  fuelRange: number
  seeds: Seed[]
  /** The route's warnings, when they are others than before. */
  newWarnings: TrackColorWarning[]
}

/**
 * Works out everything derived from the route and puts changed copies of records into
 * `route.waypoints`; a record whose derived fields stay the same is left alone. One run settles the
 * route: a second one changes nothing.
 */
export function recalculateDistances(route: Route, context: RecalculationContext): Recalculated {
  invalidateRouteProfiles()
  return withMemory(route, (memory) => recalculate(route, memory, context))
}

function recalculate(route: Route, memory: RouteMemory, context: RecalculationContext): Recalculated {
  const { waypoints: points, settings } = route
  const units = !settings.units || settings.units === 'metric' ? 'metric' : 'statute'
  const calibration = Number(settings.distanceCalibration) || 1
  const eventType = getEventType(route.current_style)

  memory.follow(points)
  const { track } = memory
  const shown = memory.entries
  const entries = draftEntries(points, shown)
  const unitsPerKm = (units === 'metric' ? 1 : 1 / KM_PER_MILE) * calibration
  const { total, fuelRange, markers } = walkEntries(route, entries, track, unitsPerKm)

  // Identifiers rest on the zones and headers of this very run.
  const drafts = entries.map(({ waypoint }) => waypoint)
  const identifiers = computeControlIdentifiers(drafts, eventType)
  for (const { waypoint } of entries) waypoint.t_controlId = identifiers.get(waypoint.t_uuid)
  applyHeaderControlIds(drafts, identifiers, eventType)
  measureSections(entries, route.current_style === 'road_rally')

  const replace: Replace = (position, waypoint) => memory.replace(position, waypoint)
  memory.trackPoints.paint(points, entries, track, unitsPerKm, replace)
  if (drafts.some(hasEtMarkers)) {
    const settledPoints = points.slice()
    for (const { position, waypoint } of entries) settledPoints[position] = waypoint
    const unit = units === 'metric' ? 'kilometers' : 'miles'
    let heading = track.headingOut(points.length - 1)
    for (const waypoint of drafts) heading = applyEtDistanceCaps(waypoint, settledPoints, unit, heading)
  }
  const seeds = publishEntries(entries, points, replace)
  route.t_totalDistance = total

  const zones = zoneWarnings(markers, context)
  const warnings = context.organizerSuite
    ? [...dayFieldWarnings(route, context), ...zones, ...itineraryWarnings(drafts, eventType, units, context)]
    : zones
  const areNew = keepWarnings(route, withoutHiddenSuiteWarnings(warnings, context.organizerSuite))
  return { fuelRange, seeds, newWarnings: areNew ? warnings : [] }
}

/** The warnings for the itinerary pane are of no use to anyone without it. */
export function withoutHiddenSuiteWarnings(
  warnings: TrackColorWarning[],
  hasSuite = organizerSuite,
): TrackColorWarning[] {
  return hasSuite ? warnings : warnings.filter(({ scope }) => scope !== 'itinerary')
}

/** The list stays the same one while its warnings do. Tells whether there are others now. */
function keepWarnings(route: Route, warnings: TrackColorWarning[]): boolean {
  const before = route.trackColorWarnings
  const isSame =
    before?.length === warnings.length &&
    warnings.every(
      ({ type, waypointId, message }, index) =>
        before[index]!.type === type &&
        before[index]!.waypointId === waypointId &&
        before[index]!.message === message,
    )
  if (!isSame) route.trackColorWarnings = warnings
  return !isSame
}

/** Renews the warnings about fields of the day, after an edit of one of them. */
export function refreshDayFieldWarnings(route: Route, context: RecalculationContext): void {
  if (!context.organizerSuite) return
  const others = route.trackColorWarnings?.filter(({ type }) => !DAY_FIELD_WARNING_TYPES.has(type)) ?? []
  keepWarnings(route, [...dayFieldWarnings(route, context), ...others])
}
