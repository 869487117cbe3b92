import { markRaw, shallowRef, type ShallowRef } from 'vue'
import type { Route, Waypoint } from '@/model/types'
import { changedStretch, remembered } from '@/utils/route/track/changedStretch'

/**
 * What views depend on instead of the route itself, which is plain data. Every edit puts changed
 * copies of records into the route; `follow` finds them by identity, so no edit can forget to tell.
 */
export class RouteRevisions {
  private readonly routeRevision = shallowRef(0)
  private readonly settingsRevision = shallowRef(0)
  private readonly waypointsRevision = shallowRef(0)
  private readonly geometryRevision = shallowRef(0)
  private readonly orderRevision = shallowRef(0)
  private readonly waypointRevisions = new Map<string, ShallowRef<number>>()

  private seen: Waypoint[] = []
  private seenFields: Partial<Route> = {}
  private entryPositions: Map<string, number> | null = null
  private positions: Map<string, number> | null = null
  private shownPositions: number[] | null = null

  constructor() {
    markRaw(this)
  }

  /** Rises with every change of the route. */
  get route(): number {
    return this.routeRevision.value
  }

  /** Rises when the roadbook's settings change. */
  get settings(): number {
    return this.settingsRevision.value
  }

  /** Rises when any point is added, removed or has another record. */
  get waypoints(): number {
    return this.waypointsRevision.value
  }

  /** Rises when a point is added, removed or moved, or when one becomes or ceases to be a roadbook entry. */
  get geometry(): number {
    return this.geometryRevision.value
  }

  /** Rises when the list of points, or of roadbook entries, is another one. */
  get order(): number {
    return this.orderRevision.value
  }

  /** Rises when this waypoint's record is replaced. */
  waypoint(uuid: string): number {
    let revision = this.waypointRevisions.get(uuid)
    if (!revision) this.waypointRevisions.set(uuid, (revision = shallowRef(0)))
    return revision.value
  }

  /** Position of a waypoint in the route, or -1. */
  indexOf(uuid: string): number {
    const { shown, seen } = this
    // Mostly it is an entry that is looked for, and an edit may be followed by hundreds of them.
    this.entryPositions ??= new Map(shown.map((index) => [seen[index]!.t_uuid, index]))
    const entry = this.entryPositions.get(uuid)
    if (entry !== undefined) return entry
    this.positions ??= new Map(seen.map((waypoint, index) => [waypoint.t_uuid, index]))
    return this.positions.get(uuid) ?? -1
  }

  /** Positions of the roadbook entries, in order. */
  get shown(): readonly number[] {
    void this.order
    this.shownPositions ??= this.seen.flatMap((waypoint, index) => (waypoint.show ? [index] : []))
    return this.shownPositions
  }

  /** Compares the route with what it was and raises the revisions of what differs. */
  follow(route: Route): void {
    const now = route.waypoints
    const before = this.seen
    const { from, to, shift } = changedStretch(before, now)

    let order = shift !== 0
    let moved = order
    for (let i = from; i < to; i++) {
      const waypoint = now[i]!
      const old = before[i]
      if (waypoint === old) continue
      const revision = this.waypointRevisions.get(waypoint.t_uuid)
      if (revision) revision.value++
      if (!old || old.t_uuid !== waypoint.t_uuid || old.show !== waypoint.show) order = moved = true
      else if (old.lat !== waypoint.lat || old.lon !== waypoint.lon) moved = true
    }

    const changed = order || from < to
    if (changed) {
      this.seen = remembered(before, now)
      this.waypointsRevision.value++
    }
    if (order) {
      this.positions = null
      this.entryPositions = null
      this.shownPositions = null
      this.orderRevision.value++
    }
    if (moved) this.geometryRevision.value++
    if (route.settings !== this.seenFields.settings) this.settingsRevision.value++
    if (this.fieldsChanged(route) || changed) this.routeRevision.value++
  }

  private fieldsChanged(route: Route): boolean {
    const before = this.seenFields
    const keys = Object.keys(route) as (keyof Route)[]
    const changed =
      keys.length !== Object.keys(before).length || keys.some((key) => route[key] !== before[key])
    if (changed) this.seenFields = { ...route }
    return changed
  }
}
