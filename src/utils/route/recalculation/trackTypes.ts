import { inheritNoTrackType, inheritTrackType } from '@/model/trackTypes'
import type { Route, Waypoint } from '@/model/types'
import { changedStretch, remembered } from '../track/changedStretch'

/** The points of a route as the last run left them. */
const settled = new WeakMap<Route, Waypoint[]>()

/** Carries the road type of the track from each point to the next. */
export function recalculateTrackTypes(route: Route): void {
  const { waypoints } = route
  const before = settled.get(route) ?? []
  const { from, to, shift } = changedStretch(before, waypoints)
  if (from >= to && shift === 0) return

  // Within the stretch most points still follow the same one; the last to look at is the one after it.
  const isKnown = (i: number): boolean => {
    const old = before[i - shift]
    return old !== undefined && old === waypoints[i] && before[i - 1 - shift] === waypoints[i - 1]
  }
  if (from === 0 && waypoints[0]) waypoints[0] = inheritNoTrackType(waypoints[0])
  for (let i = Math.max(from, 1); i < waypoints.length; i++) {
    if (isKnown(i)) {
      if (i > to) break
      continue
    }
    const waypoint = waypoints[i]!
    const typed = inheritTrackType(waypoint, waypoints[i - 1]!)
    if (typed !== waypoint) waypoints[i] = typed
  }
  settled.set(route, remembered(before, waypoints))
}
