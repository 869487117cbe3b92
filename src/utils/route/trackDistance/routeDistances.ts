import type { LatLng, Route } from '@/model/types'
import { printedAhead, printedPartial } from '../printedPartial'
import { getFormattedDistances, metresPerUnit, type FormattedDistances } from './formatDistances'
import {
  calculateTrackDistances,
  calculateWaypointDistances,
  type TrackDistanceResult,
} from './trackDistances'

type Measured = Pick<Route, 'waypoints' | 'settings'>

/**
 * As the roadbook counts: with its calibration, and with its odometer, which may restart on the way. In a road
 * rally's special stage the finish is that of the stage, also for what stands a few metres behind it at its post.
 */
function asCounted(
  measured: TrackDistanceResult,
  { waypoints, settings }: Measured,
  heldBy?: number,
): TrackDistanceResult {
  const calibration = Number(settings.distanceCalibration) || 1
  const sinceEntry = measured.distanceFromPrevMeters * calibration
  const entry = waypoints[measured.previousEntryIndex]
  const { t_distance: printed, t_reset: isReset, t_ssDistanceCountdown: toStageFinish } = entry ?? {}
  const isInStage = toStageFinish === 0 ? measured.previousEntryIndex === heldBy : toStageFinish !== undefined
  return {
    ...measured,
    distanceFromStartMeters:
      printed === undefined
        ? measured.distanceFromStartMeters * calibration
        : (isReset ? 0 : printed * metresPerUnit(settings.units)) + sinceEntry,
    distanceFromPrevMeters: sinceEntry,
    distanceToFinishMeters: isInStage
      ? Math.max(0, toStageFinish! * metresPerUnit(settings.units) - sinceEntry)
      : measured.distanceToFinishMeters * calibration,
  }
}

/** Where a place lies along the route. `heldBy` is the position in the route of the waypoint that it belongs to. */
export const placeDistances = (route: Measured, place: LatLng, heldBy?: number): FormattedDistances =>
  getFormattedDistances(
    asCounted(calculateTrackDistances(place, route.waypoints, heldBy), route, heldBy),
    route.settings.units,
  )

/** Where a waypoint lies along the route; of a roadbook entry, what its row prints. */
export function waypointDistances(route: Measured, index: number): FormattedDistances {
  const { units } = route.settings
  const measured = asCounted(calculateWaypointDistances(index, route.waypoints), route)
  const waypoint = route.waypoints[index]
  const { show, t_distance: total, t_partialDistance } = waypoint ?? {}
  const partial = printedPartial(total, t_partialDistance)
  if (!show || total === undefined || partial === undefined) return getFormattedDistances(measured, units)
  const metres = metresPerUnit(units)
  const printed = { distanceFromStartMeters: total * metres, distanceFromPrevMeters: partial * metres }
  const toStageFinish = printedAhead(waypoint, waypoint?.t_ssDistanceCountdown)
  const distanceToFinishMeters =
    toStageFinish === undefined ? measured.distanceToFinishMeters : toStageFinish * metres
  return getFormattedDistances({ ...measured, ...printed, distanceToFinishMeters }, units)
}
