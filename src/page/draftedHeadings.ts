import type { Waypoint } from '@/model/types'
import type { ProgramStore } from '@/stores'
import { angularDiff } from '@/utils/autoTulip/bearings'
import { routeAround } from '@/utils/autoTulip/junction/routeAround'
import { reviewStatusOf } from '@/utils/autoTulip/review'

/** A smaller change shows in no tulip. */
const LEAST_TURN_DEG = 15

interface Passage {
  lat: number
  lon: number
  bearings: readonly [entry: number, exit: number]
}

const differs = (before: Passage, now: Passage): boolean =>
  before.lat !== now.lat ||
  before.lon !== now.lon ||
  before.bearings.some((bearing, i) => angularDiff(bearing, now.bearings[i]!) > LEAST_TURN_DEG)

/**
 * Remembers how the route passed each waypoint when its tulip was drafted. An entry at the route's end has no
 * way out yet, and a point beside one may be moved: the draft then bars a road that the crew has to take.
 */
export class DraftedHeadings {
  private known = new Map<string, Passage>()

  constructor(private readonly store: ProgramStore) {}

  /** Takes note of drafts that are new. */
  note(): void {
    const now = new Map(this.drafts().map((waypoint) => [waypoint.t_uuid, this.passageOf(waypoint)]))
    for (const [uuid, passage] of this.known) if (now.has(uuid)) now.set(uuid, passage)
    this.known = now
  }

  /** The drafts awaiting review that the route no longer passes as it did; they count as noted anew. */
  takeOutdated(): string[] {
    return this.drafts().flatMap((waypoint) => {
      const before = this.known.get(waypoint.t_uuid)
      if (!before || reviewStatusOf(waypoint) !== 'auto') return []
      const now = this.passageOf(waypoint)
      if (!differs(before, now)) return []
      this.known.set(waypoint.t_uuid, now)
      return [waypoint.t_uuid]
    })
  }

  private drafts(): Waypoint[] {
    const { revisions, roadbook } = this.store.state.roadbook
    return revisions.shown
      .map((index) => roadbook.waypoints[index]!)
      .filter((waypoint) => ['auto', 'approved'].includes(reviewStatusOf(waypoint) ?? ''))
  }

  private passageOf({ t_uuid, lat, lon }: Waypoint): Passage {
    const { revisions, roadbook } = this.store.state.roadbook
    const { entryBearing, exitBearing } = routeAround(roadbook.waypoints, revisions.indexOf(t_uuid), 50)
    return { lat, lon, bearings: [entryBearing, exitBearing] }
  }
}
