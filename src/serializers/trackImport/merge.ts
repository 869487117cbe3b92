import { type ImportPoint, parseUtcTimestamp } from './importPoint'
import { clearRoad, insertWaypoint, metersBetween } from './insertion'

/** What a reader collects: the point, its identity in the file and its time as written. */
export interface FilePoint {
  point: ImportPoint
  /** Latitude and longitude as texts, by which the file's points are told apart. */
  key: string
  time?: string
}

/**
 * A recorder that stands still writes its place over and over, and the lines of a map begin where the one before
 * ends. As many points are left there as there are waypoints: between two points at one place the track has no
 * heading.
 */
export function withoutStandstill(track: readonly FilePoint[], waypoints: readonly FilePoint[]): FilePoint[] {
  const waypointsAt = new Map<string, number>()
  for (const { key } of waypoints) waypointsAt.set(key, (waypointsAt.get(key) ?? 0) + 1)
  let repeats = 0
  return track.filter(({ key }, index) => {
    repeats = key === track[index - 1]?.key ? repeats + 1 : 0
    return repeats < (waypointsAt.get(key) ?? 1)
  })
}

/** So many points within so many metres are no drive. */
const HALT_POINTS = 10
const HALT_METERS = 5

/**
 * Who halts to write a note records the drift of his receiver: a knot of points that leads everywhere and adds to
 * the distance. What is left of it are the waypoints on it, or one point.
 */
export function withoutHalts(track: readonly FilePoint[], waypoints: readonly FilePoint[]): FilePoint[] {
  const keys = new Set(waypoints.map(({ key }) => key))
  const kept: FilePoint[] = []
  for (let start = 0; start < track.length;) {
    const end = endOfHalt(track, start)
    const halt = track.slice(start, end)
    const named = halt.filter(({ key }) => keys.has(key))
    kept.push(...(named.length ? named : [halt[halt.length >> 1]!]))
    start = end
  }
  return kept
}

/** The position behind the halt that begins here; that of the next point where none does. */
function endOfHalt(track: readonly FilePoint[], start: number): number {
  const sum = { lat: 0, lon: 0 }
  let end = start
  for (; end < track.length; end++) {
    const { lat, lon } = track[end]!.point
    const count = end - start
    if (count && metersBetween({ lat: sum.lat / count, lon: sum.lon / count }, { lat, lon }) > HALT_METERS)
      break
    sum.lat += lat
    sum.lon += lon
  }
  return end - start < HALT_POINTS ? start + 1 : end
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
 * any other one adds a point, once for each position.
 */
export function mergeWaypoints(
  track: FilePoint[],
  waypoints: readonly FilePoint[],
  showTrackPoint: (key: string) => boolean,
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
  const inserted = new Map<string, ImportPoint | undefined>()
  for (const { key, point } of ordered)
    if (!showTrackPoint(key) && !inserted.has(key)) inserted.set(key, insertWaypoint(points, point, timed))
  return clearRoad(points, new Set(inserted.values()))
}
