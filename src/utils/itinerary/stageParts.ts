import type { Waypoint } from '../../model/types'
import type { EventType } from '../../types/itinerary'
import { closesStage, opensStage } from './actions'
import { getWaypointActions } from './waypointActions'
import { hasRestartIcon } from './waypointIcons'

/** Where selective sections are cut into parts by neutralisations, as positions in the list of waypoints. */
export interface StageParts {
  /** Starts of stages that are run in parts. */
  stagesWithParts: ReadonlySet<number>
  /** Where a part ends: the start of a neutralisation. */
  partEndsAt: ReadonlySet<number>
  /** Where the next part starts: the end of that neutralisation. */
  partStartsAt: ReadonlySet<number>
}

/** Only cross-country stages are run in parts, and only one that closes has any. */
export function mapStageParts(waypoints: readonly Waypoint[], eventType: EventType): StageParts {
  const stagesWithParts = new Set<number>()
  const partEndsAt = new Set<number>()
  const partStartsAt = new Set<number>()
  const parts = { stagesWithParts, partEndsAt, partStartsAt }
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
    if (neutralisations.length) stagesWithParts.add(stage)
    for (const { from, to } of neutralisations) {
      partEndsAt.add(from)
      partStartsAt.add(to)
    }
    stage = neutralisedFrom = null
    neutralisations = []
  })
  return parts
}
