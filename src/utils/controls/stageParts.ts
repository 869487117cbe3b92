import type { Waypoint } from '@/model/types'
import type { EventType } from '@/types/itinerary'
import { closesStage, closesZone, opensStage, opensZone } from './actions'
import { getWaypointActions } from './waypointActions'
import { hasRestartIcon } from './waypointIcons'

/** Where selective sections are cut into parts by neutralisations and transfers: lists with an entry for each waypoint. */
export interface StageParts {
  /** Where a part ends: the start of a zone. */
  partEndsAt: boolean[]
  /** Where the next part starts: the end of that zone. */
  partStartsAt: boolean[]
  /** Starts of stages that are run in parts. */
  stagesWithParts: boolean[]
}

/** Only cross-country stages are run in parts, and only one that closes has any. */
export function mapStageParts(waypoints: readonly Waypoint[] = [], eventType: EventType): StageParts {
  const nowhere = () => new Array<boolean>(waypoints.length).fill(false)
  const parts: StageParts = { partEndsAt: nowhere(), partStartsAt: nowhere(), stagesWithParts: nowhere() }
  if (eventType !== 'CrossCountry') return parts

  let stage: number | null = null
  let zoneFrom: number | null = null
  let zones: { from: number; to: number }[] = []
  waypoints.forEach((waypoint, position) => {
    if (waypoint.show === false) return
    const actions = getWaypointActions(waypoint)
    if (stage !== null) {
      // Where one zone ends and another starts, crews stay out of the race.
      const goesOn = zoneFrom !== null && opensZone(actions)
      if (opensZone(actions)) zoneFrom ??= position
      if (zoneFrom !== null && closesZone(actions) && !goesOn) {
        if (!hasRestartIcon(waypoint) && !closesStage(actions)) zones.push({ from: zoneFrom, to: position })
        zoneFrom = null
      }
      if (closesStage(actions)) {
        if (zones.length) parts.stagesWithParts[stage] = true
        for (const { from, to } of zones) {
          parts.partEndsAt[from] = true
          parts.partStartsAt[to] = true
        }
        stage = null
      }
    }
    if (!opensStage(actions)) return
    stage = position
    zoneFrom = null
    zones = []
  })
  return parts
}
