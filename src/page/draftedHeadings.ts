import type { Waypoint } from '@/model/types'
import type { ProgramStore } from '@/stores'
import { isSamePassage, passageAt, type Passage } from '@/utils/autoTulip/junction/passage'
import { reviewStatusOf } from '@/utils/autoTulip/review'

/**
 * Remembers how the route passed each waypoint when its tulip was drafted. An entry at the route's end has no
 * way out yet, and a point beside one may be moved: the draft then bars a road that the crew has to take.
 */
export class DraftedHeadings {
  private known = new Map<string, Passage>()

  constructor(private readonly store: ProgramStore) {}

  /** Takes the drafts of another roadbook for what its route is like. */
  reset(): void {
    this.known = new Map(this.drafts().map(({ t_uuid }) => [t_uuid, this.passageOf(t_uuid)]))
  }

  /** Takes note of a new draft, and of how the route passed when its roads were asked for. */
  note(t_uuid: string, passage: Passage): void {
    this.known.set(t_uuid, passage)
  }

  /** The drafts awaiting review that the route no longer passes as it did; they count as noted anew. */
  takeOutdated(): string[] {
    return this.drafts().flatMap((waypoint) => {
      const { t_uuid } = waypoint
      const before = this.known.get(t_uuid)
      if (!before || reviewStatusOf(waypoint) !== 'auto') return []
      const now = this.passageOf(t_uuid)
      if (isSamePassage(before, now)) return []
      this.known.set(t_uuid, now)
      return [t_uuid]
    })
  }

  private drafts(): Waypoint[] {
    const { revisions, roadbook } = this.store.state.roadbook
    return revisions.shown
      .map((index) => roadbook.waypoints[index]!)
      .filter((waypoint) => ['auto', 'approved'].includes(reviewStatusOf(waypoint) ?? ''))
  }

  private passageOf(t_uuid: string): Passage {
    const { revisions, roadbook } = this.store.state.roadbook
    return passageAt(roadbook.waypoints, revisions.indexOf(t_uuid))
  }
}
