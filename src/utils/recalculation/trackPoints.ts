import type { Waypoint } from '../../model/types'
import type { MeasuredTrack } from '../track/measuredTrack'
import { ENTRY_FIELDS, type Entry } from './entries'

/** A waypoint that was turned back into a track point would go on counting in distances and zones. */
function withoutEntryFields(waypoint: Waypoint): Waypoint {
  return Object.fromEntries(
    Object.entries(waypoint).filter(([field]) => !(field in ENTRY_FIELDS)),
  ) as Waypoint & object
}

type TrackPaint = Required<Pick<Waypoint, 't_baseColor' | 't_orangeActive' | 't_yellowActive'>>

function paint(point: Waypoint, t_cap: number, colours: TrackPaint): Waypoint {
  const { t_baseColor, t_orangeActive, t_yellowActive } = colours
  const leftover = point.t_ordinal !== undefined
  if (
    !leftover &&
    point.t_cap === t_cap &&
    point.t_baseColor === t_baseColor &&
    point.t_orangeActive === t_orangeActive &&
    point.t_yellowActive === t_yellowActive
  )
    return point
  const kept = leftover ? withoutEntryFields(point) : point
  return { ...kept, t_cap, t_baseColor, t_orangeActive, t_yellowActive }
}

/** Gives the hidden points their heading and the colours of the track, which the map draws. */
export function paintTrackPoints(points: Waypoint[], entries: readonly Entry[], track: MeasuredTrack): void {
  entries.forEach(({ position, waypoint }, index) => {
    const colours = waypoint as Waypoint & TrackPaint
    const end = entries[index + 1]?.position ?? points.length
    for (let i = position + 1; i < end; i++) {
      const point = points[i]!
      const painted = paint(point, track.cap(i), colours)
      if (painted !== point) points[i] = painted
    }
  })
}
