import type { LatLng, Route } from '@/model/types'
import { unitShort } from '../route/distanceTexts'
import { getFormattedDistances } from '../route/trackDistance/formatDistances'
import { calculateTrackDistances } from '../route/trackDistance/trackDistances'

/** As near to an entry, in degrees, a place is the entry itself. */
const ON_AN_ENTRY = 0.00003

export interface DistancesAt {
  fromStart: string
  fromPrevious: string
  toFinish: string
}

/**
 * How far along the track a place lies. `nearest` is the position of the point next to it: on an entry the
 * figures are those that the roadbook prints.
 */
export function distancesAt(route: Route, nearest: number, place: LatLng): DistancesAt | undefined {
  const point = route.waypoints[nearest]
  if (!point) return undefined
  const { units } = route.settings
  const measured = getFormattedDistances(calculateTrackDistances(place, route.waypoints), units)
  const isOnEntry = point.show && Math.hypot(point.lon - place.lng, point.lat - place.lat) < ON_AN_ENTRY
  const { t_distance: distance, t_partialDistance: partial, t_ssDistanceCountdown: countdown } = point
  const toFinish =
    countdown ?? (distance === undefined ? undefined : Math.max(0, route.t_totalDistance - distance))
  const printed = (figure: number | undefined, otherwise: string) =>
    isOnEntry && figure !== undefined ? `${figure.toFixed(2)} ${unitShort(units)}` : otherwise
  return {
    fromStart: printed(distance, measured.fromStart),
    fromPrevious: printed(partial, measured.fromPrev),
    toFinish: printed(toFinish, measured.toFinish),
  }
}
