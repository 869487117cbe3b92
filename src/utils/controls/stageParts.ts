import type { Waypoint } from '@/model/types'
import type { EventType } from '@/types/itinerary'
import { closesStage, opensStage } from './actions'
import { getWaypointActions } from './waypointActions'
import { hasRestartIcon } from './waypointIcons'

/** Where selective sections are cut into parts by neutralisations: lists with an entry for each waypoint. */
export interface StageParts {
  /** Where a part ends: the start of a neutralisation. */
  partEndsAt: boolean[]
  /** Where the next part starts: the end of that neutralisation. */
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
  let neutralisedFrom: number | null = null
  let neutralisations: { from: number; to: number }[] = []
  waypoints.forEach((waypoint, position) => {
    if (waypoint.show === false) return
    const actions = getWaypointActions(waypoint)
    if (opensStage(actions)) {
      stage = position
      neutralisedFrom = null
      neutralisations = []
      return
    }
    if (stage === null) return
    if (neutralisedFrom === null && actions.includes('OpenNeutralization')) neutralisedFrom = position
    if (neutralisedFrom !== null && actions.includes('CloseNeutralization')) {
      if (!hasRestartIcon(waypoint)) neutralisations.push({ from: neutralisedFrom, to: position })
      neutralisedFrom = null
    }
    if (!closesStage(actions)) return
    if (neutralisations.length) parts.stagesWithParts[stage] = true
    for (const { from, to } of neutralisations) {
      parts.partEndsAt[from] = true
      parts.partStartsAt[to] = true
    }
    stage = neutralisedFrom = null
    neutralisations = []
  })
  return parts
}
