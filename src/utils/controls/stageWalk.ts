import type { Waypoint } from '../../model/types'
import type { EventType } from '../../types/itinerary'
import type { ItineraryAction } from './actions'
import { mapStageParts, type StageParts } from './stageParts'
import { getWaypointActions } from './waypointActions'
import { hasRestartIcon } from './waypointIcons'

/** For each waypoint, whether a stage finish lies ahead before the next stage start. */
export function mapSectionsClosedByAss(waypoints: readonly Waypoint[]): boolean[] {
  const closed: boolean[] = new Array(waypoints.length)
  let finishesAhead = false
  for (let position = waypoints.length - 1; position >= 0; position--) {
    closed[position] = finishesAhead
    const waypoint = waypoints[position]!
    // What is left on a waypoint that was taken out of the roadbook finishes nothing.
    if (waypoint.show === false) continue
    const actions = getWaypointActions(waypoint)
    if (actions.includes('OpenSS')) finishesAhead = false
    if (actions.includes('CloseSS')) finishesAhead = true
  }
  return closed
}

/** What becomes of the stage at a waypoint, in this order. */
export interface StageTurn {
  wasOpen: boolean
  /** After the waypoint's own stage start or finish. */
  isOpen: boolean
  /** What ends here without a finish of its own: at a neutralisation or a transfer. */
  inserts: 'stage finish' | 'part finish' | null
  /** The next part of the stage starts. */
  startsPart: boolean
  /** A stage opens at a restart. */
  restarts: boolean
}

export const isStageStart = (action: ItineraryAction): boolean =>
  action === 'OpenSS' || action === 'OpenPrologue'
export const isStageFinish = (action: ItineraryAction): boolean =>
  action === 'CloseSS' || action === 'ClosePrologue'

/** Follows the stages along a route, for whoever numbers them and for whoever times them. */
export class StageWalk {
  readonly parts: StageParts
  private readonly closedByAss: readonly boolean[]
  private isOpen = false

  constructor(waypoints: readonly Waypoint[], eventType: EventType) {
    this.parts = mapStageParts(waypoints, eventType)
    this.closedByAss = mapSectionsClosedByAss(waypoints)
  }

  /** `primary` leads the waypoint's rows. */
  pass(waypoint: Waypoint, position: number, primary: ItineraryAction): StageTurn {
    const wasOpen = this.isOpen
    const isOpen = isStageStart(primary) || (wasOpen && !isStageFinish(primary))
    const inserts = isOpen && waypoint.t_ss ? this.insertedFinish(position, primary) : null
    const startsPart =
      isOpen &&
      this.parts.partStartsAt[position] === true &&
      getWaypointActions(waypoint).includes('CloseNeutralization')
    const staysOpen = isOpen && inserts !== 'stage finish'
    const restarts = !staysOpen && hasRestartIcon(waypoint)
    this.isOpen = staysOpen || restarts
    return { wasOpen, isOpen, inserts, startsPart, restarts }
  }

  private insertedFinish(position: number, primary: ItineraryAction): StageTurn['inserts'] {
    if (primary === 'OpenTransfer') return 'stage finish'
    if (primary !== 'OpenNeutralization') return null
    if (this.parts.partEndsAt[position]) return 'part finish'
    return this.closedByAss[position] ? null : 'stage finish'
  }
}
