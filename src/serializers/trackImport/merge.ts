import { positionKey, ramerDouglasPeucker } from '@/utils/route/track/ramerDouglasPeucker'
import { withRoadHeadings } from '@/utils/route/track/roadHeadings'
import { TRACK_THINNING_EPSILON } from '@/utils/route/track/thinning'
import { type ImportPoint, parseUtcTimestamp } from './importPoint'
import { insertWaypoint } from './insertion'

/** What a reader collects: the point, its identity in the file and its time as written. */
export interface FilePoint {
  point: ImportPoint
  /** Latitude and longitude as texts, by which the file's points are told apart. */
  key: string
  time?: string
}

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
 * Puts a file's waypoints into its track. A waypoint at the position of a track point shows that point;
 * any other one adds a point, once for each position. A track that is drawn, not recorded, keeps its own points
 * unless it is simplified.
 */
export function mergeWaypoints(
  track: FilePoint[],
  waypoints: readonly FilePoint[],
  showTrackPoint: (key: string) => boolean,
  isSimplified = false,
): ImportPoint[] {
  const points = track.map(({ point }) => point)
  const untimed = waypointTimestampsAreUnreliable(waypoints, track)
  const ordered = waypoints.map(({ point, key }) => ({
    key,
    point: untimed ? { lat: point.lat, lon: point.lon } : point,
  }))
  if (ordered.every(({ point }) => point.timestamp !== undefined))
    ordered.sort((a, b) => a.point.timestamp! - b.point.timestamp!)

  const timed = trackHasTimestamps(points)
  const inserted = new Map<string, ImportPoint>()
  for (const { key, point } of ordered)
    if (!showTrackPoint(key) && !inserted.has(key)) inserted.set(key, insertWaypoint(points, point, timed))
  const entries = isSimplified || timed ? points.filter(({ show }) => show) : inserted.values()
  const led = withRoadHeadings(points, new Set(entries), (position): ImportPoint => position)
  if (!isSimplified) return led
  const kept = new Set(led.filter(({ show }) => show).map(positionKey))
  return ramerDouglasPeucker(led, TRACK_THINNING_EPSILON, kept)
}
