/*
 * Turns the points of a ruler into printed texts, one set for each leg, with a total that grows
 * from leg to leg.
 */
import { KM_PER_MILE } from '@/constants'
import type { LatLng, Units } from '@/model/types'
import { greatCircleDistance, initialBearing, ROADBOOK_EARTH_RADIUS_KM } from '../route/track/greatCircle'

/** What stands at the end of a measured leg. */
export interface RulerFigures {
  total: string
  leg: string
  bearing: string
}

const lengthOf = (from: LatLng, to: LatLng): number =>
  greatCircleDistance(from.lat, from.lng, to.lat, to.lng, ROADBOOK_EARTH_RADIUS_KM)

/** The figures at each point from the second on. */
export function rulerFigures(points: readonly LatLng[], units: Units): RulerFigures[] {
  let total = 0
  return points.slice(1).map((to, index) => {
    // The slice dropped the first point, so the same index in the full list is the point before.
    const from = points[index]!
    const leg = lengthOf(from, to)
    // Summed unrounded, so printed legs may differ from the printed total in the last digit.
    total += leg
    // Adding 360 lifts negative bearings, and the remainder after rounding turns 359.6 into 0, not
    // 360.
    const degrees = Math.round(initialBearing(from.lat, from.lng, to.lat, to.lng) + 360) % 360
    const bearing = `${degrees}°`
    if (units !== 'statute') return { total: `${total.toFixed(2)} km`, leg: `${leg.toFixed(2)} km`, bearing }
    const miles = (km: number) => `${(km / KM_PER_MILE).toFixed(2)} mi`
    return { total: ` (${miles(total)})`, leg: miles(leg), bearing }
  })
}
