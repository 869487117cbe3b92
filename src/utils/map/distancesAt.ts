import type { LatLng, Route } from '@/model/types'
import { unitShort } from '../route/distanceTexts'
import { printedAhead, printedPartial } from '../route/printedPartial'
import { getFormattedDistances } from '../route/trackDistance/formatDistances'
import { calculateTrackDistances } from '../route/trackDistance/trackDistances'

export interface DistancesAt {
  fromStart: string
  fromPrevious: string
  toFinish: string
}

/** How far along the track a place lies. On an entry of the roadbook, at this position, the figures are those that it prints. */
export function distancesAt(route: Route, place: LatLng, entry = -1): DistancesAt {
  const { units } = route.settings
  const measured = getFormattedDistances(calculateTrackDistances(place, route.waypoints), units)
  const printed = (figure: number | undefined, otherwise: string) =>
    figure === undefined ? otherwise : `${figure.toFixed(2)} ${unitShort(units)}`
  const waypoint = route.waypoints[entry]
  const { t_distance, t_partialDistance, t_ssDistanceCountdown } = waypoint ?? {}
  const ahead = t_ssDistanceCountdown ?? lengthBehind(route, entry)
  return {
    fromStart: printed(t_distance, measured.fromStart),
    fromPrevious: printed(printedPartial(t_distance, t_partialDistance), measured.fromPrev),
    toFinish: printed(printedAhead(waypoint, ahead), measured.toFinish),
  }
}

/** Of all legs from an entry on: printed distances begin anew at resets and sections. */
function lengthBehind({ waypoints }: Route, entry: number): number | undefined {
  if (waypoints[entry]?.t_distance === undefined) return undefined
  const later = waypoints.slice(entry + 1).filter(({ show }) => show)
  return later.reduce((length, { t_deltaDistance = 0 }) => length + t_deltaDistance, 0)
}
