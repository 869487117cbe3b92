import type { Waypoint } from '@/model/types'
import { opensStage } from '../controls/actions'
import { getWaypointActions } from '../controls/waypointActions'

const startsStage = (waypoint: Waypoint): boolean => opensStage(getWaypointActions(waypoint))

/** The average speed that was set for the road after a waypoint. */
export function roadSpeedOf(waypoint: Waypoint): number | null {
  const kept = startsStage(waypoint) ? null : waypoint.safetyData?.dssCustomSpeed
  return waypoint.t_stageSpeed ?? kept ?? null
}

/**
 * Sets it. The file has one speed to a waypoint, which is the stage's where one starts: there the road's lasts
 * only as long as the roadbook is open.
 */
export function withRoadSpeed(waypoint: Waypoint, speed: number | undefined): Partial<Waypoint> {
  if (startsStage(waypoint)) return { t_stageSpeed: speed }
  return { t_stageSpeed: speed, safetyData: { ...waypoint.safetyData, dssCustomSpeed: speed } }
}
