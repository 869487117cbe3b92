import type { Position } from '@/utils/route/track/greatCircle'
import { angularDiff } from '../bearings'
import { routeAround } from './routeAround'

/** A smaller change shows in no tulip. */
const LEAST_TURN_DEG = 15
/** So much of the route tells its directions at a waypoint. */
const ROUTE_METERS = 50

/** How the route passes a waypoint: a draft holds only as long as that. */
export interface Passage {
  lat: number
  lon: number
  bearings: readonly [entry: number, exit: number]
}

export function passageAt(points: readonly Position[], index: number): Passage {
  const { lat, lon } = points[index]!
  const { entryBearing, exitBearing } = routeAround(points, index, ROUTE_METERS)
  return { lat, lon, bearings: [entryBearing, exitBearing] }
}

export const isSamePassage = (before: Passage, now: Passage): boolean =>
  before.lat === now.lat &&
  before.lon === now.lon &&
  before.bearings.every((bearing, i) => angularDiff(bearing, now.bearings[i]!) <= LEAST_TURN_DEG)
