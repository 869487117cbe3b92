import type { Waypoint } from '@/model/types'

/** A waypoint remembered over time: found by its identity, wherever the list has moved it. */
export class WaypointPlace {
  private uuid?: string

  constructor(private index: number) {}

  /** Its position, or -1. */
  in(waypoints: readonly Waypoint[]): number {
    const here = waypoints[this.index]
    if (this.uuid === undefined) this.uuid = here?.t_uuid
    else if (here?.t_uuid !== this.uuid)
      this.index = waypoints.findIndex(({ t_uuid }) => t_uuid === this.uuid)
    return this.uuid === undefined ? -1 : this.index
  }
}

/** A recording clears no more than the last metres. */
const POINTS_AT_END = 1000

/**
 * The end of the route as it is now, remembered over time: a recording goes on behind it, and may clear track points
 * before it.
 */
export class RouteEnd {
  private readonly last: ReadonlySet<string>

  constructor(waypoints: readonly Waypoint[]) {
    this.last = new Set(waypoints.slice(-POINTS_AT_END).map(({ t_uuid }) => t_uuid))
  }

  /** The position behind it. */
  in(waypoints: readonly Waypoint[]): number {
    return waypoints.findLastIndex(({ t_uuid }) => this.last.has(t_uuid)) + 1
  }
}

/** A `waypointid` is the position. It says nothing about the waypoint, so the records stay the same ones. */
export function renumber(waypoints: readonly Waypoint[], from = 0): void {
  for (let i = from; i < waypoints.length; i++) {
    const waypoint = waypoints[i]!
    if (waypoint.waypointid !== i) waypoint.waypointid = i
  }
}
