import type { Waypoint } from '../../model/types'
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

  get size(): number {
    return this.lats.length
  }

  follow(points: readonly Waypoint[]): void {
    const before = this.size
    const now = points.length
    const longest = Math.min(before, now)
    const { lats, lons } = this
    let head = 0
    while (head < longest && this.isAt(head, points[head]!)) head++
    if (head === before && head === now) return
    let tail = 0
    while (tail < longest - head && this.isAt(before - 1 - tail, points[now - 1 - tail]!)) tail++

    if (now !== before) {
      const keep = (old: Float64Array<ArrayBuffer>) => {
        const kept = new Float64Array(now)
        kept.set(old.subarray(0, head))
        kept.set(old.subarray(before - tail), now - tail)
        return kept
      }
      this.lats = keep(lats)
      this.lons = keep(lons)
      this.lengths = keep(this.lengths)
      this.bearings = keep(this.bearings)
    }
    for (let i = head; i < now - tail; i++) {
      this.lats[i] = points[i]!.lat
      this.lons[i] = points[i]!.lon
    }
    for (let i = Math.max(head, 1); i <= Math.min(now - tail, now - 1); i++) this.measureStretchTo(i)
    if (now) {
      this.lengths[0] = 0
      this.bearings[now - 1] = now > 1 ? this.bearings[now - 2]! : 0
    }
  }

  /** Kilometres along the track from one position to a later one. */
  lengthBetween(from: number, to: number): number {
    let length = 0
    for (let i = from + 1; i <= to; i++) length += this.lengths[i]!
    return length
  }

  /** Bearing of the stretch that leaves a point, -180 to 180 degrees. */
  headingOut(position: number): number {
    return this.bearings[position] ?? 0
  }

  /** Bearing of the stretch that arrives at a point; the first point is entered as it is left. */
  headingIn(position: number): number {
    return this.bearings[Math.max(position - 1, 0)] ?? 0
  }

  /** The heading as printed: whole degrees from 0 to 360, and -1 at the end of the track. */
  cap(position: number): number {
    return position === this.size - 1 ? -1 : wholeHeading(this.bearings[position]!)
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

  private isAt(position: number, point: Waypoint): boolean {
    return this.lats[position] === point.lat && this.lons[position] === point.lon
  }

  private measureStretchTo(position: number): void {
    this.lengths[position] = this.distanceBetween(position - 1, position)
    this.bearings[position - 1] = this.bearingBetween(position - 1, position)
  }
}

/** A bearing in whole degrees from 0 to 360; just short of north is 360. */
export function wholeHeading(bearing: number): number {
  return Math.round(bearing < 0 ? bearing + 360 : bearing)
}
