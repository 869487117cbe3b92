/*
 * Turns a gravel change of one row into at most three waypoint edits, gathered as pairs of index
 * and fields for editWaypointsCommand. Hidden rows are passed over, so the line joins up across
 * them.
 */
import type { GravelLine, Waypoint } from '../../model/types'
import type { Command } from './command'
import { editWaypointsCommand } from './editWaypoints'

/**
 * Gives -1 or the list's length when no shown row is left on that side; callers must check the
 * entry.
 */
function nearestShown(waypoints: readonly Waypoint[], index: number, step: 1 | -1): number {
  let at = index + step
  while (waypoints[at] && !waypoints[at]!.show) at += step
  return at
}

/** Sets a row's gravel column; the rows above and below go on from it. */
export function toggleGravelCommand({ wpId, gravel }: { wpId: number; gravel: GravelLine }): Command {
  return editWaypointsCommand((waypoints) => {
    const changed: [number, Partial<Waypoint>][] = []
    if (!waypoints[wpId]) return changed
    const set = (index: number, gravelLine: GravelLine) => changed.push([index, { gravelLine }])
    const lineAt = (index: number): GravelLine => ({ top: 0, bottom: 0, ...waypoints[index]?.gravelLine })

    set(wpId, { ...gravel })
    const above = nearestShown(waypoints, wpId, -1)
    // Only the end that touches the changed row is replaced.
    if (waypoints[above] && lineAt(above).bottom !== gravel.top)
      set(above, { ...lineAt(above), bottom: gravel.top })
    const below = nearestShown(waypoints, wpId, 1)
    if (waypoints[below] && lineAt(below).top !== gravel.bottom)
      set(below, { ...lineAt(below), top: gravel.bottom })
    return changed
  })
}
