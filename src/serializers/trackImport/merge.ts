import { withoutHalts } from '@/utils/route/track/halts'
import { ramerDouglasPeuckerWaypoints } from '@/utils/route/track/ramerDouglasPeucker'
import { withRoadHeadings } from '@/utils/route/track/roadHeadings'
import { TRACK_THINNING_EPSILON } from '@/utils/route/track/thinning'
import { type FilePoint, type ImportPoint, parseUtcTimestamp } from './importPoint'
import { placeWaypoints } from './placeWaypoints'

/** A recording with a gap in its times, or with times that run back, is no guide. */
export function trackHasTimestamps(track: readonly ImportPoint[]): boolean {
  if (!track.length) return false
  let before = -Infinity
  return track.every(({ timestamp }) => {
    if (timestamp === undefined || !Number.isFinite(timestamp) || timestamp < before) return false
    before = timestamp
    return true
  })
}

/** True when the waypoints' times say when the file was written, not when the waypoints were passed. */
export function waypointTimestampsAreUnreliable(
  waypoints: readonly { time?: string }[],
  trackPoints: readonly { time?: string }[],
): boolean {
  const written = waypoints.flatMap(({ time }) => (time ? [time] : []))
  if (written.length < 2) return false
  if (written.every((time) => time === written[0])) return true

  let first = Infinity
  let last = -Infinity
  let readable = 0
  for (const { time } of trackPoints) {
    const at = parseUtcTimestamp(time)
    if (Number.isNaN(at)) continue
    readable++
    first = Math.min(first, at)
    last = Math.max(last, at)
  }
  if (readable < 2) return false
  return written.map(parseUtcTimestamp).every((at) => at < first || at > last)
}

/**
 * Makes a track of a file's points and its waypoints, which become entries. One that is drawn, not recorded, keeps its
 * own points unless it is simplified.
 */
export function mergeWaypoints(
  track: readonly FilePoint[],
  waypoints: readonly FilePoint[],
  isSimplified = false,
): ImportPoint[] {
  const isRecorded = trackHasTimestamps(track.map(({ point }) => point))
  const { points, added } = placeWaypoints(track, asNoted(track, waypoints), isRecorded)
  const pointAt = (position: ImportPoint) => position
  if (!isSimplified && !isRecorded) return withRoadHeadings(points, added, pointAt)

  const driven = withoutHalts(points, ({ show }) => show === true)
  // The track's ends become entries as well.
  const entries = new Set([driven[0]!, ...driven.filter(({ show }) => show), driven.at(-1)!])
  const led = withRoadHeadings(driven, entries, pointAt)
  return isSimplified ? ramerDouglasPeuckerWaypoints(led, TRACK_THINNING_EPSILON) : led
}

/** The waypoints in the order in which they were noted: by their times, if these tell, or as they are written. */
function asNoted(track: readonly FilePoint[], waypoints: readonly FilePoint[]): FilePoint[] {
  if (waypointTimestampsAreUnreliable(waypoints, track))
    return waypoints.map(({ key, point: { lat, lon } }) => ({ key, point: { lat, lon } }))
  if (waypoints.some(({ point }) => point.timestamp === undefined)) return [...waypoints]
  return waypoints.toSorted((a, b) => a.point.timestamp! - b.point.timestamp!)
}
