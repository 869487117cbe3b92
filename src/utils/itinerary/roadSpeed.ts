import type { Waypoint } from '@/model/types'
import { opensStage } from '../controls/actions'
import { getWaypointActions } from '../controls/waypointActions'
import { hasRestartIcon } from '../controls/waypointIcons'

const startsStage = (waypoint: Waypoint): boolean =>
  opensStage(getWaypointActions(waypoint)) || hasRestartIcon(waypoint)

/** The average speed that was set for the road after a waypoint. */
export function roadSpeedOf(waypoint: Waypoint): number | null {
  const kept = startsStage(waypoint) ? null : waypoint.safetyData?.dssCustomSpeed
  return kept ?? waypoint.t_stageSpeed ?? null
}

/**
 * Sets it. The file has one speed to a waypoint, which is the stage's where one starts: there the road's lasts
 * only as long as the roadbook is open.
 */
export function withRoadSpeed(waypoint: Waypoint, speed: number | undefined): Partial<Waypoint> {
  if (startsStage(waypoint)) return { t_stageSpeed: speed }
  return { t_stageSpeed: undefined, safetyData: { ...waypoint.safetyData, dssCustomSpeed: speed } }
}

/** The average speed that was set for a stage that starts at a waypoint. */
export const stageSpeedOf = ({ safetyData }: Waypoint): number | null => safetyData?.dssCustomSpeed ?? null

/** The average speed in force from this very waypoint on, or null where it only inherits one. */
export function ownStageSpeed(waypoint: Waypoint): number | null {
  if (waypoint.show === false) return null
  return [stageSpeedOf(waypoint), waypoint.t_stageSpeed].find((speed) => (speed ?? 0) > 0) ?? null
}
