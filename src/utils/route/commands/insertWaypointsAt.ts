import type { OldEtSlot, Waypoint } from '@/model/types'
import { copySharing } from '@/utils/data/copySharing'
import type { Command } from './command'
import { completeWaypoint, renewIdentities } from './identities'
import { insertionCommand } from './insertion'

/** Inserts copies of waypoints at a position: as new points, each with an identity of its own. */
export function insertWaypointsAtCommand(given: readonly Waypoint[], index: number): Command {
  return insertionCommand(() => {
    const points = copySharing(given).map(completeWaypoint)
    const copied = new Set(points.map(({ t_uuid }) => t_uuid))
    // An old marker slot measures to a point of its own route only.
    const keep = (slot?: OldEtSlot) => (slot?.trackPointId && !copied.has(slot.trackPointId) ? {} : slot)
    for (const point of points) {
      point.t_ordinal = undefined
      point.etFirstDistanceCapIcon = keep(point.etFirstDistanceCapIcon)
      point.etSecondDistanceCapIcon = keep(point.etSecondDistanceCapIcon)
    }
    renewIdentities(points, copied)
    return { index, waypoints: points }
  })
}
