import type { LatLng, Route } from '@/model/types'
import { printedPartial } from '../printedPartial'
import { getFormattedDistances, metresPerUnit, type FormattedDistances } from './formatDistances'
import {
  calculateTrackDistances,
  calculateWaypointDistances,
  type TrackDistanceResult,
} from './trackDistances'

type Measured = Pick<Route, 'waypoints' | 'settings'>

/** As the roadbook counts: with its calibration, and with its odometer, which may restart on the way. */
function asCounted(measured: TrackDistanceResult, { waypoints, settings }: Measured): TrackDistanceResult {
  const calibration = Number(settings.distanceCalibration) || 1
  const sinceEntry = measured.distanceFromPrevMeters * calibration
  const { t_distance: printed, t_reset: isReset } = waypoints[measured.previousEntryIndex] ?? {}
  return {
    ...measured,
    distanceFromStartMeters:
      printed === undefined
        ? measured.distanceFromStartMeters * calibration
        : (isReset ? 0 : printed * metresPerUnit(settings.units)) + sinceEntry,
    distanceFromPrevMeters: sinceEntry,
    distanceToFinishMeters: measured.distanceToFinishMeters * calibration,
  }
}

/** Where a place lies along the route. `heldBy` is the position in the route of the waypoint that it belongs to. */
export const placeDistances = (route: Measured, place: LatLng, heldBy?: number): FormattedDistances =>
  getFormattedDistances(
    asCounted(calculateTrackDistances(place, route.waypoints, heldBy), route),
    route.settings.units,
  )

/** Where a waypoint lies along the route; of a roadbook entry, what its row prints. */
export function waypointDistances(route: Measured, index: number): FormattedDistances {
  const { units } = route.settings
  const measured = asCounted(calculateWaypointDistances(index, route.waypoints), route)
  const { show, t_distance: total, t_partialDistance } = route.waypoints[index] ?? {}
  const partial = printedPartial(total, t_partialDistance)
  if (!show || total === undefined || partial === undefined) return getFormattedDistances(measured, units)
  const metres = metresPerUnit(units)
  const printed = { distanceFromStartMeters: total * metres, distanceFromPrevMeters: partial * metres }
  return getFormattedDistances({ ...measured, ...printed }, units)
}
