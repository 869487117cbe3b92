import type { Waypoint } from '@/model/types'
import { followStretch, type ChangedStretch } from '../track/changedStretch'
import type { MeasuredTrack } from '../track/measuredTrack'
import { withoutEntryFields, type EntryDraft, type Replace } from './entries'

type TrackColours = Required<Pick<Waypoint, 't_baseColor' | 't_orangeActive' | 't_yellowActive'>>

const codeOf = ({ t_baseColor, t_orangeActive, t_yellowActive }: TrackColours): number =>
  1 + (t_baseColor === 'red' ? 1 : 0) + (t_orangeActive ? 2 : 0) + (t_yellowActive ? 4 : 0)

function painted(point: Waypoint, t_cap: number, colours: TrackColours): Waypoint {
  const { t_baseColor, t_orangeActive, t_yellowActive } = colours
  const wasEntry = point.t_ordinal !== undefined
  if (
    !wasEntry &&
    point.t_cap === t_cap &&
    point.t_baseColor === t_baseColor &&
    point.t_orangeActive === t_orangeActive &&
    point.t_yellowActive === t_yellowActive
  )
    return point
  const kept = wasEntry ? withoutEntryFields(point) : point
  return { ...kept, t_cap, t_baseColor, t_orangeActive, t_yellowActive }
}

/**
 * Gives the hidden points their heading, their distance from the entry before and the colours of the track,
 * which the map draws. What each has is kept in columns: reading it from tens of thousands of records takes
 * longer than all the rest of a recalculation.
 */
export class TrackPoints {
  private caps = new Int16Array(0)
  private legs = new Float64Array(0)
  /** 0 at a point that is not known yet. */
  private colours = new Uint8Array(0)

  follow(stretch: ChangedStretch): void {
    this.caps = followStretch(this.caps, stretch)
    this.legs = followStretch(this.legs, stretch)
    this.colours = followStretch(this.colours, stretch).fill(0, stretch.from, stretch.to)
  }

  paint(
    points: readonly Waypoint[],
    entries: readonly EntryDraft[],
    track: MeasuredTrack,
    unitsPerKm: number,
    replace: Replace,
  ): void {
    entries.forEach(({ position, waypoint }, index) => {
      this.colours[position] = 0
      const colours = waypoint as Waypoint & TrackColours
      const code = codeOf(colours)
      const end = entries[index + 1]?.position ?? points.length
      let km = 0
      for (let i = position + 1; i < end; i++) {
        km += track.lengthTo(i)
        const cap = track.cap(i)
        const leg = km * unitsPerKm
        if (this.colours[i] === code && this.caps[i] === cap && this.legs[i] === leg) continue
        const point = painted(points[i]!, cap, colours)
        // No view and no file knows this figure of a hidden point, so its record can stay the same one.
        point.t_deltaDistance = leg
        if (point !== points[i]) replace(i, point)
        this.colours[i] = code
        this.caps[i] = cap
        this.legs[i] = leg
      }
    })
  }
}
