import type { Route, Waypoint } from '@/model/types'
import { changedStretch, followStretch, remembered } from '../track/changedStretch'
import { MeasuredTrack } from '../track/measuredTrack'
import { TrackPoints } from './trackPoints'

/** What a recalculation knows of the route from the one before, so that it looks only at what has changed. */
export class RouteMemory {
  readonly track = new MeasuredTrack()
  readonly trackPoints = new TrackPoints()
  private points: Waypoint[] = []
  /** The points as the last recalculation left them. */
  private known: Waypoint[] = []
  private shown = new Uint8Array(0)

  follow(points: Waypoint[]): void {
    const stretch = changedStretch(this.known, points)
    this.points = points
    if (stretch.shift !== 0) this.known = remembered(this.known, points)
    else for (let i = stretch.from; i < stretch.to; i++) this.known[i] = points[i]!
    this.track.follow(points, stretch)
    this.trackPoints.follow(stretch)
    this.shown = followStretch(this.shown, stretch)
    for (let i = stretch.from; i < stretch.to; i++) this.shown[i] = points[i]!.show ? 1 : 0
    // A track always begins with an entry, whatever its first point says: the recalculation will show it.
    this.shown[0] = 1
  }

  /** Positions of the roadbook entries. */
  get entries(): number[] {
    const positions: number[] = []
    for (let i = 0; i < this.shown.length; i++) if (this.shown[i]) positions.push(i)
    return positions
  }

  /** Puts a changed copy into the route. */
  replace(position: number, waypoint: Waypoint): void {
    this.points[position] = this.known[position] = waypoint
  }
}

const memories = new WeakMap<Route, RouteMemory>()

/** The stretches between the route's points, as the last recalculation measured them. */
export const measuredTrack = (route: Route): MeasuredTrack | undefined => memories.get(route)?.track

/**
 * Runs a recalculation with what the one before has left. One that fails leaves nothing behind, so that the
 * next looks at everything.
 */
export function withMemory<T>(route: Route, recalculate: (memory: RouteMemory) => T): T {
  const memory = memories.get(route) ?? new RouteMemory()
  memories.delete(route)
  const result = recalculate(memory)
  memories.set(route, memory)
  return result
}
