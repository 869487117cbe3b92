import type { Route } from '../../model/types'
import type { Recalculation, RecalculationContext } from './context'

/**
 * Works out everything derived from the route and puts changed copies of records into
 * `route.waypoints`; a record whose derived fields stay the same is left alone. One run settles the
 * route: a second one changes nothing.
 */
export function recalculateDistances(_route: Route, _context: RecalculationContext): Recalculation {
  return { fuelRange: 0, findings: [] }
}

/** Carries the road type of the track from each point to the next. */
export function recalculateTrackTypes(_route: Route): void {}

/** Renews the warnings about fields of the day, after an edit of one of them. */
export function refreshDayFieldWarnings(_route: Route, _context: RecalculationContext): void {}
