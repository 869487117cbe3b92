import { KM_PER_MILE } from '../../constants'
import { inheritTrackType } from '../../model/trackTypes'
import type { Route, TrackColorWarning } from '../../model/types'
import { applyEtDistanceCaps } from '../etMarkers/etDistances'
import { computeControlIdentifiers } from '../itinerary/controlIdentifiers'
import { invalidateRouteProfiles } from '../itinerary/estimates'
import { getEventType } from '../itinerary/eventType'
import { MeasuredTrack } from '../track/measuredTrack'
import type { RecalculationContext } from './context'
import { dayFieldWarnings, isDayFieldWarning } from './dayFieldWarnings'
import { draftEntries, publishEntries, type Entry } from './entries'
import { applyHeaderControlIds } from './headerControlIds'
import { itineraryWarnings } from './itineraryWarnings'
import { measureSections } from './stageDistances'
import { paintTrackPoints } from './trackPoints'
import { walkEntries } from './walk'
import { zoneWarnings } from './zoneWarnings'

export type { RecalculationContext } from './context'

const measuredTracks = new WeakMap<Route, MeasuredTrack>()

function measure(route: Route): MeasuredTrack {
  let track = measuredTracks.get(route)
  if (!track) measuredTracks.set(route, (track = new MeasuredTrack()))
  track.follow(route.waypoints)
  return track
}

/**
 * Works out everything derived from the route and puts changed copies of records into
 * `route.waypoints`; a record whose derived fields stay the same is left alone. One run settles the
 * route: a second one changes nothing. The result is the longest stretch between refuelling points.
 */
export function recalculateDistances(route: Route, context: RecalculationContext): number {
  invalidateRouteProfiles()
  const { waypoints: points, settings } = route
  const units = !settings.units || settings.units === 'metric' ? 'metric' : 'statute'
  const calibration = Number(settings.distanceCalibration) || 1
  const eventType = getEventType(route.current_style)

  const track = measure(route)
  const entries = draftEntries(points)
  const unitsPerKm = (units === 'metric' ? 1 : 1 / KM_PER_MILE) * calibration
  const { total, fuelRange, markers } = walkEntries(route, entries, track, unitsPerKm)
  const drafts = (): Entry['waypoint'][] => entries.map(({ waypoint }) => waypoint)

  // Identifiers rest on the zones and headers of this very run.
  const identifiers = computeControlIdentifiers(drafts(), eventType)
  for (const { waypoint } of entries) waypoint.t_controlId = identifiers.get(waypoint.t_uuid)
  applyHeaderControlIds(entries, eventType)
  if (route.current_style === 'road_rally') measureSections(entries)

  const shown = entries.map(({ position }) => position)
  const sight = { points, shown, track, units, calibration } as const
  let bearing = track.headingOut(points.length - 1)
  entries.forEach((entry, order) => {
    const measured = applyEtDistanceCaps(entry.waypoint, order, sight, bearing)
    entry.waypoint = measured.waypoint
    bearing = measured.bearing
  })

  paintTrackPoints(points, entries, track)
  publishEntries(entries, points)
  route.t_totalDistance = total

  const findings = [
    ...dayFieldWarnings(route, drafts(), context),
    ...zoneWarnings(markers, context),
    ...itineraryWarnings(drafts(), eventType, units, context),
  ]
  keepWarnings(route, findings, context)
  return fuelRange
}

/** Warnings for the itinerary pane are of no use to anyone while the organiser suite is off. */
function keepWarnings(
  route: Route,
  findings: TrackColorWarning[],
  { organizerSuite }: RecalculationContext,
): void {
  const kept = organizerSuite ? findings : findings.filter(({ scope }) => scope !== 'itinerary')
  const before = route.trackColorWarnings
  const isSame =
    before?.length === kept.length &&
    kept.every(
      ({ type, waypointId, message }, index) =>
        before[index]!.type === type &&
        before[index]!.waypointId === waypointId &&
        before[index]!.message === message,
    )
  if (!isSame) route.trackColorWarnings = kept
}

/** Renews the warnings about fields of the day, after an edit of one of them. */
export function refreshDayFieldWarnings(route: Route, context: RecalculationContext): void {
  const others = route.trackColorWarnings?.filter((warning) => !isDayFieldWarning(warning)) ?? []
  const shown = route.waypoints.filter(({ show }) => show)
  keepWarnings(route, [...dayFieldWarnings(route, shown, context), ...others], context)
}

/** Carries the road type of the track from each point to the next. */
export function recalculateTrackTypes({ waypoints }: Route): void {
  for (let i = 1; i < waypoints.length; i++) {
    const waypoint = waypoints[i]!
    const typed = inheritTrackType(waypoint, waypoints[i - 1]!)
    if (typed !== waypoint) waypoints[i] = typed
  }
}
