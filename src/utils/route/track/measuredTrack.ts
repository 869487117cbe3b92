import type { Waypoint } from '@/model/types'
import { followStretch, type ChangedStretch } from './changedStretch'
import { greatCircleDistance, initialBearing, ROADBOOK_EARTH_RADIUS_KM } from './greatCircle'

/**
 * The stretches between neighbouring points. Most edits move few points or none, so what was measured
 * before stays, also when points were put in or taken out in front of it.
 */
export class MeasuredTrack {
  private lats = new Float64Array(0)
  private lons = new Float64Array(0)
  /** Kilometres from the point before; 0 at the first. */
  private lengths = new Float64Array(0)
  /** Degrees from -180 to 180 towards the next point; at the last one the heading of arrival. */
  private bearings = new Float64Array(0)
  /** The same in whole degrees from 0 to 360. */
  private headings = new Int16Array(0)

  get size(): number {
    return this.lats.length
  }

  /** Measures what has changed among the points since the last time. */
  follow(points: readonly Waypoint[], stretch: ChangedStretch): void {
    const { from, to, shift } = stretch
    if (from >= to && shift === 0) return
    this.lats = followStretch(this.lats, stretch)
    this.lons = followStretch(this.lons, stretch)
    this.lengths = followStretch(this.lengths, stretch)
    this.bearings = followStretch(this.bearings, stretch)
    this.headings = followStretch(this.headings, stretch)

    // Where points have come or gone, those of the stretch are new ones here, and so is the way out of it.
    let hasMoved = shift !== 0
    for (let i = from; i < to; i++) {
      const { lat, lon } = points[i]!
      const moves = shift !== 0 || this.lats[i] !== lat || this.lons[i] !== lon
      this.lats[i] = lat
      this.lons[i] = lon
      if (moves || hasMoved) this.measureStretchTo(i)
      hasMoved = moves
    }
    if (hasMoved) this.measureStretchTo(to)
    const last = this.size - 1
    if (last < 0) return
    this.bearings[last] = 0
    this.bearings[last] = this.headingIn(last)
  }

  /** Kilometres from the point before. */
  lengthTo(position: number): number {
    return this.lengths[position]!
  }

  /** Kilometres along the track from one position to a later one. */
  lengthBetween(from: number, to: number): number {
    let length = 0
    for (let i = from + 1; i <= to; i++) length += this.lengths[i]!
    return length
  }

  /** Bearing of the stretch that leaves a point, -180 to 180 degrees. */
  headingOut(position: number): number {
    return this.bearings[this.leavesFrom(position)] ?? 0
  }

  /** Bearing of the stretch that arrives at a point; the first point is entered as it is left. */
  headingIn(position: number): number {
    let from = position - 1
    while (from >= 0 && this.lengths[from + 1] === 0) from--
    return from < 0 ? this.headingOut(position) : this.bearings[from]!
  }

  /** The heading as printed: whole degrees from 0 to 360, and -1 at the end of the track. */
  cap(position: number): number {
    const from = this.leavesFrom(position)
    return from === this.size - 1 ? -1 : this.headings[from]!
  }

  /** Of several points at one place, such as two controls, only the last one has a way out. */
  private leavesFrom(position: number): number {
    let last = position
    while (this.lengths[last + 1] === 0) last++
    return last
  }

  bearingBetween(from: number, to: number): number {
    return initialBearing(this.lats[from]!, this.lons[from]!, this.lats[to]!, this.lons[to]!)
  }

  /** Kilometres as the crow flies. */
  distanceBetween(from: number, to: number): number {
    return greatCircleDistance(
      this.lats[from]!,
      this.lons[from]!,
      this.lats[to]!,
      this.lons[to]!,
      ROADBOOK_EARTH_RADIUS_KM,
    )
  }

  private measureStretchTo(position: number): void {
    if (position >= this.size) return
    if (position === 0) {
      this.lengths[0] = 0
      return
    }
    this.lengths[position] = this.distanceBetween(position - 1, position)
    const bearing = this.bearingBetween(position - 1, position)
    this.bearings[position - 1] = bearing
    this.headings[position - 1] = wholeHeading(bearing)
  }
}

/** A bearing in whole degrees from 0 to 360; just short of north is 360. */
export function wholeHeading(bearing: number): number {
  return Math.round(bearing < 0 ? bearing + 360 : bearing)
}
