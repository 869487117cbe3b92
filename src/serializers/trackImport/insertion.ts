import { longitudeNear } from '@/utils/route/track/greatCircle'
import type { ImportPoint } from './importPoint'

/** A place by time is a detour when it lies this many times farther off than the nearest stretch ... */
const TIMESTAMP_DETOUR_RATIO = 5
/** ... and more than this off its own stretch, ... */
const TIMESTAMP_DETOUR_MIN_METERS = 50
/** ... or, whatever the ratio, this far. */
const TIMESTAMP_DETOUR_METERS = 500
const DEG_TO_METERS = (Math.PI / 180) * 6_371_000

type Position = Pick<ImportPoint, 'lat' | 'lon'>

/** The short way round from longitude b to a. */
export function lonDelta(a: number, b: number): number {
  return longitudeNear(b, a) - b
}

/**
 * Distance in degrees of latitude from a point to a stretch, and where along it the nearest place
 * lies (0 at the start, 1 at the end). For ranking only.
 */
function projectToSegment(point: Position, start: Position, end: Position): { dist: number; t: number } {
  const scale = Math.cos((((start.lat + end.lat) / 2) * Math.PI) / 180)
  const endX = lonDelta(end.lon, start.lon) * scale
  const endY = end.lat - start.lat
  const x = lonDelta(point.lon, start.lon) * scale
  const y = point.lat - start.lat
  const squared = endX * endX + endY * endY
  if (!squared) return { dist: Math.hypot(x, y), t: 0 }
  const t = Math.min(1, Math.max(0, (x * endX + y * endY) / squared))
  return { dist: Math.hypot(x - t * endX, y - t * endY), t }
}

function perpendicularDistanceToSegment(point: Position, start: Position, end: Position): number {
  return projectToSegment(point, start, end).dist
}

/** Every so many stretches one is looked at first, to know how near the nearest lies at least. */
const SAMPLE = 100

/** The stretch that lies nearest to a waypoint; the earlier one of two alike. */
export function proximityPick(
  track: readonly Position[],
  waypoint: Position,
): { bestIdx: number; bestDist: number; bestT: number } {
  let reach = Infinity
  for (let i = 0; i < track.length - 1; i += SAMPLE)
    reach = Math.min(reach, projectToSegment(waypoint, track[i]!, track[i + 1]!).dist)

  let best = { bestIdx: 0, bestDist: Infinity, bestT: 0 }
  const { lat } = waypoint
  for (let i = 0; i < track.length - 1; i++) {
    const start = track[i]!
    const end = track[i + 1]!
    // Most stretches lie farther north or south than that.
    if (start.lat - lat > reach ? end.lat - lat > reach : lat - start.lat > reach && lat - end.lat > reach)
      continue
    const { dist, t } = projectToSegment(waypoint, start, end)
    if (dist >= best.bestDist) continue
    best = { bestIdx: i, bestDist: dist, bestT: t }
    reach = Math.min(reach, dist)
  }
  return best
}

/** Degrees, half a metre: programs round one place to different digits. */
const SAME_PLACE = 6e-6

const isSamePlace = (a: Position, b: Position) =>
  Math.abs(a.lat - b.lat) < SAME_PLACE && Math.abs(lonDelta(a.lon, b.lon)) < SAME_PLACE

/**
 * Leads the track through the waypoint's exact position. A track point beside it moves there: between two
 * points at one place the track would have any heading.
 */
function put(track: ImportPoint[], index: number, { lat, lon, timestamp }: ImportPoint): ImportPoint {
  const beside = track
    .slice(Math.max(index - 1, 0), index + 1)
    .find((point) => !point.show && isSamePlace(point, { lat, lon }))
  if (beside) return Object.assign(beside, { lat, lon, show: true })
  const point = { lat, lon, show: true, ...(Number.isFinite(timestamp) && { timestamp }) }
  track.splice(index, 0, point)
  return point
}

function indexByProximity(track: readonly ImportPoint[], waypoint: ImportPoint): number {
  if (track.length < 2) return track.length
  const { bestIdx, bestT } = proximityPick(track, waypoint)
  // Before the first point or beyond the last one, going through it would lead the track back.
  if (bestIdx === 0 && bestT === 0) return 0
  return bestIdx === track.length - 2 && bestT === 1 ? track.length : bestIdx + 1
}

/** The first place behind every point of that time or earlier. */
function timestampInsertionIndex(track: readonly ImportPoint[], time: number): number {
  let low = 0
  let high = track.length
  while (low < high) {
    const middle = (low + high) >> 1
    const at = track[middle]!.timestamp
    if (at !== undefined && at <= time) low = middle + 1
    else high = middle
  }
  return low
}

/**
 * Puts a waypoint of a file into its track. Times tell which pass of a looping track it belongs to,
 * unless they lead far away from where it lies. Gives its point in the track.
 */
export function insertWaypoint(
  track: ImportPoint[],
  waypoint: ImportPoint,
  trackTimed: boolean,
): ImportPoint {
  const { timestamp = NaN } = waypoint
  const hasTime = trackTimed && Number.isFinite(timestamp) && !isDetour(track, waypoint)
  return put(
    track,
    hasTime ? timestampInsertionIndex(track, timestamp) : indexByProximity(track, waypoint),
    waypoint,
  )
}

function isDetour(track: readonly ImportPoint[], waypoint: ImportPoint): boolean {
  if (track.length < 2) return false
  const index = timestampInsertionIndex(track, waypoint.timestamp!)
  const start = Math.min(Math.max(index - 1, 0), track.length - 2)
  const byTime = perpendicularDistanceToSegment(waypoint, track[start]!, track[start + 1]!) * DEG_TO_METERS
  if (byTime > TIMESTAMP_DETOUR_METERS) return true
  if (byTime <= TIMESTAMP_DETOUR_MIN_METERS) return false
  return byTime > TIMESTAMP_DETOUR_RATIO * proximityPick(track, waypoint).bestDist * DEG_TO_METERS
}
