import type { Waypoint } from '@/model/types'
import { closesStage, opensStage } from '@/utils/controls/actions'
import { getWaypointActions } from '@/utils/controls/waypointActions'
import { collectWaypointIcons } from '@/utils/controls/waypointIcons'

/** The durations that finish flags state, in seconds, by the `t_uuid` of the stage's start. */
export function mapSectionTimes(waypoints: readonly Waypoint[]): Map<string, number> {
  const times = new Map<string, number>()
  let start: string | null = null
  for (const waypoint of waypoints) {
    if (waypoint.show === false) continue
    const actions = getWaypointActions(waypoint)
    // A finish where a neutralisation starts is no action of its own, but its flag states the time.
    const minutes = collectWaypointIcons(waypoint)
      .map(({ options }) => options?.stageTime)
      .find((time) => typeof time === 'number' && time > 0)
    if (start && minutes) times.set(start, minutes * 60)
    if (minutes || closesStage(actions)) start = null
    if (opensStage(actions)) start = waypoint.t_uuid
  }
  return times
}
