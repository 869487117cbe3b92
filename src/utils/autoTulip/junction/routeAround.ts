import type { Point } from '@/model/elements'
import type { Position } from '@/utils/route/track/greatCircle'
import { normalizeBearing } from '../bearings'
import { northUpMeters } from '../roads/northUp'
import { bearingAfter, distanceBetween } from './paths'

/** As far as a tulip shows a road. */
export const REACH_METERS = 60
/** Enough to come out of the largest roundabout. */
const ROUTE_METERS = 1100
/** Recorded points may lie a metre apart, and tell no direction by themselves. */
const DIRECTION_METERS = 15

/** The route at a waypoint, in metres from it with north up. Both parts begin at the waypoint. */
export interface RouteAround {
  /** Back along the way on which one arrives; only the waypoint at the route's start. */
  before: Point[]
  after: Point[]
  /** The direction of travel on arrival. */
  entryBearing: number
  exitBearing: number
}

export function routeAround(points: readonly Position[], index: number, reach = ROUTE_METERS): RouteAround {
  const here = points[index]!
  const outwards = (step: 1 | -1): Point[] => {
    const path: Point[] = [{ x: 0, y: 0 }]
    let length = 0
    for (let i = index + step; points[i] && length < reach; i += step) {
      path.push(northUpMeters(points[i]!, here))
      length += distanceBetween(path.at(-2)!, path.at(-1)!)
    }
    return path
  }
  const [before, after] = [outwards(-1), outwards(1)]
  return { before, after, ...bearingsOf(before, after) }
}

/** Of a route that only begins or ends here, one end stands for both. */
export function bearingsOf(before: readonly Point[], after: readonly Point[]) {
  const back = bearingAfter(before, DIRECTION_METERS)
  const out = bearingAfter(after, DIRECTION_METERS)
  const arrival = back === undefined ? undefined : normalizeBearing(back + 180)
  return { entryBearing: arrival ?? out ?? 0, exitBearing: out ?? arrival ?? 0 }
}
