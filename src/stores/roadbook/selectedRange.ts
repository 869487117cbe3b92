import type { Waypoint } from '@/model/types'
import type { RoadbookState } from './types'

/** The selected waypoint, or all from it to the other end of a range. */
export function selectedRange({ roadbook, selectedWptId, multiSelectEnd }: RoadbookState): Waypoint[] {
  if (selectedWptId < 0) return []
  const end = multiSelectEnd < 0 ? selectedWptId : multiSelectEnd
  return roadbook.waypoints.slice(Math.min(selectedWptId, end), Math.max(selectedWptId, end) + 1)
}
