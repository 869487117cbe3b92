import type { Waypoint } from '@/model/types'

/** The place of the next roadbook entry behind or before a point; -1 where there is none. */
export function neighbourEntry(waypoints: readonly Waypoint[], from: number, step: 1 | -1): number {
  let index = from + step
  while (waypoints[index] && !waypoints[index]!.show) index += step
  return waypoints[index] ? index : -1
}
