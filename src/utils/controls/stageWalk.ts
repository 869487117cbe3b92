import type { Waypoint } from '@/model/types'
import type { EventType } from '@/types/itinerary'
import { isStageFinish, isStageStart, opensStage, opensZone, type ItineraryAction } from './actions'
import { mapStageParts } from './stageParts'
import { getWaypointActions } from './waypointActions'
import { hasRestartIcon } from './waypointIcons'

/** The waypoints that have a stage finish ahead before the next stage start. */
function closedByFinish(entries: readonly Waypoint[]): ReadonlySet<Waypoint> {
  const closed = new Set<Waypoint>()
  let finishesAhead = false
  for (const waypoint of entries.toReversed()) {
    if (finishesAhead) closed.add(waypoint)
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

/** Follows the stages along a route, for whoever numbers them and for whoever times them. */
export class StageWalk {
  /** Stage starts whose stage is run in parts. */
  readonly stagesWithParts: ReadonlySet<Waypoint>
  readonly partStartsAt: ReadonlySet<Waypoint>
  private readonly partEndsAt: ReadonlySet<Waypoint>
  private readonly closedByFinish: ReadonlySet<Waypoint>
  private isOpen = false

  constructor(waypoints: readonly Waypoint[], eventType: EventType) {
    // Not the track points, of which a route has a hundred to an entry.
    const entries = waypoints.filter(({ show }) => show !== false)
    const parts = mapStageParts(entries, eventType)
    const marked = (marks: readonly boolean[]) => new Set(entries.filter((_, index) => marks[index]))
    this.stagesWithParts = marked(parts.stagesWithParts)
    this.partStartsAt = marked(parts.partStartsAt)
    this.partEndsAt = marked(parts.partEndsAt)
    this.closedByFinish = closedByFinish(entries)
  }

  /** `primary` leads the rows. */
  pass(waypoint: Waypoint, primary: ItineraryAction): StageTurn {
    const wasOpen = this.isOpen
    const isOpen = isStageStart(primary) || (wasOpen && !isStageFinish(primary))
    const inserts = wasOpen && isOpen && !isStageStart(primary) ? this.insertedFinish(waypoint) : null
    const startsPart = isOpen && this.partStartsAt.has(waypoint)
    const staysOpen = isOpen && inserts !== 'stage finish'
    const restarts = !staysOpen && hasRestartIcon(waypoint) && !opensStage(getWaypointActions(waypoint))
    this.isOpen = staysOpen || restarts
    return { wasOpen, isOpen, inserts, startsPart, restarts }
  }

  private insertedFinish(waypoint: Waypoint): StageTurn['inserts'] {
    if (this.partEndsAt.has(waypoint)) return 'part finish'
    const isLeft = waypoint.t_ss && opensZone(getWaypointActions(waypoint))
    return isLeft && !this.closedByFinish.has(waypoint) ? 'stage finish' : null
  }
}
